// Giving centres to the alliance, back, or away. Each command ends at once; its box acts on what was picked then.

#include "alliance/field/supply/PanelReinforceApply.hpp"
#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/boxes/KXCostBox.hpp"

namespace kx {
namespace {

using namespace ls::protocol::gang;
using protocol::common::MapObjState;

// Null when the table has no entry for this building on the current battlefield, so the result is
// tested before each use.
const path::BuildingCost* FindCost(int32_t building) {
  return ResourceLoader::ConfigSets().GetConfig<path::TBuildingCost>().Get(GameLobbyManager::CurrentBattlefield(),
                                                                           building, 1);
}

// An item named Wood with the amount 500 reads "Wood 500"; one without a name shows its amount
// alone. The parts are then joined as a list in the player's language.
std::string PriceInWords(const path::BuildingCost& cost) {
  std::vector<std::string> amounts;
  for (const auto& item : KXCostBox::GetCostListByCost(cost, 1)) {
    amounts.push_back(item._name.empty() ? item._costStr : Format("{0} {1}", item._name, item._costStr));
  }
  return Localization::List(amounts);
}

/// Asks about the active pick.
class CentreCommand : public Command {
 protected:
  virtual void ShowConfirm(const MapObjId& id) = 0;

  /// False for a single pick that is in view and busy or a ruin.
  static bool IsIdle() {
    // Null for none or several picks as well as for one without an actor. These count as idle,
    // because no state can be read from them here.
    const auto actor = Selections().size() == 1 ? ActiveActor() : nullptr;
    return !actor || (actor->Attr().objAttr.curState.processes.IsEmpty() && !actor->HasState(MapObjState::RUIN));
  }

  /// The page of buildings can pick what is out of view, and knows it.
  static bool IsKnown() { return ActiveActor() || PanelInternalAffarisBuild::Instance(); }

  /// Shows nothing where the battlefield has no such building.
  void ShowPrice(int32_t building, const MapObjId& site, std::string_view title, std::string_view text,
                 Callback<> onYes) {
    const auto* cost = FindCost(building);
    if (!cost) return;
    // Only button 0 counts as consent; any other answer drops the order without a call to `onYes`.
    const auto answer = [onYes](int button) {
      if (button == 0) onYes();
    };
    // The city found for the site goes into the price, whereas `PriceInWords` asks for the cost
    // without a city.
    const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(site);
    UIManager::ShowCostBox({this, answer}, true, KXCostBox::GetCostListByCost(*cost, 1, city), Localization::Get(title),
                           Localization::Get(text), Localization::Get("MESSAGEBOX_YES"),
                           Localization::Get("MESSAGEBOX_NO"));
  }

  /// An order about this centre.
  template <class Req>
  Callback<> Sending(const MapObjId& id, const typename Req::Data& request) {
    // The id and the request are copied, because the player answers the box after `ShowConfirm`
    // has returned and the id in `Run` is gone. The order goes out first, then the wait for the
    // centre's new state begins.
    return {this, [this, id, request] {
              Tell<Req>(request);
              AwaitNewState(id);
            }};
  }

 private:
  void Run() final {
    // A pick without an id opens no box, yet the command still finishes. `Finish` follows at once,
    // so whatever a `ShowConfirm` wants done later has to live in the callback that it gives to
    // its box.
    if (const PickInfo* pick = ActivePick(); pick && pick->_id) ShowConfirm(MapObjId(*pick->_id));
    Finish();
  }
};

class CmdGangCityCreate : public CentreCommand {
  bool CanRun() override {
    // The state checks below are for exactly one pick. With several the command is offered anyway,
    // and `ShowConfirm` asks about the active one.
    if (Selections().size() != 1) return true;
    return !GameLobbyManager::IsTeachBattle &&
           IsFreeOf({MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying, MapObjState::RUIN,
                     MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity});
  }

  void ShowConfirm(const MapObjId& id) override {
    const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
    // Being refused is explained here and not by hiding the button. A negative `_ganId` means no
    // alliance; 0 gets the same text as a player with fewer than two cities, so somebody in an
    // alliance with one city reads that a second is needed.
    if (player._ganId < 0) return Explain("NOT_JOIN_GANG");
    if (player._ganId == 0 || player._cities.Size() < 2) return Explain("GANG_CITY_NEED_2_CITY");
    // Wrapped around the order so that the event is recorded only once the player has agreed to
    // the price, and not when the box opens.
    const auto found = [send = Sending<CreateGangCityReq>(id, {id})] {
      Monitor::RebuiltGangCity();
      send();
    };
    ShowPrice(Kind::ALLIANCE_CITY, id, "GAMEUNITFUNC_GANG_CITY_CREATE", "CREATE_CB_TO_GANG_CITY", {this, found});
  }

  static void Explain(std::string_view key) {
    UIManager::ShowMessageBox({.title = Localization::Get("MsgBox_Title"),
                               .text = Localization::Get(key),
                               .buttons = {Localization::Get("MESSAGEBOX_YES")}});
  }
};
COMMAND(CmdGangCityCreate);

class CmdGangMiracleCreate : public CentreCommand {
  bool NeedsView() const override { return true; }
  bool CanRun() override { return IsIdle(); }
  void ShowConfirm(const MapObjId& id) override {
    // A pick that has neither an actor in view nor the open page of buildings behind it ends here,
    // without a box.
    if (!IsKnown()) return;
    ShowPrice(Kind::ALLIANCE_WONDER, id, "GAMEUNITFUNC_GANG_MIRACLE_CREATE", "CREATE_CB_TO_GANG_MIRACLE",
              Sending<CreateGangMiracleReq>(id, {id}));
  }
};
COMMAND(CmdGangMiracleCreate);

class CmdGangCityMiracleBack : public CentreCommand {
  bool NeedsView() const override { return true; }
  bool CanRun() override {
    // With an actor in view, or without the page of buildings, the idle check decides. A pick that
    // comes from the page and is out of view would pass that check unseen, as it has no actor, so
    // its states are tested by the list below instead.
    if (ActiveActor() || !PanelInternalAffarisBuild::Instance()) return IsIdle();
    return IsFreeOf({MapObjState::RUIN, MapObjState::Destroying, MapObjState::Leveluping});
  }

  void ShowConfirm(const MapObjId& id) override {
    if (!IsKnown()) return;
    UIManager::Confirm(Localization::Get("GANG_CITY_MIRACLE_GIVE_BACK"),
                       Sending<ReturnCityAndMiracleToRoleReq>(id, {id}),
                       Localization::Get("GAMEUNITFUNC_GANG_CITY_MIRACLE_BACK"));
  }
};
COMMAND(CmdGangCityMiracleBack);

class CmdGangMiracleUse : public CentreCommand {
  bool NeedsView() const override { return true; }
  bool CanRun() override { return IsIdle(); }
  void ShowConfirm(const MapObjId& id) override {
    // The cost serves only the text. Without an entry the price reads "-" and the box still opens,
    // unlike in `ShowPrice`, which then shows nothing.
    const auto* cost = FindCost(Kind::STRONGHOLD);
    if (!IsKnown()) return;
    UIManager::Confirm(
        Format(Localization::Get("CREATE_CB_TO_CENTER"), Localization::Get("ARMYTYPE_STRONGHOLD"),
               cost ? PriceInWords(*cost) : "-"),
        Sending<ls::protocol::army::CreateCenterBuildingReq>(id, {.type = Kind::STRONGHOLD, .targetId = id}));
  }
};
COMMAND(CmdGangMiracleUse);

// No table can name these two: they aren't registered.
class CmdGangAirTransport : public CmdGangMiracleUse {};

class CmdGangSupply : public CentreCommand {
  bool CanRun() override { return IsIdle(); }
  void ShowConfirm(const MapObjId&) override {
    if (ActiveActor()) UIManager::Confirm(Localization::Get("GAMEUNITFUNC_GANG_SUPPLY"), {});
  }
};

class CmdCityDrop : public CentreCommand {
  bool CanRun() override {
    // `RUIN` is not in this list, unlike in that of `CmdGangCityCreate`, so being a ruin does not
    // by itself keep a centre from being given up.
    return !GameLobbyManager::IsTeachBattle &&
           IsFreeOf({MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                     MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity});
  }

  void ShowConfirm(const MapObjId& id) override {
    // The weapon type is read now, while `Run` has just made sure of an active pick. By the time
    // the player answers, the selection may be another one or empty.
    const auto abandon = [send = Sending<AbandonCityAndMiracleToNpcReq>(id, {id}), kind = ActivePick()->_weaponType] {
      Monitor::Abandon(kind);
      AudioManager::Play("action_build_destroy");
      send();
    };
    UIManager::Confirm(Localization::Get("DROP_AREA"), {this, abandon}, Localization::Get("DROP_AREA_TITLE"));
  }
};
COMMAND(CmdCityDrop);

class CmdReinforce : public CentreCommand {
  // Without an actor in view the state isn't tested, and the command is offered.
  bool CanRun() override { return !ActiveActor() || IsFreeOf({MapObjState::Buiding}); }
  void ShowConfirm(const MapObjId& id) override { OpenPopup<PanelReinforceApply>()->SetData(id); }
};
COMMAND(CmdReinforce);

}  // namespace
}  // namespace kx
