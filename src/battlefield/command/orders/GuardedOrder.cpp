/*
 * Holds an order back until its warnings are answered. Take stores picks and aim in `_pending` and
 * looks at protection, NewbieCannotWin looks for a garrison with a recommendation, and Proceed
 * hands the order to TrueOnSelecting. Each step goes straight on when it has nothing to warn
 * about; otherwise the box continues the chain through its callback.
 */
#include "battlefield/command/orders/GuardedOrder.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "mission/battle/panelCannotWin.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

bool IsWithin(const Actor& actor, const Vector2D& place, float radius) {
  // Compares squares, which saves the root. `place.y` is the map's z axis, and a place exactly on
  // the circle lies outside.
  return SqrLength(Flat(actor.TransformPosLogic()) - Vec3{place.x, 0, place.y}) < radius * radius;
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
  // A pick outside the scene is ignored, and the command goes on waiting for another.
  if (!IsPickedInScene(pis)) return;
  _pending = Pending{Selector::Instance()->TargetsOf(pis), Aim(pis)};
  if (PlayerManager::Instance()->HasProtectCity() && IsNearHostilePlayer(_pending->aim.Spot())) {
    return UIManager::ShowAttackRemoveProtectMsgBox({this, &GuardedOrder::NewbieCannotWin});
  }
  NewbieCannotWin();
}

void GuardedOrder::NewbieCannotWin() {
  if (!_pending || !GameLobbyManager::IsNewBieCannotWinShow()) return Proceed();
  // Drawn once, so that all actors are measured against the same place.
  const Vector2D place = _pending->aim.Spot();
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const path::RecommendTroops* advice = RecommendedAgainst(*actor);
    if (!advice || !IsWithin(*actor, place, static_cast<float>(advice->radius))) continue;
    // The first building that matches is enough: the loop ends here, and the player sees one
    // warning. Declining calls the order off, agreeing leads to Proceed.
    panelCannotWin::AutoOpenUI(Executors(), actor, *advice,
                               {nullptr, [] { CommandManager::Instance()->CallOffOrder(); }},
                               {this, &GuardedOrder::Proceed});
    return;
  }
  Proceed();
}

void GuardedOrder::Proceed() {
  // Emptied before the call, so that a second yes finds nothing. TrueOnSelecting works on the
  // local copy, which stays intact when finishing the command clears the member.
  if (const auto pending = std::exchange(_pending, {})) TrueOnSelecting(pending->pis, pending->aim);
}

void GuardedOrder::Stop() {
  TargetCommand::Stop();
  _pending.reset();
}

}  // namespace kx
