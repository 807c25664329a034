#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The frame that the player drags open around troops after a long tap. Its points are pixels of the screen.
class PanelPickBox : public Component {
  COMPONENT_CLASS(PanelPickBox);

 public:
  void Show(Vec2 screenPos);
  /// Moves the opposite corner.
  void SetBox(Vec2 screenP2);
  void Hide(bool select);
  void OnBlinkEnd() { _blink->SetActive(false); }

 private:
  void Wake() override;
  void Frame() override;

  Ref<Object> _blink;  ///< where it begins
  Ref<SpriteWidget> _box;
  Vec2 _p1;  ///< the first corner, in units
};

}  // namespace kx
