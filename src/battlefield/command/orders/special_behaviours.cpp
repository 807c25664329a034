// The commands that switch what only some kinds of troops can do on and off. A behaviour goes by the number of the
// state that it puts a troop in.

#include "analytics/Monitor.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/command/TargetCommand.hpp"
#include "battlefield/command/orders/Aim.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/TerrainType.hpp"
#include "protocol/ls/army.hpp"

namespace kx {
namespace {

using ls::protocol::army::ArmyCancelSpecialBehavior;
using ls::protocol::army::ArmySpecialBehavior;
using path::TerrainType;

// Patrol, landing, air drop, both guards, covert and setup begin STANCE; bomb, cannonade and scan
// begin FIRE. The number alone doesn't tell which order was given, and each end below has to name
// the number of its beginning.
constexpr int32_t STANCE = MapObjState::SpecialBehavior1, FIRE = MapObjState::SpecialBehavior2;

void BeginBehaviour(const PickInfo& unit, int32_t behavior, const Vector2D& targetPos = {}) {
  SocketWorker::Send<ArmySpecialBehavior>(
      {.srcid = *unit._id, .weaponType = unit._weaponType, .behavior = behavior, .targetPos = targetPos});
}

/// A behaviour at a place that the player picks. Analytics counts it as soon as its button is pressed.
class AimedBehaviour : public TargetCommand {
 protected:
  AimedBehaviour(std::string word, const monitor::Report<>& report) : TargetCommand(std::move(word)), _report(report) {}

  static void BeginAround(const Aim& aim, int32_t behavior) {
    for (const PickInfo& unit : Executors()) BeginBehaviour(unit, behavior, aim.Spot());
  }
  static void BeginAt(const Aim& aim, int32_t behavior) {
    for (const PickInfo& unit : Executors()) BeginBehaviour(unit, behavior, aim.Ground());
  }

 private:
  // TargetCommand::Run comes first, then the report. The subclasses act later in Take, so an order
  // that is refused there or never aimed has been counted all the same.
  void Run() override {
    TargetCommand::Run();
    _report();
  }

  // Held by reference, so what is passed in has to outlive the command; a temporary would leave it
  // dangling.
  const monitor::Report<>& _report;
};

template <int32_t behavior, const monitor::Report<>& report>
class EndBehaviour : public Command {
  void Run() override {
    for (const PickInfo& unit : Executors()) {
      SocketWorker::Send<ArmyCancelSpecialBehavior>(
          {.srcid = *unit._id, .weaponType = unit._weaponType, .behavior = behavior});
    }
    Finish();
    report();
  }
};

// Those with a target.

struct CmdPatrol : AimedBehaviour {
  CmdPatrol() : AimedBehaviour("PATROL", Monitor::CmdPatrol) {}

  void Take(const Picks& pis) override {
    const Aim aim(pis);
    BeginAround(aim, STANCE);
    aim.PlayArrow(ArrowType::Blue);
    Finish();
  }
};
COMMAND(CmdPatrol);

struct CmdLanding : AimedBehaviour {
  CmdLanding() : AimedBehaviour("LANDING", Monitor::CmdLanding) {}

  void Take(const Picks& pis) override {
    BeginAt(Aim(pis), STANCE);
    Finish();
  }
};
COMMAND(CmdLanding);

struct CmdAirDrop : AimedBehaviour {
  CmdAirDrop() : AimedBehaviour("AIRDROP", Monitor::CmdAirDrop) {}

  void Take(const Picks& pis) override {
    const Aim aim(pis);
    // Checked before anything is sent: off open ground, forest and road the whole order is
    // refused, and no executor gets a request.
    const int32_t ground = TerrainDatabase::getPassabilityType(Flat(aim.Point()));
    if (ground != TerrainType::OPEN && ground != TerrainType::FOREST && ground != TerrainType::ROAD) {
      return Refuse("Error_CmdAirDrop");
    }
    BeginAt(aim, STANCE);
    aim.PlayArrow(ArrowType::Blue);
    Finish();
  }
};
COMMAND(CmdAirDrop);

struct CmdBomb : AimedBehaviour {
  CmdBomb() : AimedBehaviour("BOMB", Monitor::CmdBomb) {}

  void Take(const Picks& pis) override {
    const Aim aim(pis);
    BeginAround(aim, FIRE);
    aim.PlayArrow(ArrowType::Red);
    Finish();
  }
};
COMMAND(CmdBomb);

/// Guns that are out of view fire on trust; the order only counts when one in view can reach the place.
struct CmdCannonade : AimedBehaviour {
  CmdCannonade() : AimedBehaviour("CANNONADE", Monitor::CmdCannonade) {}

  void Take(const Picks& pis) override {
    const Aim aim(pis);
    // With no executors the loop never runs, and starting from true lets the order end quietly
    // instead of with the range error.
    bool isInRange = Executors().empty();
    for (const PickInfo& unit : Executors()) {
      // Without an actor there is no range to compare, so the gun gets its order but leaves
      // isInRange alone. One unseen gun beside a visible one that is too far is still sent its
      // order, yet the command ends in Refuse.
      if (const auto gun = unit.FindActor()) {
        const float range = gun->Attr().objAttr.range;
        // Squares are compared, which saves a root: with a range of 30, a distance of 40 gives
        // 1600 > 900 and the gun is skipped, while exactly 30 still counts as in reach.
        if (SqrLength(gun->TransformPosLogic() - aim.Point()) > range * range) continue;
        isInRange = true;
      }
      BeginBehaviour(unit, FIRE, aim.Spot());
    }
    isInRange ? Finish() : Refuse("Error_CmdCannonade");
  }
};
COMMAND(CmdCannonade);

struct CmdGuard : AimedBehaviour {
  CmdGuard() : AimedBehaviour("GUARD", Monitor::CmdGuard) {}

  void Take(const Picks& pis) override {
    if (!IsPickedInScene(pis)) return;
    BeginAround(Aim(pis), STANCE);
    Finish();
  }
};
COMMAND(CmdGuard);

struct CmdGuardAir : AimedBehaviour {
  CmdGuardAir() : AimedBehaviour("GUARDAIR", Monitor::CmdGuardAir) {}

  void Take(const Picks& pis) override {
    BeginAround(Aim(pis), STANCE);
    Finish();
  }
};
COMMAND(CmdGuardAir);

// Those on the spot.

struct CmdCovert : Command {
  static bool IsInForest(const PickInfo& unit) {
    // The model of one that has just halted may stand a step from where the server has it.
    const auto actor = unit.FindActor();
    const bool stands = actor && !actor->HasState(MapObjState::MOVE);
    // The server position is flat: its y becomes the z of the place. A moving troop or one without
    // an actor goes by LogicPosNow instead.
    const Vec3 place = stands ? Vec3{actor->ServerPosLogic().x, 0, actor->ServerPosLogic().y} : unit.LogicPosNow();
    return TerrainDatabase::getPassabilityType(place) == TerrainType::FOREST;
  }

  // A single troop must stand in forest. Several pass unchecked here, and Run picks out those that
  // can hide; ActivePick is dereferenced just when exactly one is selected.
  bool CanRun() override { return Selections().size() != 1 || IsInForest(*ActivePick()); }

  void Run() override {
    for (const PickInfo& unit : Executors()) {
      if (IsInForest(unit)) BeginBehaviour(unit, STANCE);
    }
    // Troops outside the forest are passed over in silence as long as one is inside. none_of also
    // holds for an empty group, so that gets the error too. The command waits for no place, so it
    // finishes either way.
    if (std::ranges::none_of(Executors(), IsInForest)) Refuse("Error_CmdCovert");
    Finish();
    Monitor::CmdCovert();
  }
};
COMMAND(CmdCovert);

struct CmdScan : Command {
  void Run() override {
    for (const PickInfo& unit : Executors()) {
      BeginBehaviour(unit, FIRE);
      // Reported per troop with its weapon type, so a mixed group is counted weapon by weapon.
      Monitor::Detect(unit._weaponType);
    }
    Finish();
  }
};
COMMAND(CmdScan);

struct CmdSetup : Command {
  void Run() override {
    for (const PickInfo& unit : Executors()) BeginBehaviour(unit, STANCE);
    Finish();
    Monitor::CmdSetup();
  }
};
COMMAND(CmdSetup);

// Their ends.

using CmdAssaultCancel = EndBehaviour<STANCE, Monitor::CmdCancelAssault>;
using CmdBombCancel = EndBehaviour<FIRE, Monitor::CmdCancelBomb>;
using CmdCannonadeCancel = EndBehaviour<FIRE, Monitor::CmdCancelCannonade>;
using CmdCovertCancel = EndBehaviour<STANCE, Monitor::CmdCancelCovert>;
using CmdGuardCancel = EndBehaviour<STANCE, Monitor::CmdCancelGuard>;
using CmdGuardAirCancel = EndBehaviour<STANCE, Monitor::CmdCancelGuardAir>;
using CmdPatrolCancel = EndBehaviour<STANCE, Monitor::CmdCancelPatrol>;
using CmdSetupCancel = EndBehaviour<STANCE, Monitor::CmdCancelSetup>;
using CmdStrategyMoveCancel = EndBehaviour<STANCE, Monitor::CmdCancelStrategyMove>;
// Ends with the same number send the same request and differ just in their report, as
// CmdPatrolCancel and CmdSetupCancel do.
COMMAND(CmdAssaultCancel);
COMMAND(CmdBombCancel);
COMMAND(CmdCannonadeCancel);
COMMAND(CmdCovertCancel);
COMMAND(CmdGuardCancel);
COMMAND(CmdGuardAirCancel);
COMMAND(CmdPatrolCancel);
COMMAND(CmdSetupCancel);
COMMAND(CmdStrategyMoveCancel);

}  // namespace
}  // namespace kx
