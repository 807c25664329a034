/*
 * Measures a control or a place of the map as a box on the screen, and lays the frame and the hand
 * over such a box. The measuring functions change nothing, and Show keeps no link to the target,
 * so a caller has to measure and show again whenever the target or the camera moves.
 */
#include "mission/guide/GuidePointer.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "mission/guide/controls.hpp"
#include "mission/trips/panel_HandMotion.hpp"

namespace kx {

COMPONENT(GuidePointer) { Bind<&Self::m_BackTransform, &Self::_focus, &Self::m_panel_HandMotion>(type); }

/// A name's box is as wide as the longest name needs it.
static Rect PrintOnScreen(const Object& name) {
  const Rect box = BoxOnScreen(name);
  // The smaller width wins, around the same middle: a box 200 wide with a text of 60 shrinks to
  // 60, while a text that is too long stays within its box.
  const float width = std::min(box.width, name.Get<Label>()->PrintedSize().x);
  return {box.Center().x - width / 2, box.y, width, box.height};
}

Rect GuidePointer::Around(const Object& control) {
  constexpr float MARGIN = 6;
  Rect box = BoxOnScreen(control);
  if (const auto name = control.Find("Label")) {
    const Rect other = PrintOnScreen(*name);
    const float left = std::min(box.x, other.x), right = std::max(box.x + box.width, other.x + other.width);
    const float bottom = std::min(box.y, other.y), top = std::max(box.y + box.height, other.y + other.height);
    box = {left, bottom, right - left, top - bottom};
  }
  return WithMargin(box, MARGIN);
}

Rect GuidePointer::Around(const Vec3& logicPos, float radius) {
  constexpr float FINGER = 24;
  const Vec2 middle = PlaceOf(logicPos);
  // The size on the screen comes from projecting a second point, one radius to the side. A place
  // seen from afar still gets 24 units to each side, since the larger value is taken. Rounding
  // keeps small camera movements from changing the size.
  const float reach = std::round(PlaceOf(logicPos + Vec3{radius, 0, 0}).x - middle.x);
  return WithMargin({middle.x, middle.y, 0, 0}, std::max(FINGER, reach));
}

Vec2 GuidePointer::PlaceOf(const Vec3& logicPos) {
  const Vec3 pixels = TerrainCamera::Instance()->LogicPosToScreen(logicPos);
  const bool isBehindCamera = pixels.z <= 0;
  // The projection of a point behind the camera is meaningless. It is put a whole screen height
  // below the middle, while the lower edge is only half a height down, so it counts as off the
  // screen.
  return isBehindCamera ? Vec2{0, -Screen::HEIGHT} : World::Current().Service<Screen>().ToUnits({pixels.x, pixels.y});
}

void GuidePointer::Show(const std::optional<Rect>& box) {
  m_BackTransform->SetActive(box.has_value());
  if (!box) return;
  const Vec2 middle = box->Center();
  m_BackTransform->SetWorldPosition({middle.x, middle.y, 0});
  // Callers may show the same box in every frame; the size is only set when it differs.
  if (_focus->Size() != box->Size()) _focus->SetSize(box->Size());
  const float width = World::Current().Service<Screen>().Width();
  // Turns units from the middle into shares of the screen: the middle becomes 0.5 and the left
  // edge, at minus half the width, becomes 0.
  m_panel_HandMotion->play(panel_HandMotion::SideFor({middle.x / width + 0.5f, middle.y / Screen::HEIGHT + 0.5f}));
}

}  // namespace kx
