#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/core/world.hpp"
#include "engine/draw/window.hpp"

namespace engine {

/// What the world is shown on. Without a program there is no window.
struct Display {
  explicit Display(World&) {}
  Window* window = nullptr;
  int frameRate = 30;
};

/// The window and the world in it, frame by frame.
class Program {
 public:
  explicit Program(const WindowOptions& options);

  World& GetWorld() { return _world; }
  Window& GetWindow() { return _window; }

  /// Hands in what the player did, lets the world take a step and shows it.
  void Frame(float seconds);
  /// One frame after the other in real time, until the player closes the window, the device is told to quit or
  /// `isOver` says so.
  void Run(const std::function<bool()>& isOver = {});

 private:
  void ReadEvents();
  void HandIn(const WindowEvent& event);

  Window _window;
  World _world;
  std::deque<WindowEvent> _events;  ///< not yet handed in
};

}  // namespace engine
