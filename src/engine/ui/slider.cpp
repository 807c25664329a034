/*
 * Shows a value from 0 to 1 as a filled bar with a knob, and turns touches back into such a value.
 * Both setters go through Take, which tidies the value and redraws; only SetValue then tells the
 * listeners. Show and FollowTouch use the same geometry in opposite directions, so they have to be
 * changed together.
 */
#include "engine/ui/slider.hpp"

#include "engine/ui/screen.hpp"

namespace engine {

COMPONENT(Slider) {
  BindOptional<&Self::foreground, &Self::knob>(type);
  Bind<&Self::steps>(type);
  type.Field("vertical", &Self::isVertical);
  type.Field("change", &Self::onChange);
  type.Field("value", &Self::_value);
}

// NaN becomes 0, since clamping would let it through. With 5 steps, 0.6 becomes round(2.4) / 4 =
// 0.5. The comparison comes after the rounding, so a drag within one step changes nothing.
bool Slider::Take(float value) {
  value = std::clamp(std::isnan(value) ? 0.0f : value, 0.0f, 1.0f);
  if (steps > 1) value = std::round(value * static_cast<float>(steps - 1)) / static_cast<float>(steps - 1);
  if (value == _value) return false;
  _value = value;
  Show();
  return true;
}

void Slider::SetValue(float value) {
  if (Take(value)) onChange.Call(GetObject(), _value);
}

void Slider::SetSilently(float value) { Take(value); }

void Slider::Late() {
  // The knob's position is worked out from the widget's size, so a new size needs a new one even
  // when the value stays.
  if (!knob) return;  // a bar without one follows its size by itself
  const auto widget = GetObject().Get<Widget>();
  if (widget && widget->Size() != _shownFor) Show();
}

void Slider::Show() {
  const auto widget = GetObject().Get<Widget>();
  if (!widget) return;
  _shownFor = widget->Size();
  if (foreground) {
    foreground->fillShape = isVertical ? FillShape::Vertical : FillShape::Horizontal;
    foreground->fillAmount = _value;
    if (isVertical) foreground->isFillInverted = true;
  }
  if (!knob) return;
  const Rect box = widget->Box();
  const Vec2 size = knob->Size();
  const Vec3& place = knob->GetObject().Position();
  // The knob's middle covers only this room, so that the knob stays within the box: 200 wide with
  // a knob of 20 leaves 180, and 0.5 puts it 10 + 90 = 100 from the left.
  const Vec2 room = {box.width - size.x, box.height - size.y};
  knob->GetObject().SetPosition({isVertical ? box.x + box.width / 2 : box.x + size.x / 2 + room.x * _value,
                                 isVertical ? box.y + size.y / 2 + room.y * _value : box.y + box.height / 2, place.z});
}

void Slider::OnPress(bool isDown) {
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  if (touch && touch->isTooSoon) return;
  if (knob) {
    if (const auto picture = knob->GetObject().Get<SpriteWidget>())
      picture->SetState(isDown ? SkinState::Pressed : SkinState::Normal);
  }
  if (isDown) FollowTouch();
}

void Slider::FollowTouch() {
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  const auto widget = GetObject().Get<Widget>();
  if (!touch || !widget || !IsEnabled()) return;
  const Vec3 at = GetObject().ToLocal({touch->position.x, touch->position.y, GetObject().WorldPosition().z});
  const Rect box = widget->Box();
  const Vec2 end = knob ? knob->Size() : Vec2{};
  // The reverse of Show: 100 from the left of a box of 200 with a knob of 20 gives (100 - 10) /
  // 180 = 0.5. The lower bound of 1 prevents a division by zero where the knob fills the box; Take
  // clamps touches beyond the ends.
  SetValue(isVertical ? (at.y - box.y - end.y / 2) / std::max(1.0f, box.height - end.y)
                      : (at.x - box.x - end.x / 2) / std::max(1.0f, box.width - end.x));
}

}  // namespace engine
