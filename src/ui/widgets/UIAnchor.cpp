/*
 * Holds an object to a point of a rectangle: the middle, or one of its sides or corners, shifted
 * by offsets. Start settles the container and the camera once, then Place runs at once and again
 * each frame, asking FindArea anew, so the object follows a container that moves or grows. While
 * FindArea has no answer nothing is moved and the next frame tries again.
 */
#include "ui/widgets/UIAnchor.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "base/numbers.hpp"
#include "engine/motion/tween.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

/// A widget's box as another object sees it.
Rect BoxIn(const Widget& widget, const Object& space) {
  // Only two opposite corners are converted, so the box fits as long as the two spaces are not
  // turned against each other.
  const Rect box = widget.Box();
  const Object& object = widget.GetObject();
  const Vec3 low = space.ToLocal(object.ToWorld({box.x, box.y, 0}));
  const Vec3 high = space.ToLocal(object.ToWorld({box.x + box.width, box.y + box.height, 0}));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

COMPONENT(UIAnchor) {
  BindOptional<&Self::uiCamera, &Self::container, &Self::widgetContainer>(type);
  Bind<&Self::side, &Self::runOnlyOnce, &Self::relativeOffset, &Self::pixelOffset, &Self::isAutoModifyOffset>(type);
}

Vec2 UIAnchor::Direction() const {
  switch (side) {
    case Side::BottomLeft:
      return {-1, -1};
    case Side::Left:
      return {-1, 0};
    case Side::TopLeft:
      return {-1, 1};
    case Side::Top:
      return {0, 1};
    case Side::TopRight:
      return {1, 1};
    case Side::Right:
      return {1, 0};
    case Side::BottomRight:
      return {1, -1};
    case Side::Bottom:
      return {0, -1};
    default:
      return {};
  }
}

void UIAnchor::Start() {
  if (!container && widgetContainer) container = &widgetContainer->GetObject();
  widgetContainer = {};
  // Done once here, since a repeat would add up. A notch of 88 pixels at a scale of 2 moves a left
  // anchor by +44 and a right one by −44; Top, Bottom and Center have no x direction and stay.
  if (!container && isAutoModifyOffset) {
    pixelOffset.x -= Direction().x * SystemInfoConfig::GetiPhoneXBangsSize().x / UIManager::VexoScale();
  }
  if (!uiCamera) uiCamera = UtilityTools::FindCameraForName("UI Camera");
  Place();
}

std::optional<UIAnchor::Area> UIAnchor::FindArea() const {
  if (!container) {
    if (!uiCamera) return {};
    return Area{uiCamera->PixelRect(), {}};
  }
  // Measured from the parent, the box includes the container's own position and scale. A container
  // at the root is measured in its own space.
  const auto parent = container->Parent();
  const Ref<Object> space = parent ? parent : container;
  if (const auto widget = container->Get<Widget>()) return Area{BoxIn(*widget, *space), space};
  if (const auto panel = container->Get<Panel>()) {
    if (panel->clipping != Clipping::None) return Area{panel->ClipBox(), container};
    // A panel that clips nothing stands for the whole screen, centred on its origin.
    const float width = World::Current().Service<Screen>().Width();
    return Area{{-width / 2, -Screen::HEIGHT / 2, width, Screen::HEIGHT}, container};
  }
  const auto bounds = BoundsOf(*container, *space, false);
  return bounds ? std::optional(Area{*bounds, space}) : std::nullopt;
}

void UIAnchor::Place() {
  Object& object = GetObject();
  const auto motion = object.Get<TweenPosition>();
  // A running tween owns the position. This also puts off the end of a runOnlyOnce anchor until
  // the tween is over.
  if (motion && motion->IsRunning()) return;
  const auto area = FindArea();
  if (!area) return;

  const Vec2 direction = Direction();
  const Rect& box = area->box;
  Vec2 at = box.Center();
  // For a box from −100 to 100, side Right, a pixel offset of 5 and a relative one of −0.1, x
  // becomes 0 + 100 + 5 − 20 = 85.
  at += {direction.x * box.width / 2 + pixelOffset.x + relativeOffset.x * box.width,
         direction.y * box.height / 2 + pixelOffset.y + relativeOffset.y * box.height};
  at = {RoundHalfToEven(at.x), RoundHalfToEven(at.y)};

  const Vec3 now = object.WorldPosition();
  Vec3 place;
  if (area->space) {
    place = area->space->ToWorld({at.x, at.y, 0});
  } else {
    const Vec2 units = World::Current().Service<Screen>().ToUnits(at);
    place = {units.x, units.y, 0};
  }
  // Only x and y are anchored; the depth stays as it was.
  place.z = now.z;
  if (place != now) object.SetWorldPosition(place);
  // Reached only after a placement, so an anchor without an area yet lives on.
  if (runOnlyOnce) Destroy();
}

}  // namespace kx
