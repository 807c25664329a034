#include "ui/boxes/KXMessageBox.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(KXMessageBox) { type.Extends<BoxWithButtons>(); }

void KXMessageBox::Init(KXMessageBoxDelegate onClose, bool showClose, Any userData, const std::string& title,
                        const std::string& msg, const std::string& btName1, const std::string& btName2,
                        bool autoClose) {
  _onClose = std::move(onClose);
  _userData = std::move(userData);
  _autoClose = autoClose;
  ShowClose(showClose);
  Fill(title, msg, btName1, btName2);
}

void KXMessageBox::CloseDlgInner(int btIndex) {
  const Ref<Object> root = &GetObject();
  const bool goes = _autoClose;
  // Whatever the answer leads to, the player must not be stuck with the box.
  if (_onClose) Guard("message box", [&] { _onClose(_userData, btIndex); });
  if (goes) UIManager::RemovePopupPanel(root);
}

}  // namespace kx
