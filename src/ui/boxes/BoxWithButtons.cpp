/*
 * Fills the shared parts of a box and turns keys into button presses. The key handlers go by which
 * buttons are active, so they rely on Fill having hidden the unnamed ones; each press ends in
 * CloseDlgInner of the derived box.
 */
#include "ui/boxes/BoxWithButtons.hpp"

#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(BoxWithButtons) {
  BindOptional<&Self::_btClose>(type);
  Bind<&Self::_btn1, &Self::_btn2, &Self::_lbMsg, &Self::_lbTitle, &Self::OnButton1, &Self::OnButton2,
       &Self::OnButtonClose>(type);
}

void BoxWithButtons::OnBackKey() {
  // A box without a bound close button counts as closable.
  if (!_btClose || _btClose->IsActiveSelf()) return OnButtonClose();
  const bool hasFirst = _btn1->IsActiveSelf(), hasSecond = _btn2->IsActiveSelf();
  if (hasFirst && !hasSecond) return OnButton1();
  // Of two buttons, the second answers only when its label is the localized cancel text.
  if (hasSecond && (!hasFirst || _btn2->Below<Label>(true)->Text() == Localization::Get("CANCEL"))) OnButton2();
}

void BoxWithButtons::OnEnterKey() {
  if (_btn1->IsActiveSelf()) return OnButton1();
  if (_btn2->IsActiveSelf()) OnButton2();
}

void BoxWithButtons::Fill(const std::string& title, const std::string& msg, const std::string& btName1,
                          const std::string& btName2) {
  _lbTitle->SetText(title);
  _lbMsg->SetText(msg);
  for (const auto& [button, name] : {std::pair{_btn1, btName1}, {_btn2, btName2}}) {
    button->SetActive(!name.empty());
    if (!name.empty()) button->Below<Label>(true)->SetText(name);
  }
  UIManager::SetDepth(&GetObject(), UIManager::BOX_DEPTH);
}

}  // namespace kx
