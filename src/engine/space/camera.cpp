/*
 * Converts places between the world, the viewport and the screen, and makes rays from them.
 * HalfView ties the two sides together: dividing by it leads from the view to the viewport and
 * multiplying leads back, so both directions must use the same distance. The camera's own part of
 * the screen enters only through PixelRect, which also gives the ratio of width to height.
 */
#include "engine/space/camera.hpp"

#include "engine/space/scenery.hpp"
#include "engine/ui/screen.hpp"

namespace engine {

COMPONENT(Camera) {
  Bind<&Self::orthographic, &Self::fieldOfView, &Self::halfHeight, &Self::nearest, &Self::farthest, &Self::order>(type);
  Bind<&Self::background>(type);
  type.Carry(&Self::part);
  type.Carry(&Self::layers);
}

void Camera::Shown() { World::Current().Service<Scenery>().Add(*this); }

Ref<Camera> Camera::Main() { return World::Current().Service<Scenery>().MainCamera(); }

Rect Camera::PixelRect() const {
  const Screen& screen = World::Current().Service<Screen>();
  const Vec2 size = screen.PixelSize();
  return {part.x * size.x, part.y * size.y, part.width * size.x, part.height * size.y};
}

Vec2 Camera::HalfView(float distance) const {
  const Rect pixels = PixelRect();
  // Half the angle, in radians: 60 degrees at a distance of 10 give 10 * tan(30 degrees), about
  // 5.8.
  const float up = orthographic ? halfHeight : distance * std::tan(fieldOfView * Pi / 360);
  return {up * pixels.width / pixels.height, up};
}

Vec3 Camera::ToView(const Vec3& world) const {
  return GetObject().WorldRotation().Inverse() * (world - GetObject().WorldPosition());
}

Vec3 Camera::WorldToViewport(const Vec3& world) const {
  const Vec3 view = ToView(world);
  constexpr float JUST_AWAY = 1e-6f;  // a point in the camera itself has no place on the screen
  // Behind a perspective camera the half view is negative, which mirrors the point through the
  // middle; only the z that is returned tells it from one in front.
  const Vec2 half = HalfView(std::fabs(view.z) < JUST_AWAY ? JUST_AWAY : view.z);
  return {0.5f + view.x / half.x / 2, 0.5f + view.y / half.y / 2, view.z};
}

Vec3 Camera::ViewportToWorld(const Vec3& viewport) const {
  const Vec2 half = HalfView(viewport.z);
  const Vec3 view{(viewport.x * 2 - 1) * half.x, (viewport.y * 2 - 1) * half.y, viewport.z};
  return GetObject().WorldPosition() + GetObject().WorldRotation() * view;
}

Vec3 Camera::ScreenToViewport(const Vec3& screen) const {
  const Rect pixels = PixelRect();
  // On a screen 1000 wide, a camera on the right half finds pixel 750 at (750 - 500) / 500 = 0.5.
  return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}

Vec3 Camera::ViewportToScreen(const Vec3& viewport) const {
  const Rect pixels = PixelRect();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Ray Camera::ScreenRay(Vec2 screen) const {
  const Vec3 viewport = ScreenToViewport({screen.x, screen.y, 0});
  return ViewportRay({viewport.x, viewport.y});
}

Ray Camera::ViewportRay(Vec2 viewport) const {
  const Vec3 start = ViewportToWorld({viewport.x, viewport.y, nearest});
  // Orthographic rays are parallel, and only their starts differ.
  if (orthographic) return {start, GetObject().Forward()};
  // Not from `start`: far from the origin it is too close to the camera to give a direction.
  const Vec2 half = HalfView(1);
  const Vec3 way{(viewport.x * 2 - 1) * half.x, (viewport.y * 2 - 1) * half.y, 1};
  return {start, GetObject().WorldRotation() * way.Normalized()};
}

void SetCamerasEnabled(Ref<Object> root, bool enabled) {
  for (auto& camera : root->AllBelow<Camera>(true)) camera->SetEnabled(enabled);
}

}  // namespace engine
