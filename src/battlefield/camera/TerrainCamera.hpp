#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/kx.hpp"

namespace engine {
class Camera;
struct Gesture;
}  // namespace engine

namespace kx {

namespace protocol::common {
struct Vector2D;
struct ViewParam;
}  // namespace protocol::common

/// The player's eye on the battlefield. It looks north and down at a point of the ground, from the distance and pitch
/// of one of four zoom layers, and tells the server what it sees: while it moves, and once more when it comes to rest.
///
///     const auto camera = TerrainCamera::Instance();
///     const Vec3 tapped = TerrainCamera::WorldPosToLogicPos(camera->ScreenToGroundPoint(gesture.position));
///     camera->LookAtLogicPos(tapped);
class TerrainCamera : public SceneSingleton<TerrainCamera> {
  COMPONENT_CLASS(TerrainCamera);

 public:
  struct ZoomLayer {
    float _slopAngel = 0;  ///< the pitch at rest, in degrees
    /// The camera rests at the middle distance; a pinch past one of the others leads to the next layer.
    float _disMin = 0, _disMiddle = 0, _disMax = 0;
    /// How far the visible rectangle reaches: as a whole, to the sides, and to the north.
    float _syncScaleR = 1, _syncScaleWid = 1, _syncScaleFar = 1;
  };

  /// Inclusive bounds on a grid over the map.
  struct Blocks {
    int32_t minCol = -1, maxCol = -1, minRow = -1, maxRow = -1;

    bool Contains(int32_t col, int32_t row) const {
      return col >= minCol && col <= maxCol && row >= minRow && row <= maxRow;
    }
    bool Touches(const Blocks& other) const {
      return minCol <= other.maxCol && maxCol >= other.minCol && minRow <= other.maxRow && maxRow >= other.minRow;
    }
    Blocks Grown(int32_t by) const { return {minCol - by, maxCol + by, minRow - by, maxRow + by}; }
    /// On a coarser grid.
    Blocks Scaled(float scale) const {
      const auto scaled = [scale](int32_t bound) { return static_cast<int32_t>(static_cast<float>(bound) * scale); };
      return {scaled(minCol), scaled(maxCol), scaled(minRow), scaled(maxRow)};
    }
    bool operator==(const Blocks&) const = default;
  };

  static constexpr float FIELD_OF_VIEW = 35;  ///< degrees from the bottom of the screen to its top

  Ref<Camera> RawCamera() const { return _myCamera; }
  /// From 0, the nearest. Units are models in the first two and chips beyond.
  int32_t LayerIndex() const { return _layerIndex; }
  const std::vector<ZoomLayer>& Layers() const { return _detailLayers; }
  const Vec3& TargetLogicPos() const { return _targetLogicPos; }
  float Distance() const { return _distance; }
  /// False until the server has told the first view.
  bool IsPlaced() const { return _distance > 0; }
  bool Swiping() const { return _swiping; }
  /// A finger drags the map, or it still coasts.
  bool Moving() const { return _swiping || _slowingDown; }
  /// `LookAtLogicPos` is taking it somewhere; the server hears of that view at the end.
  bool Gliding() const { return _lookAting; }

  Event<int32_t, int32_t> OnLayerChange;  ///< from the old layer to the new
  /// The target has entered another of the large squares that the ground is divided into; by how far these lie apart.
  Event<Vec3> OnCameraShiftForSandBox;
  Event<Vec3> OnCameraShift;  ///< for a world whose origin moves, which this one never does

  // Positions. Those on the screen are pixels from the bottom left corner, with the depth as third value.
  static Vec3 WorldPosToLogicPos(const Vec3& vWorldPos) { return vWorldPos; }
  static Vec3 LogicPosToWorldPos(const Vec3& vLogicPos) { return vLogicPos; }
  Vec3 LogicPosToScreen(const Vec3& vLogicPos) const { return WorldPosToScreen(LogicPosToWorldPos(vLogicPos)); }
  Vec3 WorldPosToScreen(const Vec3& vWorldPos) const;
  Vec3 ViewPortToGroundPoint(Vec2 vp) const;
  Vec3 ScreenToGroundPoint(Vec2 vScreenPt) const { return ScreenToFlatLayerPoint(vScreenPt, 0); }
  Vec3 ScreenToFlatLayerPoint(Vec2 vScreenPt, float fLayerHeight) const;

  // What it sees, in logic x and z, with `space` more on every side.
  Rect CalculateVisibleRectInLogic(float space = 0) const;
  /// The same once it has come to rest in its layer. It doesn't move the camera, and is cheap enough for every unit.
  Rect CalculateVisibleRectInLogicLayer(float space = 0) const;
  /// Just what is on the screen, where the others have room to spare.
  Rect GroundOnScreen() const;
  /// Never beyond the map; `space` counts blocks.
  Blocks CalculateVisibleRectInBasicBlock(int32_t space = 0) const;
  static bool IsLogicPosInLayerVisibleRect(const Vec3& logicPos, const Rect& visible) {
    return logicPos.x > visible.x && logicPos.x < visible.x + visible.width && logicPos.z > visible.y &&
           logicPos.z < visible.y + visible.height;
  }
  /// Puts the camera where it rests in its layer, or back to where it was before that.
  void PreviewCameraLayer(bool preview);

  // The view as the server knows it.
  protocol::common::ViewParam GetViewParam() const;
  /// Takes the layer that is nearest to the view's distance.
  void SetViewParam(const protocol::common::ViewParam& view);
  /// Does nothing while the player's hand still moves the camera.
  void RequestCameraViewSet();
  /// While the camera moves: asks for what comes into sight before it does, or the player finds his cities gone.
  void RequestViewAhead();

  // Moves.
  /// Glides there in a second, unless it is gliding already.
  void LookAtLogicPos(const Vec3& targetP);
  void LookAtLogicPos(const protocol::common::Vector2D& place);
  void LookAtLogicPosImmediate(const Vec3& targetP);
  /// To the capital first, then from city to city; back to the last one when the player has looked away.
  void CityNavigate();
  /// Only tells that the layer is another; `StartLayerTween` also takes the camera there.
  void ChangeLayer(int32_t newIndex);
  void StartLayerTween(int32_t newIndex);
  void UpdateCamPos();
  /// `weight` goes from 0 to 1.
  void Shake(float weight);
  /// While it is frozen the player can't move it.
  void FreezingCamera(bool freezing) { _freezing = freezing; }

  // The player's hand.
  void SwipeCamera(const Gesture& gesture);
  void SwipeCameraEnd(const Gesture& gesture);
  /// Positive moves away.
  void DoPinch(float delta);

 private:
  static constexpr size_t SWIPE_VSIZE = 5;

  void Wake() override;
  void Start() override;
  void Frame() override;
  void AddListener();

  const ZoomLayer& Layer() const { return _detailLayers[_layerIndex]; }
  int32_t TopLayer() const;
  void SetTargetLogicPos(const Vec3& target);
  Rect VisibleRect(float distance, float slope, float space) const;
  Rect RectAhead() const;
  protocol::common::ViewParam ViewOf(const Rect& seen, float distance) const;
  void StopHandMotion();
  void OnLookAtUpate(const Vec3& target);
  void OnLookAtComplete();
  void FinishZoom();
  void OnSelectionChange();

  void HandleGestureOn_PinchIn(const Gesture& gesture);
  void HandleGestureOn_PinchOut(const Gesture& gesture);
  void HandlePinch(float delta);
  bool MayZoom() const;
  void TurnWheel(float delta);
  void SettleZoom(float seconds);
  bool IsZoomSettled() const;
  Vec3 GroundStep(const Gesture& gesture) const;
  void SlowDownRecord(const Vec3& step);
  void SlowDownStart(const Vec3& step);
  void Coast(float seconds);

  std::vector<ZoomLayer> _detailLayers;
  float _slowDownDamp = 5;
  float _pinchSpeed = 0.004f;
  float _zoomDamp = 8;
  Ref<Camera> _myCamera;

  Vec3 _targetLogicPos, _glideEnd;
  float _distance = 0, _slope = 0;
  int32_t _layerIndex = 0;
  float _backDis = 0, _backSlope = 0;  ///< before a preview
  float SHIFTLEN = 1;
  int32_t _nX = 0, _nZ = 0;
  mutable Vec3 _lastFocusPos;  ///< of a trip that looks at the horizon now
  Vec2 _cityNavPos;

  bool _freezing = false, _canPinch = true, _shake = false;
  bool _lerpZooming = false, _pinching = false, _slowingDown = false, _swiping = false, _lookAting = false;
  std::array<Vec3, SWIPE_VSIZE> _lastSwipeVs;
  size_t _inxSwipeVs = 0;
  bool _hasSwipeStep = false;  ///< in this frame
  Vec3 _vSlowDown;
  float _slowRate = 0;
  float _wheel = 0;  ///< what has been turned towards the next layer
  double _wheelRestsUntil = 0;
  /// What lies under the pointer when the wheel is turned, and stays there until the camera has settled.
  struct PointedPlace {
    Vec2 pixel;
    Vec3 ground;
    Vec3 target;  ///< of the camera, as the zoom has left it: who moves it elsewhere ends this
  };
  std::optional<PointedPlace> _pointed;
  Rect _askedView;  ///< what the server has been asked for last
  double _asksAgainAt = 0;
};

}  // namespace kx
