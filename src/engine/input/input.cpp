#include "engine/input/input.hpp"

#include <algorithm>
#include <iterator>

#include "engine/core/world.hpp"

namespace engine {

Input::Input(World& world) : _world(world) {
  world.On(Stage::End, [this] { EndFrame(); });
}

Touch* Input::FindHeld(int64_t id) {
  auto found = std::find_if(_touches.begin(), _touches.end(), [&](auto& t) { return t.id == id && !t.wasReleased; });
  return found == _touches.end() ? nullptr : &*found;
}

int Input::TouchCount() const {
  return static_cast<int>(
      std::count_if(_touches.begin(), _touches.end(), [](auto& touch) { return !touch.wasReleased; }));
}

void Input::TouchDown(int64_t id, Vec2 position) {
  _pointer = position;
  if (FindHeld(id)) return;
  Touch touch;
  touch.id = id;
  touch.position = touch.start = position;
  touch.startTime = _world.GameTime();
  touch.wentDown = true;
  _touches.push_back(touch);
}

void Input::TouchMove(int64_t id, Vec2 position) {
  _pointer = position;
  if (Touch* touch = FindHeld(id)) {
    touch->movement += position - touch->position;
    touch->position = position;
  }
}

void Input::TouchUp(int64_t id, Vec2 position) {
  TouchMove(id, position);
  if (Touch* touch = FindHeld(id)) touch->wasReleased = true;
}

void Input::Repeat(int64_t id) {
  std::ranges::copy_if(_touches, std::back_inserter(_repeated), [id](auto& touch) { return touch.id == id; });
}

void Input::KeyDown(const std::string& key) {
  if (_keysDown.insert(key).second) _keysPressed.insert(key);
  _typed.push_back({.key = key,
                    .withCtrl = IsKeyDown("Left Ctrl") || IsKeyDown("Right Ctrl"),
                    .withShift = IsKeyDown("Left Shift") || IsKeyDown("Right Shift")});
}

void Input::KeyUp(const std::string& key) { _keysDown.erase(key); }

void Input::Type(const std::string& text) {
  // On a Russian keyboard the V of Ctrl+V comes as a letter, too.
  const bool isOfCommand = !_typed.empty() && _typed.back().withCtrl && _typed.back().key.size() == 1;
  if (isOfCommand) return;
  if (StrikeOffTaken(text)) return;
  _typed.push_back({text, ""});
  _composed.clear();
}

void Input::Compose(const std::string& text) {
  _composed = text;
  if (!text.empty()) _taken.clear();
}

std::string Input::TakeComposed() {
  constexpr double SECONDS_TO_HAND_IN = 0.5;
  if (!_composed.empty()) _taken = _composed;
  _takenUntil = _world.GameTime() + SECONDS_TO_HAND_IN;
  return std::exchange(_composed, {});
}

void Input::FinishComposing() {
  if (const std::string text = TakeComposed(); !text.empty()) _typed.push_back({text, ""});
}

/// Some input methods hand in, too, what a field has taken: at once, or as soon as the next field has the cursor, and a
/// long text in pieces. True if `text` is a piece of it, which then isn't expected again.
bool Input::StrikeOffTaken(const std::string& text) {
  const bool isFromKey = !_typed.empty() && !_typed.back().key.empty();  // its text comes right after its press
  if (text.empty() || isFromKey || _world.GameTime() > _takenUntil || !_taken.starts_with(text)) return false;
  _taken.erase(0, text.size());
  return true;
}

void Input::Scroll(Vec2 position, float notches) {
  _pointer = position;
  _wheel += notches;
}

void Input::EndFrame() {
  const auto repeated = std::exchange(_repeated, {});
  std::erase_if(_touches, [&](auto& touch) {
    return touch.wasReleased || std::ranges::count(repeated, touch.id, &Touch::id) > 0;
  });
  for (Touch& touch : _touches) {
    // The frame's time was already over when the finger came down.
    if (touch.wentDown) touch.startTime = _world.GameTime();
    touch.movement = {};
    touch.wentDown = false;
  }
  for (const Touch& touch : repeated) {
    TouchDown(touch.id, touch.position);
    if (touch.wasReleased) TouchUp(touch.id, touch.position);
  }
  _keysPressed.clear();
  _typed.clear();
  _wheel = 0;
}

}  // namespace engine
