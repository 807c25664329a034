#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/math.hpp"

namespace engine {

class World;

/// A finger on the screen, or the mouse with its left button held. Places are pixels from the bottom left corner.
struct Touch {
  int64_t id = 0;  ///< 0 for the mouse
  Vec2 position;
  Vec2 movement;  ///< in this frame
  Vec2 start;
  double startTime = 0;      ///< game time
  bool wentDown = false;     ///< in this frame
  bool wasReleased = false;  ///< in this frame; it is gone in the next one
  bool isOnWidget = false;   ///< went down on a widget, so it makes no gesture
  bool isTooSoon = false;    ///< meant for what was there before, so it taps nothing
};

/// One stroke of typing: a text, or an editing key such as "Backspace", which repeats while it is held.
struct Stroke {
  std::string text;
  std::string key;
  bool withCtrl = false, withShift = false;  ///< as they were held at that moment
};

/// Touches and keys as they stand in this frame. The window feeds them in before the frame begins.
class Input {
 public:
  explicit Input(World& world);

  void TouchDown(int64_t id, Vec2 position);
  void TouchMove(int64_t id, Vec2 position);
  void TouchUp(int64_t id, Vec2 position);
  /// The tap that has just ended comes once more in the next frame, and a finger that is still down comes down anew:
  /// for who has taken one that was meant for others.
  void Repeat(int64_t id);
  void KeyDown(const std::string& key);
  void KeyUp(const std::string& key);
  void Scroll(Vec2 position, float notches);
  void Type(const std::string& text);
  /// `text` is what an input method is putting together.
  void Compose(const std::string& text);
  /// For the field that is being left, since the input method forgets it or hands it to the next one.
  std::string TakeComposed();
  /// Counts as typed what is being composed: for a window that is being left.
  void FinishComposing();

  std::vector<Touch>& Touches() { return _touches; }
  /// How many fingers touch now; one that was released in this frame does not.
  int TouchCount() const;
  /// "Escape", "A", "Left".
  bool IsKeyDown(const std::string& key) const { return _keysDown.contains(key); }
  bool WasKeyPressed(const std::string& key) const { return _keysPressed.contains(key); }
  /// For whoever has made use of the key: then it does nothing else in this frame.
  void TakeKey(const std::string& key) { _keysPressed.erase(key); }
  /// What was typed in this frame, in order.
  const std::vector<Stroke>& Typed() const { return _typed; }
  const std::string& Composed() const { return _composed; }
  /// The wheel's notches in this frame, positive away from the player.
  float Wheel() const { return _wheel; }
  /// The same for whoever scrolls by them: then they make no gesture.
  float TakeWheel() { return std::exchange(_wheel, 0.0f); }
  /// Where the mouse or the latest touch is.
  Vec2 Pointer() const { return _pointer; }

 private:
  Touch* FindHeld(int64_t id);
  bool StrikeOffTaken(const std::string& text);
  void EndFrame();

  World& _world;
  std::vector<Touch> _touches, _repeated;
  std::set<std::string> _keysDown, _keysPressed;
  std::vector<Stroke> _typed;
  std::string _composed;
  std::string _taken;      // what an input method may hand in, too
  double _takenUntil = 0;  // game time
  float _wheel = 0;
  Vec2 _pointer;
};

}  // namespace engine
