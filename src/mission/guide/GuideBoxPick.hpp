#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Shows over and over how troops are picked with a box: hold, then drag. It is the piece `<BoxPickHint/>`, and its
/// position is the box's top left corner.
class GuideBoxPick : public Component {
  COMPONENT_CLASS(GuideBoxPick);

 public:
  /// To be called after it was shown, which resets the size.
  void SetBox(Vec2 size) { _sizeBox = size; }

 private:
  void Shown() override;
  void Hidden() override { StopTasks(); }
  Task ProcessFill();
  /// Calls `show` in each frame of this time with the share of it that is over, from 0 to 1.
  Task Animate(float seconds, void (GuideBoxPick::*show)(float));
  void Lower(float part);
  void Press(float part) { _spCircle->fillAmount = part; }
  void Release(float part);
  void Pull(float part);

  Ref<SpriteWidget> _spCircle, _spBox;
  Ref<Object> _hand;
  Vec2 _sizeBox;
};

}  // namespace kx
