#pragma once

#include "app/Callback.hpp"
#include "battlefield/selection/PickInfoGroup.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A group of the selection. A tap narrows the selection to it; dragged up or down, it leaves the selection.
class PickInfoGroupItem : public Component, public TouchListener {
  COMPONENT_CLASS(PickInfoGroupItem);

 public:
  void InitData(const PickInfoGroup& info, Callback<const PickInfoGroup&> removefunc);
  /// Troops lose men while they are selected.
  void ShowCount();
  /// It pulses while the player is to choose a troop to combine with.
  void CmdCombineStatuChange(bool statu);

  void OnPress(bool isDown) override;
  void OnDrag(Vec2 delta) override;
  bool TakesDrags() const override { return true; }
  void OnClick() override;

 private:
  bool IsPulledOut() const;

  Ref<TextureWidget> _headIcon;
  Ref<Label> _numLabel;
  PickInfoGroup _Info;
  Callback<const PickInfoGroup&> _RemovePickInfoGroup;
  PickInfoGroup _pressed;  ///< the list may move on under the finger
  Vec2 _movePos;           ///< since it was pressed
};

}  // namespace kx
