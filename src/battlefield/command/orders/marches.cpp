// The commands that send troops somewhere, and the one that stops them.

#include "analytics/Monitor.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/command/orders/GuardedOrder.hpp"

namespace kx {
namespace {

using namespace client::protocol;

/// Values of `MoveFindPathReq::type`.
enum MarchType : int32_t { PLAIN_MARCH, STRATEGIC_MARCH };

// The map is read as the request goes out, and the start is the troop's own position, so a group
// yields one request per troop.
void March(const PickInfo& troop, const Vector2D& goal, MarchType type) {
  SocketWorker::Send<MoveFindPathReq>({.id = *troop._id,
                                       .mapId = Game::Instance()->CurrentMapId(),
                                       .curpos = troop.LogicPos2D(),
                                       .despos = goal,
                                       .type = type});
}

}  // namespace

struct CmdMoveTo : GuardedOrder {
  CmdMoveTo() : GuardedOrder("MOVETO") {}

  void TrueOnSelecting(const Picks&, const Aim& aim) override {
    // Asked once before the loop, so one answer holds for the whole group: either all its orders
    // join the queue or all go out at once.
    const bool isQueued = PanelExecuteQueue::CanAddToQueue();
    for (const PickInfo* unit : ExecutorsAbleTo(Ability::Move)) {
      // The ability alone isn't enough: whatever isn't a troop by its army type is left out
      // without a message. CmdHold has no such check.
      if (!Actor::IsTroopTp(unit->_armyType)) continue;
      if (isQueued) {
        auto entry = QueueEntry(*unit, ExecuteListBean::Move);
        entry.moveMapId = Game::Instance()->CurrentMapId();
        entry.despos = aim.Spot();
        SocketWorker::Send<AddExecuteListReq>(entry);
      } else {
        March(*unit, aim.Spot(), PLAIN_MARCH);
      }
    }
    // Arrow, end and count follow even when the loop sent nothing.
    aim.PlayArrow(ArrowType::Blue);
    Finish();
    Monitor::Move();
  }
};
COMMAND(CmdMoveTo);

struct CmdHold : GuardedOrder {
  CmdHold() : GuardedOrder("HOLD") {}

  void TrueOnSelecting(const Picks&, const Aim& aim) override {
    const bool isQueued = PanelExecuteQueue::CanAddToQueue();
    for (const PickInfo* unit : ExecutorsAbleTo(Ability::AttackAndMove)) {
      if (isQueued) {
        auto entry = QueueEntry(*unit, ExecuteListBean::Hold);
        entry.despos = aim.Spot();
        SocketWorker::Send<AddExecuteListReq>(entry);
      } else {
        SocketWorker::Send<MapObjHoldReq>({.id = *unit->_id, .dest = aim.Spot()});
      }
    }
    aim.PlayArrow(ArrowType::Red);
    Finish();
    Monitor::CmdHold();
  }
};
COMMAND(CmdHold);

struct CmdStrategyMove : TargetCommand {
  CmdStrategyMove() : TargetCommand("STRATEGYMOVE") {}

  // There is no queue branch here: each march goes out at once, even while orders could be added
  // to the queue.
  void Take(const Picks& pis) override {
    const Aim aim(pis);
    for (const PickInfo* unit : ExecutorsAbleTo(Ability::Move)) {
      if (!Actor::IsTroopTp(unit->_armyType)) continue;
      // Counted inside the loop, so three troops make three reports, where CmdMoveTo makes one for
      // the whole order.
      Monitor::CmdStrategyMove();
      March(*unit, aim.Spot(), STRATEGIC_MARCH);
    }
    aim.PlayArrow(ArrowType::Blue);
    Finish();
  }
};
COMMAND(CmdStrategyMove);

// No place is needed, so Run sends one request per executor and ends the command itself.
struct CmdStop : Command {
  void Run() override {
    for (const PickInfo& unit : Executors()) SocketWorker::Send<StopAttack>({.attackerId = *unit._id});
    SelectHandler::Instance()->ClearFlagTarget();
    Finish();
  }
};
COMMAND(CmdStop);

}  // namespace kx
