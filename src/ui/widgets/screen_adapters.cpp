/*
 * Widens, shifts or stretches objects once as they wake. Widths and positions use the extra width
 * in units, scales use the ratio of the screen's shape to the object's. The changes build on the
 * present values, so a second run would add to the first.
 */
#include "ui/widgets/screen_adapters.hpp"

#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr float NARROWEST = 4 / 3.0f, LEAST_DIFFERENCE = 0.01f;

float ScreenAspect() { return World::Current().Service<Screen>().Width() / Screen::HEIGHT; }

/// What the screen has beyond the narrowest one; nothing on upright screens.
float ExtraWidth() {
  const bool isWide = ScreenAspect() - 1 > LEAST_DIFFERENCE;
  return isWide ? World::Current().Service<Screen>().Width() - UIManager::NORMAL_WIDTH : 0;
}

}  // namespace

COMPONENT(AutoAdaptVexoWidget) {}
COMPONENT(AutoAdaptPosition) { Bind<&Self::anchor>(type); }
COMPONENT(AutoAdaptScale) {
  Bind<&Self::type>(type);
  BindOptional<&Self::widget>(type);
}
COMPONENT(AutoAdaptScaleEx) { type.Extends<AutoAdaptScale>(); }
COMPONENT(AdaptItem) {}

void AutoAdaptVexoWidget::Wake() { AdaptVexoWidget(ExtraWidth()); }

void AutoAdaptVexoWidget::AdaptVexoWidget(float width) {
  // Widgets grow by whole units, soft panels by the exact width: 37.6 gives 37 and 37.6.
  for (const auto& widget : GetObject().AllBelow<Widget>(true)) widget->SetWidth(widget->Width() + std::trunc(width));
  for (const auto& area : GetObject().AllBelow<TouchArea>(true)) area->FitToWidget();
  for (const auto& panel : GetObject().AllBelow<Panel>(true)) {
    if (panel->clipping == Clipping::Soft) panel->clipSize.x += width;
  }
}

void AutoAdaptPosition::Wake() {
  // Indexed by Anchor, so the order must stay up, down, left, right.
  static constexpr Vec3 DIRECTIONS[] = {{0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};
  GetObject().SetPosition(GetObject().Position() + DIRECTIONS[static_cast<int>(anchor)] * (ExtraWidth() / 2));
}

float AutoAdaptScale::Aspect() const {
  const auto shape = widget ? widget : GetObject().Get<Widget>();
  // The height is checked before the division; without a usable shape 4:3 counts.
  return shape && shape->Height() > 0 ? std::max(NARROWEST, shape->Width() / shape->Height()) : NARROWEST;
}

float AutoAdaptScaleEx::Aspect() const { return NARROWEST; }

void AutoAdaptScale::Wake() {
  constexpr float OVERLAP = 0.01f;  // so that no gap shows at the edges
  // Kept before the early return, because Start applies _scale again in either case.
  _scale = GetObject().Scale();
  const float screen = ScreenAspect(), own = Aspect();
  if (screen - own <= LEAST_DIFFERENCE) return;
  // At 16:9 against 4:3 a scale of 1 becomes 1.333 + 0.01. Height then keeps the old x, Width the
  // old y.
  const Vec3 wide = _scale * (screen / own) + Vec3{OVERLAP, OVERLAP, OVERLAP};
  _scale = {type == StretchType::Height ? _scale.x : wide.x, type == StretchType::Width ? _scale.y : wide.y, 1};
  GetObject().SetScale(_scale);
}

void AdaptItem::Wake() {
  constexpr float DRAWN_FOR = 1366;
  const Vec3 place = GetObject().Position();
  // On a screen of 1,600 units an x of 683 becomes 800.
  GetObject().SetPosition({place.x * World::Current().Service<Screen>().Width() / DRAWN_FOR, place.y, place.z});
}

}  // namespace kx
