#pragma once

#include "engine/core.hpp"
#include "engine/draw/geometry.hpp"

namespace engine {

struct Ray {
  Vec3 origin;
  Vec3 direction;  ///< of length 1

  Vec3 At(float distance) const { return origin + direction * distance; }
};

/// An eye in the world. It looks along its object's forward.
///
/// Screen places are pixels from the bottom left corner, viewport places go from 0 to 1 over the camera's own part of
/// the screen; the third value of both is the distance in front of the camera, 0 or less behind it.
class Camera : public Component {
  COMPONENT_CLASS(Camera);

 public:
  bool orthographic = false;
  float fieldOfView = 60;  ///< degrees from the bottom to the top
  float halfHeight = 384;  ///< of what an orthographic camera sees, in world units
  float nearest = 0.3f, farthest = 1000;
  Rect part{0, 0, 1, 1};         ///< of the screen
  uint32_t layers = ~0u;         ///< a bit for each layer that it sees
  int order = 0;                 ///< of two cameras the higher draws over the lower
  Color background{0, 0, 0, 0};  ///< fills its part of the screen first, unless it is clear

  /// The running one whose object is tagged "MainCamera".
  static Ref<Camera> Main();

  Rect PixelRect() const;
  Vec3 WorldToScreen(const Vec3& world) const { return ViewportToScreen(WorldToViewport(world)); }
  Vec3 ScreenToWorld(const Vec3& screen) const { return ViewportToWorld(ScreenToViewport(screen)); }
  Vec3 WorldToViewport(const Vec3& world) const;
  Vec3 ViewportToWorld(const Vec3& viewport) const;
  Vec3 ScreenToViewport(const Vec3& screen) const;
  Vec3 ViewportToScreen(const Vec3& viewport) const;
  /// From the camera through a pixel.
  Ray ScreenRay(Vec2 screen) const;
  Ray ViewportRay(Vec2 viewport) const;

  /// From the world into the camera's own directions: right, up and forward.
  Vec3 ToView(const Vec3& world) const;
  /// Half of what is seen at a distance, across and up.
  Vec2 HalfView(float distance) const;

 private:
  void Shown() override;
};

/// Switches every camera on an object and below it.
void SetCamerasEnabled(Ref<Object> root, bool enabled);

}  // namespace engine
