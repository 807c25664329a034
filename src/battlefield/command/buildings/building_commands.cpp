// The commands that act on one building and on the work that it is at. Each finishes at once; its box or window stays.

#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "base/text.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/command/buildings/processes.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "city/construction/PanelTranfterCity.hpp"
#include "city/construction/PanelUpgradeCommonBuilding.hpp"
#include "city/construction/building_orders.hpp"
#include "city/construction/shortage.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "protocol/ls/processes.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using State = MapObjState;
using ls::protocol::army::StartPacifyReq;

// What the commands below share: tests of the selected building, and its level and health. `IsIn`,
// `Id` and `Working` use the active pick unchecked, so a caller has to know first that there is
// one.
class BuildingCommand : public Command {
 protected:
  struct Figures {
    int32_t level = 0, hp = 0, maxHp = 0;
  };

  /// Whether exactly one object is selected, and its army type passes this test.
  static bool IsOne(bool (*isKind)(int32_t armyType)) {
    // The count is tested first, so that the pick is not touched when nothing is selected.
    return Selections().size() == 1 && isKind(ActivePick()->_armyType);
  }
  static bool IsIn(int32_t state) { return State::Has(ActivePick()->StateNow(), state); }
  static const MapObjId& Id() { return *ActivePick()->_id; }
  /// For when the player has agreed.
  Callback<> AwaitingNewState() {
    // The id is taken when the callback is made, because another building may be selected by the
    // time it runs.
    return {this, [this, id = Id()] { AwaitNewState(id); }};
  }
  static WorkingObject Working() {
    return {Id(), Verbatim(ActivePick()->_name), ActivePick()->_armyType, ActivePick()->StateNow()};
  }

  /// As the window of internal affairs lists it, or else the map. None for one that neither shows.
  static std::optional<Figures> FindFigures() {
    const auto tab = PanelInternalAffarisBuild::Instance();
    const auto* entry = tab ? tab->GetCurRightSelectId() : nullptr;
    // The tab's entry counts only if it is the selected building; otherwise the level and health
    // of another would be taken for its own.
    if (entry && entry->_mapInfo && entry->_mapInfo->mapObjId == Id()) {
      return Figures{entry->_mapInfo->level, entry->_mapInfo->currHp, entry->_mapInfo->maxHp};
    }
    const Ref<Actor> actor = ActiveActor();
    if (!actor) return {};
    return Figures{actor->InstLevel(), actor->Hp(), actor->Attr().objAttr.maxHp};
  }
};

class CmdUpgradeBuilding : public BuildingCommand {
  bool CanRun() override {
    return !GameLobbyManager::IsTeachBattle &&
           IsFreeOf({State::Buiding, State::Leveluping, State::Destroying, State::RUIN, State::RebuildingToDistrict,
                     State::RebuildingToCity});
  }
  void Run() override {
    if (IsOne(Actor::IsBuildingTp)) {
      OpenPopup<PanelUpgradeCommonBuilding>({.panel = "panelUpgradeBuilding"})->Init(*ActivePick(), AwaitingNewState());
    }
    Finish();
  }
  // Orders the next level without opening the window: a building at level 3 is ordered to 4.
  void RunOnDoubleTap(const Ref<Actor>& a) override { OrderUpgrade(a->Id(), a->WeaponType(), a->InstLevel() + 1); }
};

class CmdDestroyBuilding : public BuildingCommand {
  bool CanRun() override {
    if (GameLobbyManager::IsTeachBattle || !IsFreeOf({State::Buiding, State::Leveluping, State::Destroying}))
      return false;
    // Pacifying stands in the way of destroying, except where a single centre is selected.
    return IsOne(Actor::IsCenterBuildingTp) || IsFreeOf({State::Pacifying});
  }
  void Run() override {
    // Holds id, type and figures as they were when the question was put, so the answer applies to
    // that building even if the selection has changed since. Without figures just the note to
    // `Monitor` is left out; the request still goes.
    const auto destroy = [this, id = Id(), type = ActivePick()->_weaponType, figures = FindFigures()] {
      if (figures) (id.isGang() ? Monitor::RemoveGangBuilding : Monitor::RemoveBuilding)(type, figures->level);
      SocketWorker::Send<ls::protocol::army::DestroyBuildingReq>({id});
      AwaitNewState(id);
      AudioManager::Play("action_build_destroy");
    };
    UIManager::Confirm(Format(Localization::Get("DESTROY_BUILDING_CONFIRM"), Working().name), {this, destroy},
                       Localization::Get("GAMEUNITFUNC_BUILDING_DESTROY"));
    Finish();
  }
};

class CmdRepair : public BuildingCommand {
  // The health decides last: 800 of 1000 can be repaired, 1000 of 1000 cannot. Where no figures
  // are found the damage is unknown, and the command is not offered.
  bool CanRun() override {
    if (!IsOne(Actor::IsBuildingTp) ||
        !IsFreeOf({State::Repairing, State::Buiding, State::RUIN, State::RebuildingToCity, State::RebuildingToDistrict,
                   State::Destroying})) {
      return false;
    }
    const auto figures = FindFigures();
    return figures && figures->hp != figures->maxHp;
  }
  void Run() override {
    // Unless there is exactly one executor nothing is sent, yet the command ends all the same.
    if (Executors().size() == 1) {
      if (const auto figures = FindFigures()) {
        (Id().isGang() ? Monitor::RepairGangBuilding : Monitor::RepairBuilding)(ActivePick()->_weaponType,
                                                                                figures->level);
      }
      SocketWorker::Send<ls::protocol::army::StartRepairReq>({*Executors().front()._id});
      AwaitNewState(Id());
    }
    Finish();
  }
};

class CmdRepairCancel : public BuildingCommand {
  bool CanRun() override { return IsOne(Actor::IsBuildingTp) && IsIn(State::Repairing) && FindFigures(); }
  void Run() override {
    if (Executors().size() == 1) {
      // The process to cancel is named by its state, next to the id of the building.
      SocketWorker::Send<ls::protocol::army::CancelProcessReq>({State::Repairing, *Executors().front()._id});
      AwaitNewState(Id());
    }
    Finish();
  }
};

class CmdCancelProcess : public BuildingCommand {
  bool CanRun() override {
    // 0 means that the present state has no process that could be cancelled.
    return Selections().size() == 1 && ls::protocol::ProcessToCancel(ActivePick()->StateNow()) != 0;
  }
  void Run() override {
    // The box gets the building's id, name and state by value, and the callback its id, so both
    // outlast the `Finish` that follows.
    AskToCancel(this, Working(), AwaitingNewState());
    Finish();
  }
};

class CmdFinishQuickly : public BuildingCommand {
  bool CanRun() override {
    // The id is checked before `Id()` reads it, as a pick may have none.
    if (Selections().size() != 1 || !ActivePick()->_id || Id().isGang()) return false;
    // Demolition can be hurried for anything but a centre. A centre goes on to the test below, and
    // passes if it is in one of the states listed there.
    if (IsIn(State::Destroying) && !IsOne(Actor::IsCenterBuildingTp)) return true;
    return !IsFreeOf({State::Buiding, State::Leveluping, State::RebuildingToCity, State::RebuildingToDistrict,
                      State::Pacifying, State::MiracleRebuilding});
  }
  void Run() override {
    AskToFinish(this, Working(), AwaitingNewState());
    Finish();
  }
  void RunOnDoubleTap(const Ref<Actor>&) override { FinishUnasked(this, Working()); }
};

class CmdPacify : public BuildingCommand {
  // A building can be in several states at once: a ruin that is being pacified is still a ruin,
  // hence the second test.
  bool CanRun() override { return IsOne(Actor::IsCenterBuildingTp) && IsIn(State::RUIN) && !IsIn(State::Pacifying); }
  void Run() override {
    if (Selections().size() == 1) {
      Monitor::Pacify(ActivePick()->_weaponType);
      SocketWorker::Send<StartPacifyReq>({Id()});
      AwaitNewState(Id());
      // The notice is found by the place of the ruin, which only an actor on the map can tell;
      // without one it stays.
      if (const auto ruin = ActiveActor()) PanelPushNotify::WithdrawRuin(ruin->ServerPosLogic());
    }
    Finish();
  }
};

/// For the ruin of an annex on which nothing is being done.
class RuinCommand : public BuildingCommand {
  bool CanRun() override {
    if (!IsOne(Actor::IsSubBuildingTp) || !IsIn(State::RUIN)) return false;
    const Ref<Actor> actor = ActiveActor();
    // The actor's list shows work of any sort. Without an actor only the state is left to go by,
    // and that is asked about pacifying alone.
    return actor ? actor->Attr().objAttr.curState.processes.IsEmpty() : !IsIn(State::Pacifying);
  }
};

class CmdRebuild : public RuinCommand {
  bool NeedsView() const override { return true; }
  void Run() override {
    // Without figures there is no level to look up a cost by, so no box opens and the command just
    // ends.
    const auto figures = Selections().size() == 1 ? FindFigures() : std::nullopt;
    const auto& costs = ResourceLoader::ConfigSets()._configBuildingCost;
    const int32_t battlefield = GameLobbyManager::CurrentBattlefield();
    if (const auto* cost = figures ? costs.Get(battlefield, ActivePick()->_weaponType, figures->level) : nullptr) {
      // Only the first button, number 0, sends anything. The request is the one that `CmdPacify`
      // sends for a centre.
      const auto answer = [this, id = Id()](int button) {
        if (button != 0) return;
        SocketWorker::Send<StartPacifyReq>({id});
        AwaitNewState(id);
      };
      const Stocks price = PriceOf(*cost), held = Held();
      std::vector<CostLine> lines = CostLines(price, held);
      // Puts the time second, which takes at least one line before it; `PriceOf` sets money even
      // where no other goods are asked for.
      lines.insert(lines.begin() + 1, TimeLine(cost->rebuildTime));
      const std::string question = Format(Localization::Get("Rebild_Tip"), Working().name);
      const std::string hindrance = ExplainHindrance(Id(), price, held);
      const auto box = UIManager::ShowCostBox({this, answer}, true, lines, Localization::Get("GAMEUNITFUNC_REBUILD"),
                                              hindrance.empty() ? question : question + "\n" + hindrance,
                                              Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"));
      // The box opens in spite of a hindrance, so that the player sees the price along with the
      // reason.
      if (!hindrance.empty()) box->DimFirstButton();
    }
    Finish();
  }
  // Sends the request at once, with neither the box nor its look at price and hindrances.
  void RunOnDoubleTap(const Ref<Actor>& a) override { SocketWorker::Send<StartPacifyReq>({a->Id()}); }

  // A building without a city of its owner is paid for from the capital. If that is missing too,
  // the stocks are empty.
  static Stocks Held() {
    const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(Id());
    if (!city) city = PlayerManager::Instance()->GetCapitalCityInfo();
    return city ? StocksOf(city->resMap) : Stocks();
  }

  // Money comes from a field of its own, the goods from rows of id and amount: "5,100;6,30" asks
  // for 100 of goods 5 and 30 of goods 6. Goods named twice add up, so "5,100;5,50" makes 150. A
  // row with fewer than two numbers ends the reading, and what was read before it stays in the
  // price.
  static Stocks PriceOf(const path::BuildingCost& cost) {
    Stocks price = {{Good::MONEY, cost.rebuildCost}};
    for (const std::vector<int32_t>& entry : ParseRows(cost.rebuildResCost.Get(), ";", ",")) {
      if (entry.size() < 2) {
        Log::Warning("BuildingCost Id:{} level: {}is Error formate !!! Error data = {}", cost.buildingId, cost.level,
                     cost.rebuildResCost.Get());
        break;
      }
      price.GetOrAdd(entry[0]) += entry[1];
    }
    return price;
  }
};

/// No row of the table of commands names it.
class CmdTranfterCity : public RuinCommand {
  void Run() override {
    if (Selections().size() == 1) {
      // Null if the player has no city with this id; the window then gets an empty list.
      const CityInfo* city = PlayerManager::Instance()->MainPlayer().TryGetCityInfo(Id());
      OpenPopup<PanelTranfterCity>({.panel = "panelTransferCity"})->InitData({GetRessList(city)});
    }
    Finish();
  }

  static std::vector<CostLine> GetRessList(const CityInfo* ci) {
    Stocks held;
    for (const int32_t goods : {Good::PEOPLE, Good::STEEL, Good::OIL, Good::RUBBER}) {
      if (const auto* stock = ci ? ci->resMap.Find(goods) : nullptr) held.Set(goods, stock->num);
    }
    // The stocks are passed both as price and as what is held, so each amount is measured against
    // itself: 500 against 500.
    return CostLines(held, held);
  }
};

COMMAND(CmdUpgradeBuilding);
COMMAND(CmdDestroyBuilding);
COMMAND(CmdRepair);
COMMAND(CmdRepairCancel);
COMMAND(CmdCancelProcess);
COMMAND(CmdFinishQuickly);
COMMAND(CmdPacify);
COMMAND(CmdRebuild);
COMMAND(CmdTranfterCity);

}  // namespace
}  // namespace kx
