/*
 * Shows a ware with its price and the player's tokens, and asks for a yes. Init fills the window
 * and keeps the callback; the OK button runs it and then closes, while Close alone leaves without
 * it.
 */
#include "store/boxes/PanelExchangeBox.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelExchangeBox) {
  Bind<&Self::_lbl_title, &Self::_lbl_msg, &Self::_lbl_balance, &Self::_lbl_price, &Self::_spr_head, &Self::_spr_headBg,
       &Self::_currencies, &Self::OnBtnOkClick, &Self::Close>(type);
}

void PanelExchangeBox::Init(Callback<> callback, const std::string& title, const std::string& msg, int32_t token,
                            int32_t price, TexturePtr tex, const std::string& spriteName, int32_t quality) {
  _callback = std::move(callback);
  _lbl_title->SetText(title);
  _lbl_msg->SetText(msg);
  _spr_head->SetTexture(std::move(tex));
  // The quality is part of the sprite's name: 3 gives "quality_3".
  _spr_headBg->SetSprite(Format("quality_{0}", quality));
  for (const auto& sprite : _currencies) sprite->SetSprite(spriteName);
  // Both numbers are only shown; nothing here compares them.
  _lbl_balance->SetText(std::to_string(token));
  _lbl_price->SetText(std::to_string(price));
}

void PanelExchangeBox::OnBtnOkClick() {
  _callback();
  Close();
}

void PanelExchangeBox::Close() { ClosePopup(this); }

}  // namespace kx
