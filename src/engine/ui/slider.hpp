#pragma once

#include "engine/ui/pictures.hpp"
#include "engine/ui/touch_area.hpp"

namespace engine {

/// Shows a part from 0 to 1 as a bar; with a touch area the player can set it.
class Slider : public Component, public TouchListener {
  COMPONENT_CLASS(Slider);

 public:
  Ref<SpriteWidget> foreground;  ///< grows with the value
  Ref<Widget> knob;              ///< stands at its end
  int steps = 0;                 ///< how many values there are; 0 for any
  bool isVertical = false;
  Signal onChange;  ///< brings the value; only when it really changes

  float Value() const { return _value; }
  void SetValue(float value);
  /// Without telling anybody.
  void SetSilently(float value);

  void OnPress(bool isDown) override;
  void OnDrag(Vec2) override { FollowTouch(); }
  bool TakesDrags() const override { return IsEnabled() && GetObject().Get<TouchArea>(); }

 private:
  void Shown() override { Show(); }
  void Late() override;
  bool Take(float value);
  void Show();
  void FollowTouch();

  float _value = 1;
  Vec2 _shownFor;
};

}  // namespace engine
