#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Shows the player's own gift code, to be shared, and redeems those of others.
class PanelGiftCode : public Component {
  COMPONENT_CLASS(PanelGiftCode);

 public:
  void OnSendCode();
  void OnCopy();
  void OnClose();

 private:
  void Start() override;
  void ShowDeviceId();

  Ref<TextureWidget> _iconDiamond;  ///< what the code gives, and how much of it
  Ref<Label> _countDiamond;
  Ref<Label> _code;
  Ref<TextInput> _input;
};

}  // namespace kx
