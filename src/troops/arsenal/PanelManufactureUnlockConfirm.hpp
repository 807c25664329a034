#pragma once

#include "app/Callback.hpp"
#include "city/construction/building_texts.hpp"

namespace kx {

/// Asks whether to pay for unlocking a weapon.
class PanelManufactureUnlockConfirm : public Component {
  COMPONENT_CLASS(PanelManufactureUnlockConfirm);

 public:
  void SetData(int32_t weaponId, const Stocks& held, Callback<> onConfirm);

 private:
  void OnConfirm();
  void OnCancel();

  Ref<Label> _contentLabel;
  Ref<TextureWidget> _icon;
  Ref<Object> _cost;
  Callback<> _actionConfirm;
};

}  // namespace kx
