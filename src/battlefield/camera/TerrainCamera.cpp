/*
 * Holds a camera over the map by a target in logic coordinates, a distance and a slope.
 * UpdateCamPos turns these three into the object's place, so whoever changes them has to call it
 * afterwards. The visible rectangles come from the same values, or from the middle of the screen
 * while a camera trip plays, and go to the server as the player's view. Moves asked for by the
 * game first cancel those of the hand, then glide or jump, and end in FinishZoom, which resumes a
 * zoom or reports the new view.
 */
#include "battlefield/camera/TerrainCamera.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/GLDraw.hpp"
#include "app/testers/PanelDebugInfo.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/panels/PanelMapWaiting.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "engine/audio/audio.hpp"
#include "engine/input/gestures.hpp"
#include "engine/input/input.hpp"
#include "engine/motion/motions.hpp"
#include "engine/space/camera.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "protocol/client.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr float SHIFT_TUTORIAL = 100000, SHIFT_GAME = 2000;
constexpr int32_t LARGEST_UNSHIFTED_MAP = 81;
constexpr float CITY_TOLERANCE = 1;
constexpr float TRIP_REACH = 2000;  // of the view around what a trip looks at

Vec2 OnGround(const Vector2D& position) { return {position.x, position.y}; }

// Shared edges count as covered, so a rectangle covers itself.
bool Covers(const Rect& all, const Rect& part) {
  return part.x >= all.x && part.x + part.width <= all.x + all.width && part.y >= all.y &&
         part.y + part.height <= all.y + all.height;
}

// The debug panel keeps this function without tying it to a camera, so it looks the camera up at
// each call and gives an empty text if there is none.
std::string TellPointerPosition() {
  const auto camera = TerrainCamera::Instance();
  if (!camera) return {};
  const Vec3 ground = camera->ScreenToGroundPoint(World::Current().Service<Input>().Pointer());
  const Vec3 place = TerrainCamera::WorldPosToLogicPos(ground);
  return fmt::format("pos:{},{}", ToInt(place.x), ToInt(place.z));
}

}  // namespace

COMPONENT(TerrainCamera) {}

void TerrainCamera::Wake() {
  // The rectangles are just large enough for the corners of screens from 4:3 to 21:9.
  _detailLayers = {{46, 240, 350, 470, 1.15f, 1.75f, 1.35f},
                   {50, 570, 760, 1000, 1.15f, 1.6f, 1.25f},
                   {60, 1200, 1560, 2050, 1.15f, 1.35f, 1.15f},
                   {70, 2350, 3000, 3400, 1.15f, 1.2f, 1.1f}};
  const auto eye = Object::Create("Main Camera", &GetObject());  // an object of its own, so that it can shake
  eye->tag = "MainCamera";
  _myCamera = eye->Add<Camera>();
  _myCamera->fieldOfView = FIELD_OF_VIEW;
  _myCamera->nearest = 40;
  _myCamera->farthest = 9000;
  eye->Add<GLDraw>();
  // A child of the camera's object, which UpdateCamPos finds by this name.
  World::Current().Service<Audio>().listener = Object::Create("Ear", &GetObject());
  // UpdateCamPos divides by this step, so it has to be set before the first placing.
  SHIFTLEN = Common::BASICBLOCK_SIDECOUNT() > LARGEST_UNSHIFTED_MAP ? SHIFT_GAME : SHIFT_TUTORIAL;
}

void TerrainCamera::Start() {
  if (const auto ui = UIManager::Instance()) ui->_sceneCameraObj = &GetObject();
  PanelDebugInfo::Updates["ShowMouseLogicPos"] = &TellPointerPosition;
  AddListener();
}

void TerrainCamera::AddListener() {
  Gestures& gestures = World::Current().Service<Gestures>();
  gestures.OnPinchIn.Add(this, &Self::HandleGestureOn_PinchIn);
  gestures.OnPinchOut.Add(this, &Self::HandleGestureOn_PinchOut);
  // The selector and the audio manager are optional: one that doesn't exist by now isn't connected
  // here.
  if (const auto selector = Selector::Instance()) selector->OnSelectionChange.Add(this, &Self::OnSelectionChange);
  if (const auto audio = World::Current().First<AudioManager>()) {
    OnLayerChange.Add(audio.Get(), &AudioManager::OnCameraLayerChange);
  }
}

// Where it stands.

int32_t TerrainCamera::TopLayer() const {
  const auto game = Game::Instance();
  // With four layers the highest index is 3, or 2 when the game hides the top one.
  return static_cast<int32_t>(_detailLayers.size()) - (game && !game->ShowTopLayer() ? 2 : 1);
}

static float SideOfMap() { return static_cast<float>(Common::BASICBLOCK_SIDECOUNT()) * Common::BASICBLOCK_SIDELEN; }

/// Each axis stops at the map's edge by itself, so that the camera slides along it.
void TerrainCamera::SetTargetLogicPos(const Vec3& target) {
  const float side = SideOfMap();
  // A coordinate off the map is ignored, not clamped: the axis keeps its former value. The far
  // edge itself is already outside.
  if (target.x >= 0 && target.x < side) _targetLogicPos.x = target.x;
  if (target.z >= 0 && target.z < side) _targetLogicPos.z = target.z;
}

void TerrainCamera::UpdateCamPos() {
  // With a step of 2000, going from 3900 to 4100 changes the index from 1 to 2, and the shift told
  // below is 2000.
  const int32_t oldX = std::exchange(_nX, static_cast<int32_t>(_targetLogicPos.x / SHIFTLEN));
  const int32_t oldZ = std::exchange(_nZ, static_cast<int32_t>(_targetLogicPos.z / SHIFTLEN));
  const auto rotation = Quaternion::Euler({_slope, 0, 0});
  // It steps back from the target along its own line of sight: at a slope of 60 degrees and a
  // distance of 1000 it stands about 866 high and 500 to the south.
  GetObject().SetPosition(LogicPosToWorldPos(_targetLogicPos) + rotation * Vec3{0, 0, -_distance});
  GetObject().SetRotation(rotation);
  GetObject().Find("Ear")->SetPosition({0, 0, _distance});  // loudest is what happens in the middle of the screen
  if (_nX == oldX && _nZ == oldZ) return;
  // Told last, so that listeners find the camera already in its new place.
  OnCameraShiftForSandBox(Vec3{static_cast<float>(_nX - oldX), 0, static_cast<float>(_nZ - oldZ)} * SHIFTLEN);
}

void TerrainCamera::ChangeLayer(int32_t newIndex) {
  // The limit is the whole table, not TopLayer, so a caller that must respect a hidden top layer
  // has to see to that itself.
  newIndex = std::clamp(newIndex, 0, static_cast<int32_t>(_detailLayers.size()) - 1);
  if (const int32_t old = std::exchange(_layerIndex, newIndex); old != newIndex) OnLayerChange(old, newIndex);
}

// Calls have to come in pairs: a second preview in a row would overwrite the stored distance and
// slope with the previewed ones. The layer index stays, and the server hears nothing.
void TerrainCamera::PreviewCameraLayer(bool preview) {
  if (preview) {
    _backDis = std::exchange(_distance, Layer()._disMiddle);
    _backSlope = std::exchange(_slope, Layer()._slopAngel);
  } else {
    _distance = _backDis;
    _slope = _backSlope;
  }
  UpdateCamPos();
}

// What it sees.

Vec3 TerrainCamera::WorldPosToScreen(const Vec3& vWorldPos) const { return _myCamera->WorldToScreen(vWorldPos); }

Vec3 TerrainCamera::ViewPortToGroundPoint(Vec2 vp) const {
  const Vec3 pixel = _myCamera->ViewportToScreen({vp.x, vp.y, 0});
  return ScreenToGroundPoint({pixel.x, pixel.y});
}

/// A ray that never comes down ends where the camera's sight does.
Vec3 TerrainCamera::ScreenToFlatLayerPoint(Vec2 vScreenPt, float fLayerHeight) const {
  const Ray ray = _myCamera->ScreenRay(vScreenPt);
  const float reach = (fLayerHeight - ray.origin.y) / ray.direction.y;
  // From a height of 500 with a direction.y of -0.5 the reach is 1000. A level ray divides by zero
  // and a rising one gives a negative reach; both take the farthest distance instead.
  const Vec3 point = ray.At(std::isfinite(reach) && reach >= 0 ? reach : _myCamera->farthest);
  // The height is set outright, so the result lies on the layer even where the ray didn't meet it.
  return {point.x, fLayerHeight, point.z};
}

// Distance and slope are parameters so that the same sum serves the present zoom and the one that
// the layer will settle at. While a trip plays both are ignored, and a fixed extent around the
// trip's focus is used.
Rect TerrainCamera::VisibleRect(float distance, float slope, float space) const {
  Vec3 focus = _targetLogicPos;
  float extent = TRIP_REACH;
  if (CameraTripManage::IsAnyPlaying()) {
    constexpr float LEVEL = 10;  // degrees around the horizon
    const float pitch = GetObject().EulerAngles().x;
    // Pitch runs from 0 to 360, so both 5 and 355 are nearly level. The middle of the screen then
    // meets the ground very far away or not at all, and the last good focus is kept.
    if (pitch > LEVEL && pitch < 360 - LEVEL) _lastFocusPos = WorldPosToLogicPos(ViewPortToGroundPoint({0.5f, 0.5f}));
    focus = _lastFocusPos;
  } else {
    // The ground under the bottom left corner of the screen, seen from the target.
    const auto rotation = Quaternion::Euler({slope, 0, 0});
    const Vec2 half = _myCamera->HalfView(1);
    const Vec3 eye = rotation * Vec3{0, 0, -distance}, ray = rotation * Vec3{-half.x, -half.y, 1};
    // The ray is stretched until it uses up the eye's height: an eye.y of 800 and a ray.y of -0.8
    // take 1000 lengths of it.
    const Vec3 corner = eye - ray * (eye.y / ray.y);
    // The corner is relative to the target and lies to its left and south, hence the signs. The
    // larger side counts.
    extent = std::max(-corner.x, -corner.z);
  }
  const ZoomLayer& layer = Layer();
  const float reach = extent * layer._syncScaleR;
  // The focus isn't in the middle of the depth: the rectangle begins one reach to the south, and a
  // far scale of 1.35 makes it 2.7 deep, so it ends 1.7 to the north. The space is added on all
  // four sides.
  return {focus.x - reach * layer._syncScaleWid - space, focus.z - reach - space,
          2 * (space + reach * layer._syncScaleWid), 2 * (space + reach * layer._syncScaleFar)};
}

Rect TerrainCamera::CalculateVisibleRectInLogic(float space) const { return VisibleRect(_distance, _slope, space); }

Rect TerrainCamera::CalculateVisibleRectInLogicLayer(float space) const {
  return VisibleRect(Layer()._disMiddle, Layer()._slopAngel, space);
}

Rect TerrainCamera::GroundOnScreen() const {
  if (CameraTripManage::IsAnyPlaying()) return CalculateVisibleRectInLogic();
  // The camera looks down at a slant and sees more width at the far edge than at the near one, so
  // the top corners give the width.
  const Vec3 farLeft = ViewPortToGroundPoint({0, 1}), farRight = ViewPortToGroundPoint({1, 1});
  const float south = ViewPortToGroundPoint({0.5f, 0}).z;
  return {farLeft.x, south, farRight.x - farLeft.x, farLeft.z - south};
}

TerrainCamera::Blocks TerrainCamera::CalculateVisibleRectInBasicBlock(int32_t space) const {
  const Rect seen = CalculateVisibleRectInLogic(static_cast<float>(space) * Common::BASICBLOCK_SIDELEN);
  // The lower limit of 0 keeps the clamp below valid on a map without blocks.
  const float last = static_cast<float>(std::max(Common::BASICBLOCK_SIDECOUNT() - 1, 0));
  const auto block = [last](float length) {
    // Clamped before the cast, so that places off the map fall into the border blocks: on a side
    // of 10 blocks, 12.3 becomes 9.
    return static_cast<int32_t>(std::clamp(length * Common::BASICBLOCK_SIDELEN_RECIPROCAL, 0.0f, last));
  };
  return {block(seen.x), block(seen.x + seen.width), block(seen.y), block(seen.y + seen.height)};
}

// The server's side.

ViewParam TerrainCamera::GetViewParam() const { return ViewOf(CalculateVisibleRectInLogic(), _distance); }

ViewParam TerrainCamera::ViewOf(const Rect& seen, float distance) const {
  // The target is where the camera is now, even if the rectangle and the distance passed in belong
  // to a view still ahead.
  return {.target = {_targetLogicPos.x, _targetLogicPos.z},
          .distance = distance,
          .bottomLeft = {seen.x, seen.y},
          .viewSize = {seen.width, seen.height}};
}

void TerrainCamera::SetViewParam(const ViewParam& view) {
  const auto off = [&](const ZoomLayer& layer) { return std::abs(layer._disMiddle - view.distance); };
  const auto first = _detailLayers.begin();
  // Only layers up to TopLayer are candidates, and the camera takes the middle distance of the
  // nearest one, not the exact distance asked for. The corner and size in the view aren't used.
  const auto nearest = std::ranges::min_element(first, first + TopLayer() + 1, {}, off);
  const int32_t old = std::exchange(_layerIndex, static_cast<int32_t>(nearest - first));
  SetTargetLogicPos({view.target.x, 0, view.target.y});
  _distance = nearest->_disMiddle;
  _slope = nearest->_slopAngel;
  UpdateCamPos();
  // ChangeLayer isn't used above because it would tell the listeners before distance, slope and
  // place are set.
  if (_layerIndex != old) OnLayerChange(old, _layerIndex);
}

void TerrainCamera::RequestCameraViewSet() {
  const auto game = Game::Instance();
  // A request during these motions is dropped, not queued, so whatever ends the motion has to ask
  // again.
  if (!game || _pinching || _lerpZooming || _slowingDown || _swiping) return;
  SocketWorker::Send<client::protocol::ChangeViewSet>({.mapId = game->CurrentMapId(), .view = GetViewParam()});
  // Remembered so that RequestViewAhead doesn't ask for the same ground again.
  _askedView = CalculateVisibleRectInLogic();
  PanelMapWaiting::Instance()->BeginTransporting();
}

/// What is seen once the zoom has settled, and from the end of a glide when that is near.
Rect TerrainCamera::RectAhead() const {
  const Rect seen = CalculateVisibleRectInLogicLayer();
  const Vec3 way = _lookAting ? _glideEnd - _targetLogicPos : Vec3();
  // For a glide longer than the view itself, a rectangle over the whole way would grow too large,
  // so only the present surroundings are taken.
  if (std::abs(way.x) > seen.width || std::abs(way.z) > seen.height) return seen;
  // A view from 2000 to 3000 with 300 still to go to the left becomes one from 1700, 1300 wide:
  // the right edge stays where it is.
  return {seen.x + std::min(way.x, 0.0f), seen.y + std::min(way.z, 0.0f), seen.width + std::abs(way.x),
          seen.height + std::abs(way.z)};
}

void TerrainCamera::RequestViewAhead() {
  constexpr double PAUSE = 0.2;
  const auto game = Game::Instance();
  const double now = World::Current().GameTime();
  // At most one request goes out in 0.2 seconds. What is skipped now is judged anew at the next
  // call, since nothing is recorded yet.
  if (!game || now < _asksAgainAt || CameraTripManage::IsAnyPlaying()) return;
  const Rect seen = RectAhead();
  // Nothing is sent as long as the view ahead lies within the last one asked for.
  if (Covers(_askedView, seen)) return;
  _askedView = seen;
  _asksAgainAt = now + PAUSE;
  SocketWorker::Send<client::protocol::ChangeViewSet>(
      {.mapId = game->CurrentMapId(), .view = ViewOf(seen, Layer()._disMiddle)});
}

// Moves that the game asks for.

void TerrainCamera::StopHandMotion() {
  _lerpZooming = _pinching = _slowingDown = _swiping = false;
  // The next pinch may begin, although the last one was cut short.
  _canPinch = true;
}

void TerrainCamera::LookAtLogicPos(const Vec3& targetP) {
  StopHandMotion();
  // While a glide is running, another call doesn't redirect it: the first goal stays.
  if (!std::exchange(_lookAting, true)) {
    // One unit short of the side, because SetTargetLogicPos refuses the edge itself and the camera
    // would stop before it.
    const float edge = SideOfMap() - 1;  // players may type any place
    _glideEnd = {std::clamp(targetP.x, 0.0f, edge), targetP.y, std::clamp(targetP.z, 0.0f, edge)};
    // The glide belongs to this object, through which LookAtLogicPosImmediate can stop it.
    Glide(&GetObject(), _targetLogicPos, _glideEnd, [this](Vec3 target) { OnLookAtUpate(target); },
          {.seconds = 1, .curve = Curve::QuadInOut, .done = [this] { OnLookAtComplete(); }});
  }
  Monitor::ScrollScreen(_layerIndex, false, true);
}

void TerrainCamera::LookAtLogicPos(const Vector2D& place) { LookAtLogicPos(Vec3{place.x, 0, place.y}); }

void TerrainCamera::OnLookAtUpate(const Vec3& target) {
  SetTargetLogicPos(target);
  UpdateCamPos();
}

void TerrainCamera::OnLookAtComplete() {
  _lookAting = false;
  FinishZoom();
}

/// A zoom that the move has stopped between two layers goes on, and tells the server when it ends.
void TerrainCamera::FinishZoom() {
  _lerpZooming = IsPlaced() && !IsZoomSettled() && !CameraTripManage::IsAnyPlaying();
  // If the zoom goes on, the flag set above makes this call return without sending.
  RequestCameraViewSet();
}

void TerrainCamera::LookAtLogicPosImmediate(const Vec3& targetP) {
  StopHandMotion();
  // It would drag the camera away again.
  if (std::exchange(_lookAting, false)) StopMotions(&GetObject());
  SetTargetLogicPos(targetP);
  UpdateCamPos();
  Monitor::ScrollScreen(_layerIndex, false, true);
  FinishZoom();
}

// Goes round the player's cities, starting from the remembered one. With A, B and C and B
// remembered, a call first returns to B if the camera has left it by more than 4 units; the next
// one goes on to C, and then to A.
void TerrainCamera::CityNavigate() {
  constexpr float LOOKED_AWAY = 4;
  const auto players = PlayerManager::Instance();
  const auto& cities = players->MainPlayer()._cities;
  // The city is remembered by its place and looked up afresh, so no pointer into the list outlives
  // a call.
  const CityAttr* city = std::ranges::find_if(
      cities, [this](const CityAttr& city) { return (OnGround(city.pos) - _cityNavPos).Length() < CITY_TOLERANCE; });
  // Without a match, at the first call or when the city is no longer the player's, the round
  // starts at the capital.
  if (city == cities.end()) {
    city = players->GetCapitalCityAttr();
  } else if ((OnGround(city->pos) - Vec2{_targetLogicPos.x, _targetLogicPos.z}).Length() <= LOOKED_AWAY) {
    if (++city == cities.end()) city = cities.begin();
  }
  // There may be no capital either; then the camera stays.
  if (!city) return;
  _cityNavPos = OnGround(city->pos);
  LookAtLogicPos(city->pos);
}

/// The way round the cities goes on from one that the player selects.
void TerrainCamera::OnSelectionChange() {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  if (!pick || GameLobbyManager::IsTeachBattle) return;
  const auto& cities = PlayerManager::Instance()->MainPlayer()._cities;
  const auto* city = std::ranges::find_if(cities, [&](const CityAttr& city) { return city.id == pick->_id; });
  // Only the player's own cities count; selecting something else leaves the round as it was.
  if (city != cities.end()) _cityNavPos = OnGround(city->pos);
}

void TerrainCamera::Shake(float weight) {
  constexpr float STRONGEST = 5;
  // A shake during another one is ignored, whatever its weight; the flag falls when the running
  // one is done.
  if (std::exchange(_shake, true)) return;
  // It moves the eye, a child object, while UpdateCamPos places the parent, so neither overwrites
  // the other. A weight of 0.5 gives a strength of 2.5, and weights above 1 count as 1.
  engine::Shake(&_myCamera->GetObject(), {0, 0, std::clamp(weight, 0.0f, 1.0f) * STRONGEST},
                {.seconds = 1, .done = [this] { _shake = false; }});
}

}  // namespace kx
