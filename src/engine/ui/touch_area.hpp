#pragma once

#include "engine/core.hpp"
#include "engine/ui/signal.hpp"

namespace engine {

/// A component that feels the touches on its object's touch area. A tap comes as press, release and click; a touch that
/// moves as press, drags, release and drag end.
class TouchListener {
 public:
  virtual ~TouchListener() = default;
  virtual void OnPress(bool /*isDown*/) {}
  virtual void OnDrag(Vec2 /*delta*/) {}  ///< units
  virtual void OnDragEnd() {}
  virtual void OnClick() {}
  virtual void OnScroll(float /*notches*/) {}
  virtual void OnHover(bool /*isOver*/) {}
  /// Who doesn't take drags or scrolling leaves them to the next one above.
  virtual bool TakesDrags() const { return false; }
  virtual bool TakesScrolls() const { return false; }
};

/// Where an object can be touched. It keeps touches from everything behind it.
class TouchArea : public Component {
  COMPONENT_CLASS(TouchArea);

 public:
  bool isFitted = true;  ///< as large as the widget on its object, or as the window of a clipping panel there
  Vec2 center, size;     ///< around its object's place, unless fitted
  float margin = 0;      ///< reaches beyond that, for small things
  bool isVeil = false;   ///< the player sees through it and means what lies below, to which it hands his tap on

  bool isGlass = false;  ///< the player sees what lies below, which he can't touch yet
  bool isExit = false;   ///< a tap leaves the window, as on its X

  Signal onPress, onDrag, onDragEnd, onClick;

  void SetBox(Vec2 center, Vec2 size);
  void FitToWidget() { isFitted = true; }
  Rect Box() const;
};

}  // namespace engine
