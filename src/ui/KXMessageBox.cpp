/*
 * Fills a message box and sees it closed. `Init` keeps the callback and the caller's data; both
 * buttons, the close button and `Close` all end in `CloseDlgInner`, which reports the index and
 * then removes the box, unless it was opened to stay.
 */
#include "ui/KXMessageBox.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(KXMessageBox) {
  type.Field("_btClose", &Self::_btClose);
  type.Field("_btn1", &Self::_btn1);
  type.Field("_btn2", &Self::_btn2);
  type.Field("_lbMsg", &Self::_lbMsg);
  type.Field("_lbTitle", &Self::_lbTitle);
  type.Handler("OnButton1", &Self::OnButton1);
  type.Handler("OnButton2", &Self::OnButton2);
  type.Handler("OnButtonClose", &Self::OnButtonClose);
}

void KXMessageBox::Init(KXMessageBoxDelegate onClose, bool showClose, Any userData, const std::string& title,
                        const std::string& msg, const std::string& btName1, const std::string& btName2,
                        bool autoClose) {
  _onClose = std::move(onClose);
  _userData = std::move(userData);
  _autoClose = autoClose;
  _lbTitle->SetText(title);
  _lbMsg->SetText(msg);
  _btClose->SetActive(showClose);
  SetButtonName(_btn1, btName1);
  SetButtonName(_btn2, btName2);
  UIManager::SetDepth(&GetObject(), UIManager::BOX_DEPTH);
}

void KXMessageBox::CloseDlgInner(int btIndex) {
  const Ref<Object> root = &GetObject();
  // Copied first, as the callback may destroy this box, and its members with it.
  const bool goes = _autoClose;
  // Whatever the answer leads to, the player must not be stuck with the box.
  if (_onClose) Guard("message box", [&] { _onClose(_userData, btIndex); });
  // Without `autoClose` the box stays and reports further presses, too, until somebody else
  // removes it.
  if (goes) UIManager::RemovePopupPanel(root);
}

// Also brings back a button that an earlier call has hidden. When the name is empty, the label
// keeps its old text, unseen.
void SetButtonName(const Ref<Object>& button, const std::string& name) {
  button->SetActive(!name.empty());
  if (!name.empty()) button->Below<Label>(true)->SetText(name);
}

}  // namespace kx
