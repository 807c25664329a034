#include "engine/program/program.hpp"

#include <chrono>
#include <set>
#include <thread>
#include <utility>

#include "engine/device/device.hpp"
#include "engine/input/input.hpp"
#include "engine/ui/screen.hpp"

namespace engine {
namespace {

/// Whether the key types a character, which then comes right after its press. Such keys are named by it, others by
/// words.
bool TypesCharacter(const std::string& key) {
  const bool isWord = key.size() > 1 && key[0] >= 'A' && key[0] <= 'Z';
  if (isWord) return key == "Space" || (key.starts_with("Keypad ") && key != "Keypad Enter");
  return !key.empty();
}

}  // namespace

Program::Program(const WindowOptions& options) : _window(options) { _world.Service<Display>().window = &_window; }

void Program::HandIn(const WindowEvent& event) {
  Input& input = _world.Service<Input>();
  const Vec2 at{event.at.x, static_cast<float>(_window.GetCanvas().Height()) - event.at.y};
  switch (event.kind) {
    case WindowEvent::Quit:
      _world.Service<Device>().Quit();
      break;
    case WindowEvent::TouchDown:
      if (event.button == 0) input.TouchDown(event.id, at);
      break;
    case WindowEvent::TouchMove:
      input.TouchMove(event.id, at);
      break;
    case WindowEvent::TouchUp:
      if (event.button == 0) input.TouchUp(event.id, at);
      break;
    case WindowEvent::Wheel:
      input.Scroll(at, event.wheel);
      break;
    case WindowEvent::KeyDown:
      input.KeyDown(event.key);
      break;
    case WindowEvent::KeyUp:
      input.KeyUp(event.key);
      break;
    case WindowEvent::Text:
      input.Type(event.text);
      break;
    case WindowEvent::Composing:
      input.Compose(event.text);
      break;
    case WindowEvent::FocusLost:
      input.FinishComposing();
      break;
    default:
      break;
  }
}

/// The window tells all keys and presses first, and then what an input method has made of other keys. That goes in
/// front of them here, since an Enter or a press mostly ends what was written: it must not leave without its last
/// words. But unless something was being composed already, it stays behind typed letters: it may have been begun after
/// them, or come from a key without a name, whose press isn't told.
void Program::ReadEvents() {
  const bool isComposing = !_world.Service<Input>().Composed().empty();
  auto place = std::ssize(_events);
  std::string pressed;
  while (auto event = _window.NextEvent()) {
    const bool isText = event->kind == WindowEvent::Text, isFromKey = isText && TypesCharacter(pressed);
    const bool isFromMethod = event->kind == WindowEvent::Composing || (isText && !isFromKey);
    pressed = event->kind == WindowEvent::KeyDown ? event->key : "";
    _events.insert(isFromMethod ? _events.begin() + place++ : _events.end(), std::move(*event));
    if (isFromKey && !isComposing) place = std::ssize(_events);
  }
}

void Program::Frame(float seconds) {
  ReadEvents();
  std::set<int64_t> fingers;
  bool hasTyped = false;
  for (; !_events.empty(); _events.pop_front()) {
    const WindowEvent& event = _events.front();
    // A finger comes or goes once a frame, however quick its taps are and however slow the frames. Otherwise a menu
    // that a tap opens would take the press for one beside it, and close again; and a double tap would look like two
    // fingers.
    const bool comesOrGoes = event.kind == WindowEvent::TouchDown || event.kind == WindowEvent::TouchUp;
    if (comesOrGoes && !fingers.insert(event.id).second) break;
    // What was typed before a press belongs to the field that the press may leave.
    if (event.kind == WindowEvent::TouchDown && hasTyped && _world.Service<Screen>().Focus()) break;
    hasTyped |= event.kind == WindowEvent::KeyDown || event.kind == WindowEvent::Text;
    HandIn(event);
  }
  _world.Step(seconds);
  _window.KeepScreenOn(_world.Service<Device>().sleepTimeout == Device::NEVER_SLEEP);
  _window.Present();
}

void Program::Run(const std::function<bool()>& isOver) {
  using Clock = std::chrono::steady_clock;
  auto last = Clock::now();
  const Device& device = _world.Service<Device>();
  while (!device.IsQuitting() && !(isOver && isOver())) {
    const auto now = Clock::now();
    Frame(std::chrono::duration<float>(now - last).count());
    last = now;
    std::this_thread::sleep_until(now + std::chrono::microseconds(1000000 / _world.Service<Display>().frameRate));
  }
}

}  // namespace engine
