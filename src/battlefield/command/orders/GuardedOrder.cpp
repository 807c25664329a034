#include "battlefield/command/orders/GuardedOrder.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "mission/battle/panelCannotWin.hpp"
#include "protocol/ls/globallist.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::ArmyListGroupArmyListReq;
using ls::protocol::globallist::ArmyListGroupArmyListRes;
using ls::protocol::globallist::ArmyShowInfo;
using ls::protocol::globallist::GroupArmy;

bool IsWithin(const Actor& actor, const Vector2D& place, float radius) {
  return SqrLength(Flat(actor.TransformPosLogic()) - Vec3{place.x, 0, place.y}) < radius * radius;
}

/// With the player's other troops that are at the place already, or on their way there, also from out of view.
Picks WithOthersAt(const Actor& building, Picks force, const List<GroupArmy>& armies) {
  const float radius = ActorManager::GetRemoveProtectCircleRadio();
  for (const GroupArmy& army : armies) {
    const auto* weapon = ActorKinds::FindWeapon(army.weapType);
    const bool isInside = army.armyState.show.type == ArmyShowInfo::BeLoading;  // a base or a ship: it doesn't fight
    if (!weapon || isInside || std::ranges::count(force, army.id, &PickInfo::_id) > 0) continue;
    const PickInfo troop{._id = army.id, ._weaponType = army.weapType, ._armyType = weapon->armyType, ._hp = army.num};
    const auto* orders = troop.QueuedOrders();
    if (IsWithin(building, orders && !orders->IsEmpty() ? orders->Last().despos : army.pos, radius))
      force.push_back(troop);
  }
  return force;
}

/// What newcomers should bring against one of the computer's buildings; null when nothing is recommended.
const path::RecommendTroops* RecommendedAgainst(const Actor& actor) {
  if (!actor.IsBuilding() || actor.IsPlayer()) return nullptr;
  const auto* weapon = ResourceLoader::ConfigSets().GetConfig<path::TCombatWeaponInfo>().Get(actor.WeaponType());
  if (!weapon) return nullptr;
  const auto* row =
      GameLobbyManager::GetNewBieRecommondTroops(GameLobbyManager::CurrentBattlefield(), weapon->id, actor.InstLevel());
  return row && !row->recommendtroops.IsEmpty() ? row : nullptr;
}

}  // namespace

bool IsNearHostilePlayer(const Vector2D& place) {
  const float radius = ActorManager::GetRemoveProtectCircleRadio();
  return std::ranges::any_of(ActorManager::Instance()->Actors(), [&](const auto& entry) {
    const Actor& actor = *entry.second;
    return actor.IsCenterBuilding() && actor.IsPlayer() && actor.Relation() == DiplomacyType::Enemy &&
           IsWithin(actor, place, radius);
  });
}

void GuardedOrder::Take(const Picks& pis) {
  if (!IsPickedInScene(pis)) return;
  _pending = Pending{pis, Aim(pis)};
  if (PlayerManager::Instance()->HasProtectCity() && IsNearHostilePlayer(_pending->aim.Spot())) {
    return UIManager::ShowAttackRemoveProtectMsgBox({this, &GuardedOrder::NewbieCannotWin});
  }
  NewbieCannotWin();
}

void GuardedOrder::NewbieCannotWin() {
  if (!_pending || !GameLobbyManager::IsNewBieCannotWinShow()) return Proceed();
  const Vector2D place = _pending->aim.Spot();
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const path::RecommendTroops* advice = RecommendedAgainst(*actor);
    if (!advice || !IsWithin(*actor, place, static_cast<float>(advice->radius))) continue;
    if (IsCutOff(*actor)) break;
    return JudgeForce(actor, *advice);
  }
  Proceed();
}

void GuardedOrder::JudgeForce(const Ref<Actor>& building, const path::RecommendTroops& advice) {
  constexpr int32_t ALL = -1;
  const auto judge = [this, building, &advice](const List<GroupArmy>& armies) {
    if (!_pending || !building) return Proceed();
    panelCannotWin::AutoOpenUI(WithOthersAt(*building, Executors(), armies), building, advice,
                               {nullptr, [] { CommandManager::Instance()->CallOffOrder(); }},
                               {this, &GuardedOrder::Proceed});
  };
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = ALL})
      .Then([judge](const ArmyListGroupArmyListRes::Data& reply) { judge(reply.armies); })
      .Else([judge](int32_t) { judge({}); });
}

bool GuardedOrder::IsCutOff(const Actor& building) {
  return std::ranges::all_of(Executors(), [&](const PickInfo& unit) {
    const Vec3 place = unit.LogicPosNow();
    return _ground.AreApart(unit._armyType, {place.x, place.z}, building.ServerPosLogic());
  });
}

void GuardedOrder::Proceed() {
  if (const auto pending = std::exchange(_pending, {})) TrueOnSelecting(pending->pis, pending->aim);
}

void GuardedOrder::Stop() {
  TargetCommand::Stop();
  _pending.reset();
}

}  // namespace kx
