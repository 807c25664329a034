#include "engine/program/program.hpp"

#include <chrono>
#include <set>
#include <thread>
#include <utility>

#include "engine/device/device.hpp"
#include "engine/input/input.hpp"

namespace engine {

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

void Program::Frame(float seconds) {
  std::set<int64_t> fingers;
  while (auto event = _left ? std::exchange(_left, {}) : _window.NextEvent()) {
    // A finger comes or goes once a frame, however quick its taps are and however slow the frames. Otherwise a menu
    // that a tap opens would take the press for one beside it, and close again; and a double tap would look like two
    // fingers.
    const bool comesOrGoes = event->kind == WindowEvent::TouchDown || event->kind == WindowEvent::TouchUp;
    if (comesOrGoes && !fingers.insert(event->id).second) {
      _left = std::move(event);
      break;
    }
    HandIn(*event);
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
