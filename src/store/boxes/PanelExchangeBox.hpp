#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks before something is bought for tokens, and shows how many of them the player has.
class PanelExchangeBox : public Component {
  COMPONENT_CLASS(PanelExchangeBox);

 public:
  /// `tex` and `quality` are of the ware, `spriteName` is the sign of the tokens.
  void Init(Callback<> callback, const std::string& title, const std::string& msg, int32_t token, int32_t price,
            TexturePtr tex, const std::string& spriteName, int32_t quality);

  void OnBtnOkClick();
  void Close();

 private:
  Ref<Label> _lbl_title, _lbl_msg, _lbl_balance, _lbl_price;
  Ref<TextureWidget> _spr_head;
  Ref<SpriteWidget> _spr_headBg;
  std::vector<Ref<SpriteWidget>> _currencies;
  Callback<> _callback;
};

}  // namespace kx
