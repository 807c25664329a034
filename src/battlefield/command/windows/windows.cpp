// The commands that open a window for the selected object.

#include "analytics/Monitor.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/command/CommandConfig.hpp"
#include "battlefield/detail/PanelActorDetail.hpp"
#include "battlefield/hud/cities/PanelOwenerShipChange.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/transport/PanelTransportList.hpp"
#include "officer/PanelDistributOfficer.hpp"
#include "store/battle/PanelTradeRandomStore.hpp"
#include "troops/arsenal/PanelManufacture.hpp"
#include "troops/base/PanelTroopsInHouseNew.hpp"
#include "troops/supply/PanelMakeSupply.hpp"
#include "troops/supply/PanelSupply.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using State = MapObjState;

/// Offered unless the building is a ruin, not yet built, or being torn down. It is done once its window is open.
class WindowCommand : public Command {
 protected:
  bool CanRun() override { return IsFreeOf({State::RUIN, State::Buiding, State::Destroying}); }
  void Run() override {
    Open();
    Finish();
  }
  virtual void Open() = 0;

  // Also false when nothing is active, so the commands that ask it then finish without opening a
  // window.
  static bool IsOnSubBuilding() { return ActivePick() && Actor::IsSubBuildingTp(ActivePick()->_armyType); }
  /// Null unless there is exactly one.
  static const MapObjId* SoleExecutor() { return Executors().size() == 1 ? &*Executors().front()._id : nullptr; }
};

/// One that is done only when its window has started, and has read the selection.
class ProductionCommand : public WindowCommand {
  void Run() override {
    Open();
    // Hands the task to the base class, which has to be named because this class's own `Run` hides
    // its overloads.
    Command::Run(FinishNextFrame());
  }
  // A command stopped within that one frame must not be finished by its leftover task afterwards.
  void Stop() override { StopTasks(); }
  Task FinishNextFrame() {
    co_await NextFrame();
    Finish();
  }
};

// Production and logistics.

class CmdFormTroop : public ProductionCommand {
  void Open() override {
    const auto window = IsOnSubBuilding() ? OpenPopup("panelTroopsInHouse") : nullptr;
    // `CmdTroopsInHouse` opens the same window; this flag is what sets the two apart.
    if (const auto base = window ? window->Below<PanelTroopsInHouseNew>(true) : nullptr) base->isInitTroop = true;
  }
};
COMMAND(CmdFormTroop);

class CmdManufacture : public ProductionCommand {
  bool NeedsView() const override { return true; }
  void Open() override { OpenPopup<PanelManufacture>(); }
};
COMMAND(CmdManufacture);

// Unlike `CmdManufacture`, it finishes in the same call that opens its window.
class CmdMakeSupply : public WindowCommand {
  bool NeedsView() const override { return true; }
  void Open() override { OpenPopup<PanelMakeSupply>(); }
};
COMMAND(CmdMakeSupply);

class CmdTransportList : public WindowCommand {
  void Open() override {
    if (IsOnSubBuilding()) OpenPopup<PanelTransportList>()->InitData(*ActivePick()->_id, {});
  }
};
COMMAND(CmdTransportList);

class CmdTrade : public WindowCommand {
  void Open() override {
    if (IsOnSubBuilding()) OpenPopup<PanelTradeRandomStore>();
  }
};
COMMAND(CmdTrade);

/// Also for the bases of the alliance and its members.
class CmdTroopsInHouse : public WindowCommand {
  bool CanRun() override {
    // The count is tested first, so that there is a pick to read the id from.
    if (Selections().size() != 1 || !ActivePick()->_id || !WindowCommand::CanRun()) return false;
    const PickInfo& pick = *ActivePick();
    const int64_t gang = PlayerManager::Instance()->MainPlayer()._ganId;
    // An owner equal to the gang means that the base belongs to the alliance itself; the last part
    // admits those of its members. Without the test for more than 0, two players without a gang
    // would match as 0 and 0.
    return CommandConfig::ContainsMapObjCommands(pick._armyType, pick._state, CommandConfig::TROOPS_IN_HOUSE) &&
           (pick.IsMy() || pick._id->owner == gang || (pick._gangId > 0 && pick._gangId == gang));
  }
  void Open() override {
    // Tests the pick again, since `Run` comes later than the offer and the selection may have
    // changed.
    if (ActivePick() && ActivePick()->_id) OpenPopup("panelTroopsInHouse");
  }
};
COMMAND(CmdTroopsInHouse);

class CmdShipSupply : public WindowCommand {
  // Drops the base class's test of building states; `Open` copes with a missing pick.
  bool CanRun() override { return true; }
  void Open() override {
    constexpr int32_t NO_LEVEL = -1;
    const auto panel = ActivePick() && ActivePick()->_id ? OpenPopup<PanelSupply>() : nullptr;
    // The last argument stays empty, where `CmdSupply` passes its handler for air drops.
    if (panel) panel->Init(*ActivePick()->_id, NO_LEVEL, {}, {});
  }
};
COMMAND(CmdShipSupply);

// Details.

/// It has no button, and runs when it is invoked by its id.
class CmdActorDetail : public Command {
  bool CanRun() override { return false; }
  void Run() override {
    if (!Executors().empty()) OpenPopup<PanelActorDetail>()->Initialize(*Executors().front()._id);
    Finish();
    // Counted even when there was no executor and no window opened.
    Monitor::CmdActorDetail();
  }
};
COMMAND(CmdActorDetail);

class CmdChangeOwenerShip : public WindowCommand {
  // Replaces the base check instead of adding to it: a ruin passes here, but a building that is
  // levelling up doesn't.
  bool CanRun() override { return IsFreeOf({State::Buiding, State::Leveluping, State::Destroying}); }
  void Open() override {
    // With none or several selected there is no sole executor, and the command ends without a
    // window.
    if (const MapObjId* village = SoleExecutor())
      OpenPopup<PanelOwenerShipChange>({.panel = "panelOwnership"})->Init(*village);
  }
};
COMMAND(CmdChangeOwenerShip);

class CmdDistributOfficer : public WindowCommand {
  bool CanRun() override {
    // An object out of view has no actor whose state could be checked, so it is let through. One
    // in view must also be free of two rebuilding states.
    return !ActiveActor() ||
           (WindowCommand::CanRun() && IsFreeOf({State::RebuildingToCity, State::RebuildingToDistrict}));
  }
  void Open() override {
    // Asked before opening, so that no window appears without an object to fill it.
    const auto panel = SoleExecutor() ? OpenPopup<PanelDistributOfficer>() : nullptr;
    if (panel) panel->SetData(*SoleExecutor(), {});
  }
};
COMMAND(CmdDistributOfficer);

}  // namespace
}  // namespace kx
