/*
 * Chooses a camera trip of the map, takes control from the player and lets a PanelCameraTrip fly
 * it. PlayCameraTripByID freezes the camera, and StartPlay hides the main UI, waits until the
 * world is entered and opens the panel. The panel calls EndCameraTrip when it is done, which lifts
 * the freeze, runs the callback and resets the state. An id without a trip goes straight to
 * EndCameraTrip, so the caller's callback runs in that case too.
 */
#include "mission/trips/CameraTripManage.hpp"

#include "app/scenes/Game.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/trips/PanelCameraTrip.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(CameraTripManage) {}

bool CameraTripManage::HasTrip() { return !TerrainDatabase::CameraTripData().cameraTrips.IsEmpty(); }

const path::CameraTripBean* CameraTripManage::FindTrip(int32_t id) {
  auto goal = BattleMissionManager::PlaceOfGoal();
  const CityAttr* capital = PlayerManager::Instance() ? PlayerManager::Instance()->GetCapitalCityAttr() : nullptr;
  // Without a goal of the mission the capital serves as one; its flat `y` becomes `z` here. With
  // neither, the first trip with the id wins.
  if (!goal && capital) goal = {capital->pos.x, 0, capital->pos.y};
  const auto wayToGoal = [&](const path::CameraTripBean& trip) { return Flat(EndOf(trip) - *goal).Length(); };
  const path::CameraTripBean* found = nullptr;
  for (const path::CameraTripBean& trip : TerrainDatabase::CameraTripData().cameraTrips) {
    // Trips without nodes are passed over, so EndOf and the panel can count on at least one.
    if (trip.id != id || trip.path.IsEmpty()) continue;
    // Of two trips that end 300 and 120 from the goal, the second is taken. Equal distances keep
    // the earlier one.
    if (!found || (goal && wayToGoal(trip) < wayToGoal(*found))) found = &trip;
  }
  return found;
}

// The last node tells where the camera stands. From there this goes the middle distance of zoom
// layer 1 along that layer's slope, to reach the point looked at. It needs at least two layers.
Vec3 CameraTripManage::EndOf(const path::CameraTripBean& trip) {
  const TerrainCamera::ZoomLayer& layer = TerrainCamera::Instance()->Layers().at(1);
  return PanelCameraTrip::PoseOf(trip.path.Last()).position +
         Quaternion::Euler({layer._slopAngel, 0, 0}) * Vec3{0, 0, layer._disMiddle};
}

void CameraTripManage::PlayCameraTripByID(int32_t id, Callback<> callBack) {
  _callback = std::move(callBack);
  const path::CameraTripBean* trip = FindTrip(id);
  if (!trip) return EndCameraTrip();
  if (const auto commands = CommandManager::Instance()) commands->StopCurrentCommand();
  if (const auto selector = Selector::Instance()) selector->ClearSelection();
  TerrainCamera::Instance()->FreezingCamera(true);
  Run(StartPlay(trip));
}

Task CameraTripManage::StartPlay(const path::CameraTripBean* trip) {
  _isPlaying = true;
  // While the world is still loading, AnimId holds the id of the previous trip, or 0 before the
  // first; the new id follows after the wait.
  AnimId = _animId;
  Game::Instance()->ToggleMainUI(false);
  if (const auto options = PanelOptionAndOther::Instance()) options->HidePanel();
  TeachBattleManager::OnForceClose();
  if (!Game::Instance()->IsEnterWorld) co_await Until([] { return Game::Instance()->IsEnterWorld; });
  AnimId = _animId = trip->id;
  _pct = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelCameraTrip")
             ->Get<PanelCameraTrip>();
  _pct->PlayCameraTrip(*trip);
}

void CameraTripManage::Frame() {
  if (_isPlaying && _pct) AnimTime = _pct->PlayTime();
}

void CameraTripManage::SkipCameraTrip() {
  // Before StartPlay has opened the panel there is nothing to skip, and the call has no effect.
  if (_pct) _pct->SkipCameraTrip();
}

void CameraTripManage::EndCameraTrip() {
  TerrainCamera::Instance()->FreezingCamera(false);
  // The exchange empties `_callback` before it runs, so that a second call cannot run it again.
  Guard("the end of a trip", std::exchange(_callback, {}));
  _isPlaying = false;
  _pct = nullptr;
  AnimId = -1;
  AnimTime = 0;
}

void CameraTripManage::InitCameraPos() {
  if (!HasTrip() || TerrainDatabase::CameraTripData().cameraTrips.First().path.IsEmpty()) return;
  const MyTransform first = PanelCameraTrip::PoseOf(TerrainDatabase::CameraTripData().cameraTrips.First().path.First());
  TerrainCamera& camera = *TerrainCamera::Instance();

  // An opening that overlooks the whole map needs the ground of the farthest zoom layer.
  constexpr Vec3 OVERLOOK{2255.644f, 1555.5f, -735.2f};
  constexpr float OVERLOOK_DISTANCE = 2000;
  const Vec3 off = first.position - OVERLOOK;
  // Each axis may differ by up to 1, so a trip that starts at 2256, 1555, -735 still counts as
  // this opening.
  if (std::max({std::abs(off.x), std::abs(off.y), std::abs(off.z)}) <= 1) {
    auto view = camera.GetViewParam();
    view.distance = OVERLOOK_DISTANCE;
    camera.SetViewParam(view);
  }
  // Set after the view parameters, so that the pose of the trip is the one that remains.
  camera.GetObject().SetPosition(first.position);
  camera.GetObject().SetRotation(first.rotation);
}

Vec3 CameraTripManage::GetTripLastPoint() const {
  const path::CameraTripBean* trip = FindTrip(_animId);
  return trip ? EndOf(*trip) : TerrainCamera::Instance()->TargetLogicPos();
}

}  // namespace kx
