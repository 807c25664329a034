#pragma once

#include "engine/ui/layout.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/touch_area.hpp"

namespace engine {

class ScrollBar;

/// Lets the player drag what is on a clipping panel: the panel moves, and its window the other way, so that the window
/// stays where it is on the screen.
class ScrollArea : public Layout, public TouchListener {
  COMPONENT_CLASS(ScrollArea);

 public:
  Vec2 axes{0, 1};               ///< 1 where it moves; 0,1 up and down
  bool isOnlyWhenNeeded = true;  ///< no dragging while everything fits
  bool isWheeled = true;         ///< scrolls by the mouse's wheel
  Vec2 momentum;                 ///< units a second
  Ref<ScrollBar> bar;
  /// Where all that it holds lies, around its object's place, for lists of which only a part exists. None: where it is.
  std::optional<Rect> contents;

  Event<> onMove;          ///< at every move
  Event<> onDragFinished;  ///< the player let go after a drag

  /// Shifts the contents.
  void Move(Vec2 offset);
  /// As if held by a finger: no momentum, no spring.
  void Press(bool isDown);
  void Stop();
  /// Follows the touch that is being handled, once a frame however often it is called.
  void Drag();
  void Scroll(float notches);
  /// Back to where it was arranged.
  void ResetPosition();
  /// Brings it back when it was moved past its ends; at once, or by a spring. Tells whether it had to.
  bool Restrict(bool isAtOnce);
  /// How far the contents have to move to be within the window; 0 where they are.
  Vec2 Overshoot() const;
  /// Whether there is more than the window shows.
  bool CanMove() const;
  void UpdateBar();
  /// Follows a change of what it holds: a list that has become shorter may have left the window.
  void Refresh();

  /// Moves the panel's object to `target` by and by, faster with more strength.
  void SpringTo(Vec3 target, float strength, std::function<void()> done = {});
  bool IsSpringing() const { return _strength > 0; }
  void StopSpring() { _strength = 0; }

  void OnPress(bool isDown) override { Press(isDown); }
  void OnDrag(Vec2) override { Drag(); }
  void OnDragEnd() override;
  void OnScroll(float notches) override { Scroll(notches); }
  bool TakesDrags() const override { return IsEnabled(); }
  bool TakesScrolls() const override { return IsEnabled() && isWheeled && CanMove(); }

  Vec2 Measure(Vec2 space) const override;
  void Arrange(const Rect& inner, Pass pass) override;
  float Greed(int) const override { return 1; }
  float Softness(int axis) const override;

 private:
  void Start() override;
  void Late() override;
  Panel& GetPanel() const;
  std::optional<Rect> ContentBounds() const;

  Vec2 _moved;  // from where it was arranged
  bool _isHeld = false;
  bool _isBarStale = false;
  uint64_t _draggedIn = 0;  // frame
  Vec3 _target;
  float _strength = 0;
  std::function<void()> _arrived;
};

/// Shows which part of a scroll area is seen, and moves it.
class ScrollBar : public Component, public TouchListener {
  COMPONENT_CLASS(ScrollBar);

 public:
  Ref<Widget> thumb;
  Ref<ScrollArea> area;

  /// From 0 to 1: where the window stands, and how much of the whole it shows.
  float Value() const { return _value; }
  void Show(float value, float part);

  void OnDrag(Vec2 delta) override;
  bool TakesDrags() const override { return true; }

 private:
  float _value = 0, _part = 1;
};

/// Keeps one child of a grid or row in the middle of the scroll area that it lies in.
class CenterOnChild : public Component {
  COMPONENT_CLASS(CenterOnChild);

 public:
  float strength = 8;
  Event<Ref<Object>> onFinished;  ///< the spring has brought it there

  Ref<Object> Centered() const { return _centered; }
  bool IsMoving() const { return _isMoving; }
  /// The one nearest to the middle.
  void Recenter();
  void CenterOn(Ref<Object> child);

 private:
  void Start() override;
  void Release() { Recenter(); }
  Ref<ScrollArea> GetArea() const { return GetObject().Above<ScrollArea>(true); }

  Ref<Object> _centered;
  bool _isMoving = false;
};

}  // namespace engine
