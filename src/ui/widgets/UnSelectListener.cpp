/*
 * Both components look in each frame for a new press and compare it with the bounds of their own
 * object. A press outside calls a signal, unless it hits an object of the list, or sends a message
 * by name.
 */
#include "ui/widgets/UnSelectListener.hpp"

#include <algorithm>

#include "engine/input/input.hpp"

namespace kx {
namespace {

/// Where a finger came down in this frame, in units.
std::optional<Vec2> NewPress() {
  World& world = World::Current();
  for (const Touch& touch : world.Service<Input>().Touches()) {
    // The first new touch decides; others of the same frame are not looked at.
    if (touch.wentDown) return world.Service<Screen>().ToUnits(touch.start);
  }
  return {};
}

bool IsOn(const Object& object, Vec2 place) {
  const Vec3 at = object.ToLocal({place.x, place.y, object.WorldPosition().z});
  const auto bounds = BoundsOf(object, object, false);
  // An object without bounds is not hit, so each press counts as outside it.
  return bounds && bounds->Contains({at.x, at.y});
}

}  // namespace

COMPONENT(UnSelectListener) {
  Bind<&Self::onUnSelect>(type);
  BindOptional<&Self::_whiteList>(type);
}

void UnSelectListener::Frame() {
  const auto press = NewPress();
  if (!press || IsOn(GetObject(), *press)) return;
  const auto isOn = [&](const Ref<Object>& other) { return other && IsOn(*other, *press); };
  if (std::none_of(_whiteList.begin(), _whiteList.end(), isOn)) onUnSelect.Call(GetObject());
}

COMPONENT(UIUnSelectMessage) {
  BindOptional<&Self::_target>(type);
  Bind<&Self::_functionName, &Self::_includeChildren>(type);
}

void UIUnSelectMessage::Frame() {
  const auto press = NewPress();
  if (press && !IsOn(GetObject(), *press)) Send();
}

void UIUnSelectMessage::Send() {
  if (_functionName.empty()) return;
  // The choice is kept for later calls.
  if (!_target) _target = &GetObject();
  const Arguments sender{&GetObject(), {}};
  if (_includeChildren) {
    _target->Broadcast(_functionName, sender);
  } else {
    _target->Send(_functionName, sender);
  }
}

}  // namespace kx
