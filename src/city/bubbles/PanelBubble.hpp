#pragma once

#include "app/Callback.hpp"
#include "battlefield/overhead/FloatingWidget.hpp"
#include "protocol/ls/bubble.hpp"

namespace kx {

/// An event that hovers over the map until the player taps it.
class PanelBubble : public FloatingWidget {
  COMPONENT_CLASS(PanelBubble);

 public:
  static constexpr float HEIGHT = 44;  ///< of its middle over its place, in units
  static constexpr float SIZE = 66;

  static Vec3 PlaceOf(const ls::protocol::bubble::BubbleEvent& event);
  void Show(const ls::protocol::bubble::BubbleEvent& event, Callback<> onClick);

 private:
  void Animate(float age) override;
  void OnBubbleClick() { _onClick(); }

  Ref<Object> _ring;
  Ref<Button> _frame;
  Ref<SpriteWidget> _head;
  Callback<> _onClick;
};

}  // namespace kx
