// The commands that send troops against the enemy.

#include "analytics/Monitor.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/command/orders/GuardedOrder.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace client::protocol;

/// Values of `AttackToReq::type`, and of a queued order's `moveType`.
enum AttackType : int32_t { ON_PLACE, ASSAULT, ON_TARGET };

/// Whom one unit attacks, or where.
struct Objective {
  AttackType type;
  Vector2D place;
  MapObjId target = {};
};

Objective ObjectiveOf(const Actor& target) {
  return {ON_TARGET, {target.TransformPosLogic().x, target.TransformPosLogic().z}, target.Id()};
}

void SendAttack(const PickInfo& unit, const Objective& objective) {
  SocketWorker::Send<AttackToReq>({.id = *unit._id,
                                   .mapId = Game::Instance()->CurrentMapId(),
                                   .dest = objective.place,
                                   .type = objective.type,
                                   .targetId = objective.target});
}

void QueueAttack(const PickInfo& unit, const Objective& objective) {
  auto entry = QueueEntry(unit, ExecuteListBean::Attack);
  entry.moveMapId = Game::Instance()->CurrentMapId();
  entry.despos = objective.place;
  entry.moveType = objective.type;
  entry.targetId = objective.target;
  entry.roleId = 0;
  SocketWorker::Send<AddExecuteListReq>(entry);
}

Ref<Actor> FirstFoeAmong(const Picks& pis) {
  for (const PickInfo& pick : pis) {
    const auto actor = pick._pickedInScene ? pick.FindActor() : nullptr;
    if (actor && IsHostile(actor->Relation())) return actor;
  }
  return {};
}

/// Why troops would march there, and then do nothing. Null: no reason.
const char* WhySpared(const Picks& pis) {
  for (const PickInfo& pick : pis) {
    const auto actor = pick._pickedInScene ? pick.FindActor() : nullptr;
    if (!actor || (!actor->IsPlayer() && !actor->IsPlayerGang())) continue;
    if (actor->Relation() == DiplomacyType::Neutral) return "ATTACK_AT_PEACE";
    if (actor->Relation() == DiplomacyType::Friend) return "ATTACK_ON_ALLY";
  }
  return nullptr;
}

}  // namespace

/// Those that can harm the tapped enemy go for it; the others fight their way to the place.
class CmdAttackTo : public GuardedOrder {
 public:
  CmdAttackTo() : GuardedOrder("ATTACKTO") {}

 private:
  void Start() override { _targetEffect = ResourceLoader::LoadFromKernelBundle("Effect", "target_jingong_02"); }

  void TrueOnSelecting(const Picks& pis, const Aim& aim) override {
    const Ref<Actor> target = FirstFoeAmong(pis);
    const bool isQueued = PanelExecuteQueue::CanAddToQueue();
    // One that is still forming up can't be attacked yet, but may be by the time that a queued order comes round.
    const bool mayBeNamed = target && !GameLobbyManager::IsTeachBattle && (isQueued || !target->IsSpawn());
    bool isHunted = false;
    for (const PickInfo* unit : ExecutorsAbleTo(Ability::AttackAndMove)) {
      const bool hunts = mayBeNamed && Actor::CanDamageTp(unit->_weaponType, target->ArmyType());
      const Objective objective = hunts ? ObjectiveOf(*target) : Objective{ON_PLACE, aim.Spot()};
      isQueued ? QueueAttack(*unit, objective) : SendAttack(*unit, objective);
      isHunted |= hunts && !isQueued;
    }
    if (const char* reason = target ? nullptr : WhySpared(pis)) UIManager::ShowErrorMessage(Localization::Get(reason));
    if (!isHunted) {
      aim.PlayArrow(ArrowType::Red);
    } else if (_targetEffect) {
      Object::Copy(_targetEffect, target->ActorTransform())->SetPosition({});
    }
    Finish();
    Monitor::Attack(target ? target->WeaponType() : -1, static_cast<bool>(target));
  }

  Ref<Object> _targetEffect;  ///< its copies go by themselves
};
COMMAND(CmdAttackTo);

struct CmdAssault : TargetCommand {
  CmdAssault() : TargetCommand("ASSAULT") {}

  void Take(const Picks& pis) override {
    const Aim aim(pis);
    for (const PickInfo* unit : ExecutorsAbleTo(Ability::AttackAndMove)) SendAttack(*unit, {ASSAULT, aim.Spot()});
    aim.PlayArrow(ArrowType::Red);
    Finish();
    Monitor::CmdAssault();
  }
};
COMMAND(CmdAssault);

}  // namespace kx
