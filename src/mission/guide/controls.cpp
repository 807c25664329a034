/*
 * Measures controls on the screen and acts on the result. BoxOnScreen is the base: CanBePressed
 * tests the middle of that box, and ScrollIntoView compares it with the window of the list.
 * TouchAreaOf settles which area stands for a control, so that hit tests and click handlers agree
 * on it. CoverAllBut works on a plain box and needs no control.
 */
#include "mission/guide/controls.hpp"

namespace kx {

// Without a widget the box has no size and lies at the control's origin. Two opposite corners are
// enough as long as the control isn't rotated.
Rect BoxOnScreen(const Object& control) {
  const auto widget = control.Get<Widget>();
  const Rect box = widget ? widget->Box() : Rect();
  const Vec3 low = control.ToWorld({box.x, box.y, 0}),
             high = control.ToWorld({box.x + box.width, box.y + box.height, 0});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect WithMargin(const Rect& box, float margin) {
  return {box.x - margin, box.y - margin, box.width + 2 * margin, box.height + 2 * margin};
}

bool IsOnScreen(Vec2 place) {
  return std::abs(place.x) <= World::Current().Service<Screen>().Width() / 2 && std::abs(place.y) <= Screen::HEIGHT / 2;
}

Ref<TouchArea> TouchAreaOf(const Object& control) {
  if (const auto own = control.Get<TouchArea>()) return own;
  // A button around the control decides the matter: if it has no area, the result is none and the
  // areas inside aren't tried.
  const auto button = control.Above<Button>(true);
  return button ? button->GetObject().Get<TouchArea>() : control.Below<TouchArea>();
}

bool CanBePressed(const Object& control) {
  const auto area = TouchAreaOf(control);
  if (!area || !control.IsActive()) return false;
  const Vec2 middle = BoxOnScreen(control).Center();
  // Only the middle counts. The topmost area there must be the control's own, so one whose edge
  // alone is covered still passes.
  return IsOnScreen(middle) && World::Current().Service<Screen>().At(middle) == area;
}

void ScrollIntoView(const Object& control) {
  const auto list = control.Above<ScrollArea>();
  if (!list || !list->CanMove()) return;
  const Object& pane = list->GetObject();
  const Rect window = pane.Get<Panel>()->ClipBox(), box = BoxOnScreen(control);
  const Vec3 low = pane.ToLocal({box.x, box.y, 0}), high = pane.ToLocal({box.x + box.width, box.y + box.height, 0});
  // Gives the way along one axis, 0 when the box fits. For a window from 0 to 100, a box from -20
  // to 30 gives 20, and one from 90 to 130 gives -30.
  const auto shift = [](float from, float to, float start, float length) {
    return std::max(0.0f, start - from) - std::max(0.0f, to - start - length);
  };
  const Vec2 way{shift(low.x, high.x, window.x, window.width) * list->axes.x,
                 shift(low.y, high.y, window.y, window.height) * list->axes.y};
  // Less than one unit is left alone, so that rounding doesn't keep the list moving.
  if (way.Length() >= 1) list->Move(way);
}

/// The covers lie like the sails of a windmill: each has one corner at a corner of the hole. They meet between pixels,
/// so that no seam shows.
void CoverAllBut(const Rect& hole, std::span<const Ref<Widget>> covers) {
  const Screen& screen = World::Current().Service<Screen>();
  const auto snap = [&](Vec2 corner) {
    const Vec2 pixels = screen.ToPixels(corner);
    return screen.ToUnits({std::round(pixels.x), std::round(pixels.y)});
  };
  // All covers are taken to be squares as wide as the first, and there may be four at most, one
  // for each middle below.
  const float half = covers[0]->Width() / 2;
  const auto [left, bottom] = snap({hole.x, hole.y});
  const auto [right, top] = snap({hole.x + hole.width, hole.y + hole.height});
  // For a hole from 0 to 10 both ways and a half of 1000, the first cover spans x 0 to 2000 and y
  // 10 to 2010, just above the hole. The others follow clockwise: right, below, left.
  const Vec3 middles[] = {{left + half, top + half, 0},
                          {right + half, top - half, 0},
                          {right - half, bottom - half, 0},
                          {left - half, bottom + half, 0}};
  for (size_t i = 0; i < covers.size(); ++i) covers[i]->GetObject().SetPosition(middles[i]);
}

}  // namespace kx
