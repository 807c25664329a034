/*
 * Lets the bars of a screen slide in from the edges they belong to. Wake hides the panel and
 * adjusts the listed objects; Enter waits for the end of the frame, starts the slides and then
 * shows the panel. The side comes from a UIAnchor or from a widget's own place, and SlideIn turns
 * it into a shift and a movement back.
 */
#include "ui/effects/UIEffect.hpp"

#include "engine/motion/motions.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/UIAnchor.hpp"

namespace kx {

COMPONENT(UIEffect) { BindOptional<&Self::resetPosAndWidthList, &Self::resetPosAndWidthWithChildList>(type); }

void UIEffect::Wake() {
  SetVisible(false);
  for (auto& object : resetPosAndWidthWithChildList) UIManager::ResetObjectWidthAndPos(object, true);
  for (auto& object : resetPosAndWidthList) UIManager::ResetObjectWidthAndPos(object, false);
}

void UIEffect::SetVisible(bool isVisible) {
  if (const auto panel = GetObject().Get<Panel>()) panel->alpha = isVisible ? 1 : 0;
}

Task UIEffect::Enter() {
  co_await EndOfFrame();  // by then everything stands in its place
  for (auto& anchor : GetObject().AllBelow<UIAnchor>()) {
    if (anchor->container) continue;
    SlideIn(anchor->GetObject(), anchor->Direction());
    anchor->Destroy();  // it would keep the bar at its place
  }
  for (auto& child : GetObject().Children()) {
    const auto bar = child->Get<Widget>();
    if (bar) SlideIn(*child, SideOf(*bar));
  }
  // By now the bars stand at their starting points, so they are not seen in their final places
  // first.
  SetVisible(true);
}

Vec2 UIEffect::SideOf(const Widget& bar) {
  const Place place = bar.GetPlace();
  if (place == Place::Auto || place == Place::Fill) return {};
  // The values of Place lie one above those of Pivot, hence the subtraction.
  const Vec2 part = PartOf(static_cast<Pivot>(static_cast<int>(place) - 1));
  // This maps 0, 0.5 and 1 to -1, 0 and 1. A centred bar gets no side, and SlideIn leaves it where
  // it is.
  return {part.x * 2 - 1, part.y * 2 - 1};
}

void UIEffect::SlideIn(Object& bar, Vec2 side) {
  if (side == Vec2{}) return;
  if (side.y != 0) side.x = 0;  // from a corner it comes straight up or down
  const auto bounds = BoundsOf(bar, *bar.Parent(), false);
  if (!bounds) return;
  const Vec3 place = bar.Position();
  // The bar starts off by its own size: one that is 80 high at the top begins 80 higher and glides
  // down to its place.
  bar.SetPosition(place + Vec3{side.x * bounds->width, side.y * bounds->height, 0});
  MoveTo(&bar, place, {.seconds = EFFECT_TIME, .curve = Curve::QuartInOut});
}

}  // namespace kx
