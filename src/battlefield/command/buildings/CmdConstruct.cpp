/*
 * Turns a kind of building and a free plot into an order for construction. With the tab of
 * internal affairs open, the kind is known and a dialog asks about the first free plot. Otherwise
 * the menu gives the kind, the free plots get markers, and a tap near a marker sends the order.
 * Both ways strike the taken plots from those around the centre and give up when none is left.
 * `Stop` takes back markers and window, but the listener for the new building stays on after the
 * order, with `_slotPos` and `_selectedWeaponId` to know it by.
 */
#include "app/pools/PLGPoolManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/TargetCommand.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "city/construction/PanelBuildBuilding.hpp"
#include "city/construction/PanelConstruct.hpp"
#include "city/construction/building_orders.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::BuildListInfoReq;
using ls::protocol::globallist::BuildListInfoRes;
using Plots = std::vector<Vector2D>;

// The tutorial's city is not on the map's own list.
constexpr MapObjId TUTORIAL_CENTRE = {10000, 10009};
const Plots TUTORIAL_PLOTS = {{2132, 2551}, {2102, 2532}, {2136, 2507}, {2040, 2522}, {2012, 2547}, {2018, 2595},
                              {2041, 2627}, {2081, 2644}, {2129, 2631}, {2146, 2588}, {2083, 2508}, {2065, 2543}};

// Empty when the terrain has no slots for this centre, which the callers treat just as if all
// plots were taken.
Plots PlotsAround(const MapObjId& centre, const Vector2D& place) {
  Plots plots;
  if (const auto* slots = TerrainDatabase::TryGetBuildingSlot(centre, place.x, place.y)) {
    for (const auto& [slot, facing] : *slots) plots.push_back({static_cast<float>(slot.x), static_cast<float>(slot.y)});
  }
  return plots;
}

// Exact comparison of floats could miss a match: plots 0.005 apart are the same, plots 0.02 apart
// are not.
bool IsSamePlot(const Vector2D& a, const Vector2D& b) { return std::hypot(a.x - b.x, a.y - b.y) < 0.01f; }

void StrikePlot(Plots& plots, const Vector2D& taken) {
  std::erase_if(plots, [&](const Vector2D& plot) { return IsSamePlot(plot, taken); });
}

/// Builds around a centre. On the map the player chooses a kind in the menu and then taps a free plot; the window of
/// internal affairs has chosen the kind already, and gets the first plot.
class CmdConstruct : public TargetCommand {
 public:
  CmdConstruct() : TargetCommand("CONSTRUCT") {}

 private:
  // A square, compared without taking a root: a tap 15 away gives 225 and hits, one 16 away gives
  // 256 and misses.
  static constexpr float DISTENCE_SQR_PARAM_MAX = 250;  ///< from a marker, within which a tap hits it

  bool CanRun() override {
    return IsFreeOf({MapObjState::Buiding, MapObjState::Destroying, MapObjState::RUIN,
                     MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity});
  }

  bool NeedsView() const override { return true; }

  // The tab comes before any look at the selection, because it brings its own centre.
  void Run() override {
    if (const auto tab = PanelInternalAffarisBuild::Instance()) return RunFromTab(*tab);
    if (!ActivePick()) return Finish();
    _selectActor = ActiveActor();
    if (!_selectActor) return MissCentre();
    const auto menu = OpenPopup<PanelConstruct>();
    menu->Init(_selectActor->Id(), {this, &CmdConstruct::OnSelectedBuilding});
    _window = menu;
  }

  // `_window` is emptied before the popup closes, so that a close that led back here would find
  // nothing more to close.
  void Stop() override {
    TargetCommand::Stop();
    DestroySlots();
    if (const auto window = std::exchange(_window, nullptr)) ClosePopup(window);  // its centre was lost under it
  }

  // Besides a sent order, a menu left without a choice and a lost centre end here too; a lack of
  // plots calls `Finish` alone and so does not clear the selection here.
  void OnSubmit() {
    Finish();
    Selector::Instance()->ClearSelection();
  }

  void MissCentre() {
    Refuse("CONSTRUCT_CENTER_NOT_EXIST");
    OnSubmit();
  }

  static void MissPlot() {
    constexpr int32_t NO_FREE_PLOT = 545;
    UIManager::ShowErrorMessage(Localization::GetErrMsg(NO_FREE_PLOT));
  }

  // Needs a centre, its data and a chosen kind; if one is missing, the command ends without a
  // message.
  void RunFromTab(PanelInternalAffarisBuild& tab) {
    const auto* entry = tab.GetCurRightSelectId();
    const auto* data = tab.GetRightData();
    if (!tab._curSelectCenterBuildingId || !data || !entry || !entry->_buidInfo) return Finish();
    const auto& centre = *tab._curSelectCenterBuildingId;
    Plots plots = PlotsAround(centre.mapObjId, centre.pos);
    for (const auto& [id, building] : data->currBuildInfoMap) StrikePlot(plots, building.pos);
    // A construction that still waits in the queue has its plot already, though it is not among
    // the current buildings.
    for (const auto& waiting : data->waitQueue) {
      if (waiting.type == MapObjState::Buiding) StrikePlot(plots, waiting.pos);
    }
    if (plots.empty()) {
      Finish();
      return MissPlot();
    }
    // Centre, kind and plot are copied now, since the choice in the tab may have changed by the
    // time the player agrees.
    const auto confirm = [this, id = centre.mapObjId, type = entry->_buidInfo->type, plot = plots.front()] {
      OrderConstruction(id, type, plot);
      OnSubmit();
      // Looked up again instead of using `tab`, which may have been closed while the dialog was
      // open.
      if (const auto open = PanelInternalAffarisBuild::Instance()) {
        open->ClearBuildSelect();
        Request<BuildListInfoReq, BuildListInfoRes>(open.Get(), {id});  // the next one needs another plot
      }
    };
    // Money is kept apart from the other stocks in the data, and the dialog gets both in one.
    Stocks held = StocksOf(data->ress);
    held.Set(Good::MONEY, data->money);
    const auto dialog = OpenPopup<PanelBuildBuilding>();
    dialog->Init(*entry->_buidInfo, centre.pos, held, {this, confirm}, {this, [this] { Finish(); }}, centre.mapObjId);
    _window = dialog;
  }

  // May come again while a plot is awaited, so the markers of the former choice go first. An id of
  // 0 or less means that nothing was chosen.
  void OnSelectedBuilding(int32_t weaponId) {
    DestroySlots();
    if (weaponId <= 0) return OnSubmit();
    const bool isTutorial = GameLobbyManager::IsTeachBattle;
    if (isTutorial) _selectActor = ActorManager::Instance()->TryGetActor(TUTORIAL_CENTRE);
    if (!_selectActor) return MissCentre();
    _selectedWeaponId = weaponId;
    Plots plots = isTutorial ? TUTORIAL_PLOTS : PlotsAround(_selectActor->Id(), _selectActor->ServerPosLogic());
    for (const Ref<Actor>& annex : Actor::GetSubBuildings(_selectActor)) StrikePlot(plots, annex->ServerPosLogic());
    if (plots.empty()) {
      Finish();
      return MissPlot();
    }
    // The base's version by name, since the override would also close the menu that this choice
    // came from.
    TargetCommand::Stop();  // waiting for a plot for the former choice
    Arm(Format(Localization::Get("GAMEUNITFUNC_CONSTRUCT_TIP"), Actor::GetArmyTypeString(weaponId)),
        Localization::Get("GAMEUNITFUNC_CONSTRUCT_DETAIL"));
    AddSlots(plots);
  }

  // Only plots with a marker are listed, and taps are tested against that list, so a plot for
  // which the pool has no marker cannot be chosen.
  void AddSlots(const Plots& plots) {
    for (const Vector2D& plot : plots) {
      const Ref<Object> marker = PLGPoolManager::TrySpawn(PLGPoolManager::TerrainStaticObj, "buildSlot");
      if (!marker) continue;
      marker->SetPosition(TerrainCamera::LogicPosToWorldPos({plot.x, 0, plot.y}));
      _listSlots.push_back({marker, plot});
    }
  }

  void DestroySlots() {
    for (const Slot& slot : std::exchange(_listSlots, {}))
      PLGPoolManager::DeSpawn(PLGPoolManager::TerrainStaticObj, slot.marker);
  }

  // A tap that hits no marker changes nothing, and the markers stay for another try. Where two are
  // in reach, the first in the list wins, not the nearest.
  void Take(const Picks& pis) override {
    const Vec3 tapped = Selector::Instance()->TargetPointOf(pis);
    const auto hit = std::ranges::find_if(_listSlots, [&](const Slot& slot) {
      // A plot is flat: its y is the z of a point in space.
      const float x = slot.plot.x - tapped.x, y = slot.plot.y - tapped.z;
      return x * x + y * y < DISTENCE_SQR_PARAM_MAX;
    });
    if (hit == _listSlots.end()) return;
    _slotPos = hit->plot;
    // Has to come before `OnSubmit`, which clears the selection that the centre's id is read from.
    OrderConstruction(*ActivePick()->_id, _selectedWeaponId, _slotPos);
    OnSubmit();
    auto& onEnter = ActorManager::Instance()->OnActorMoveToEnter;
    onEnter.Remove(this, &CmdConstruct::OnActorMoveToEnter);  // of a building that never came
    onEnter.Add(this, &CmdConstruct::OnActorMoveToEnter);
  }

  /// The new building is selected, unless it had to wait and the player has turned to something else.
  void OnActorMoveToEnter(Ref<Actor> a) {
    // Other arrivals leave the listener in place; it goes with the first building that matches in
    // both plot and kind.
    if (!IsSamePlot(a->ServerPosLogic(), _slotPos) || a->WeaponType() != _selectedWeaponId) return;
    ActorManager::Instance()->OnActorMoveToEnter.Remove(this, &CmdConstruct::OnActorMoveToEnter);
    if (ActivePick() && ActivePick()->_id) return;
    PickInfo pick = PickInfo::Of(*a);
    pick._pickRange = -1;
    pick._pickedInScene = false;
    Selector::Instance()->SelectUnlessAwaited({pick});
  }

  struct Slot {
    Ref<Object> marker;
    Vector2D plot;
  };

  std::vector<Slot> _listSlots;
  Ref<Actor> _selectActor;
  Ref<Component> _window;  ///< the menu or the dialog, while it is open
  int32_t _selectedWeaponId = PanelConstruct::NONE;
  // Still needed after the command has ended, to recognise the new building.
  Vector2D _slotPos;
};

COMMAND(CmdConstruct);

}  // namespace
}  // namespace kx
