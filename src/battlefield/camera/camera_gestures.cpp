// The part of the battlefield's camera that follows the player's hand: pinch and wheel, swipe and coasting.

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/input/gestures.hpp"
#include "engine/input/input.hpp"
#include "engine/space/camera.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr float ZOOM_TOLERANCE = 1;

bool IsPinchHeld() { return World::Current().Service<Input>().TouchCount() == 2; }

}  // namespace

void TerrainCamera::Frame() {
  const float seconds = World::Current().FrameTime();
  if (_pinching && !IsPinchHeld()) {
    _canPinch = _lerpZooming = true;
    _pinching = false;
  }
  // A finger that rests before it lifts throws nothing.
  if (!std::exchange(_hasSwipeStep, false) && _swiping) SlowDownRecord({});
  if (_lerpZooming) SettleZoom(seconds);
  if (_slowingDown) Coast(seconds);
  if (_lerpZooming || Moving() || Gliding()) RequestViewAhead();
}

// Zooming.

void TerrainCamera::HandleGestureOn_PinchIn(const Gesture& gesture) { HandlePinch(std::abs(gesture.pinch)); }
void TerrainCamera::HandleGestureOn_PinchOut(const Gesture& gesture) { HandlePinch(-std::abs(gesture.pinch)); }

void TerrainCamera::HandlePinch(float delta) {
  if (IsPinchHeld()) {
    DoPinch(delta);
  } else {
    TurnWheel(delta);
  }
}

bool TerrainCamera::MayZoom() const { return IsPlaced() && !_freezing && !_lookAting && !UIManager::Popuping(); }

void TerrainCamera::DoPinch(float delta) {
  if (!_canPinch || !MayZoom()) return;
  _pinching = true;
  const ZoomLayer& layer = Layer();
  _distance += _distance * _pinchSpeed * delta;
  if (_distance < layer._disMin && _layerIndex > 0) {
    _distance = std::max(_distance, _detailLayers.front()._disMin);  // a wild pinch must not go through the ground
    StartLayerTween(_layerIndex - 1);
  } else if (_distance > layer._disMax && _layerIndex < TopLayer()) {
    StartLayerTween(_layerIndex + 1);
  } else {
    _distance = std::clamp(_distance, layer._disMin, layer._disMax);
  }
  UpdateCamPos();
}

/// A notch leads to the next layer. The many small steps of a touchpad add up, and don't race through all layers.
void TerrainCamera::TurnWheel(float delta) {
  constexpr float STEP = 40, REST_SECONDS = 0.15f;
  const double now = World::Current().GameTime();
  if (!MayZoom() || now < _wheelRestsUntil) return;
  _wheel = _wheel * delta > 0 ? _wheel + delta : delta;
  if (std::abs(_wheel) < STEP) return;
  const int32_t next = _layerIndex + (std::exchange(_wheel, 0.0f) > 0 ? 1 : -1);
  if (next < 0 || next > TopLayer()) return;
  _wheelRestsUntil = now + REST_SECONDS;
  const Vec2 pointer = World::Current().Service<Input>().Pointer();
  _pointed = {pointer, WorldPosToLogicPos(ScreenToGroundPoint(pointer)), _targetLogicPos};
  StartLayerTween(next);
}

void TerrainCamera::StartLayerTween(int32_t newIndex) {
  _canPinch = false;
  _lerpZooming = true;
  ChangeLayer(newIndex);
}

bool TerrainCamera::IsZoomSettled() const {
  return std::abs(_distance - Layer()._disMiddle) < ZOOM_TOLERANCE &&
         std::abs(_slope - Layer()._slopAngel) < ZOOM_TOLERANCE;
}

void TerrainCamera::SettleZoom(float seconds) {
  const ZoomLayer& layer = Layer();
  const float part = std::min(seconds * _zoomDamp, 1.0f);
  _distance = Lerp(_distance, layer._disMiddle, part);
  _slope = Lerp(_slope, layer._slopAngel, part);
  UpdateCamPos();
  if (_pointed && (_pointed->target - _targetLogicPos).Length() == 0) {
    SetTargetLogicPos(_targetLogicPos + _pointed->ground - WorldPosToLogicPos(ScreenToGroundPoint(_pointed->pixel)));
    UpdateCamPos();
    _pointed->target = _targetLogicPos;
  }
  if (!IsZoomSettled()) return;
  _lerpZooming = false;
  _pointed.reset();
  if (!_pinching) _canPinch = true;
  Monitor::ScrollScreen(_layerIndex, true, true);
  RequestCameraViewSet();
}

// Swiping.

/// The way that keeps the ground in the middle of the screen under the finger, whatever the screen's size.
Vec3 TerrainCamera::GroundStep(const Gesture& gesture) const {
  const float unitsPerPixel = 2 * _myCamera->HalfView(_distance).y / _myCamera->PixelRect().height;
  return Vec3{-gesture.delta.x, 0, -gesture.delta.y} * unitsPerPixel;
}

void TerrainCamera::SwipeCamera(const Gesture& gesture) {
  if (_freezing || _lookAting) return;
  _slowingDown = false;
  _swiping = _hasSwipeStep = true;
  const Vec3 step = GroundStep(gesture);
  SetTargetLogicPos(_targetLogicPos + step);
  SlowDownRecord(step);
  UpdateCamPos();
}

void TerrainCamera::SwipeCameraEnd(const Gesture& gesture) {
  const bool hasMoved = std::exchange(_swiping, false);
  if (_lookAting) return;  // it tells the server at the end
  if (_freezing) {
    if (hasMoved) RequestCameraViewSet();  // it froze under the finger, and rests where that has brought it
    return;
  }
  _slowingDown = true;
  SlowDownStart(GroundStep(gesture));
}

void TerrainCamera::SlowDownRecord(const Vec3& step) { _lastSwipeVs[_inxSwipeVs++ % SWIPE_VSIZE] = step; }

void TerrainCamera::SlowDownStart(const Vec3& step) {
  Vec3 sum = step;
  for (Vec3& earlier : _lastSwipeVs) sum += std::exchange(earlier, {});
  _vSlowDown = sum / (SWIPE_VSIZE + 1);
  _slowRate = 1;
}

void TerrainCamera::Coast(float seconds) {
  constexpr float AT_REST = 0.01f;
  _slowRate -= _slowRate * std::min(seconds * _slowDownDamp, 1.0f);
  if (_slowRate >= AT_REST) {
    SetTargetLogicPos(_targetLogicPos + _vSlowDown * _slowRate);
    return UpdateCamPos();
  }
  _slowingDown = false;
  Monitor::ScrollScreen(_layerIndex, false, true);
  RequestCameraViewSet();
}

}  // namespace kx
