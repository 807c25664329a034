/*
 * Works out where an object can be touched, from a given box or from what stands on the object.
 */
#include "engine/ui/touch_area.hpp"

#include "engine/ui/panel.hpp"
#include "engine/ui/widget.hpp"

namespace engine {

COMPONENT(TouchArea) {
  type.Field("fitted", &Self::isFitted);
  type.Field("touchCenter", &Self::center);
  type.Field("touchSize", &Self::size);
  type.Field("touchMargin", &Self::margin);
  type.Field("veil", &Self::isVeil);
  type.Field("glass", &Self::isGlass);
  type.Field("exit", &Self::isExit);
  type.Field("press", &Self::onPress);
  type.Field("drag", &Self::onDrag);
  type.Field("dragEnd", &Self::onDragEnd);
  type.Field("tap", &Self::onClick);
}

void TouchArea::SetBox(Vec2 newCenter, Vec2 newSize) {
  // Otherwise Box() would go on preferring the panel or widget.
  isFitted = false;
  center = newCenter;
  size = newSize;
}

Rect TouchArea::Box() const {
  Rect box = {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
  if (isFitted) {
    const auto panel = GetObject().Get<Panel>();
    const auto widget = GetObject().Get<Widget>();
    // A clipping panel goes before the widget; with neither, the given box stays.
    if (panel && panel->clipping != Clipping::None) {
      box = panel->ClipBox();
    } else if (widget) {
      box = widget->Box();
    }
  }
  // A box 40 wide with margin 10 becomes 60 wide.
  return {box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin};
}

}  // namespace engine
