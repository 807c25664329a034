#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What a box tells when it closes: the caller's own data, and the button: 0, 1, or −1 for the close button.
using KXMessageBoxDelegate = Callback<const Any& /*userData*/, int /*btIndex*/>;

/// What a message box says, as people read it.
struct MessageBoxText {
  std::string title;
  std::string text;
  std::vector<std::string> buttons;  ///< one or two; none for "OK" alone
  bool showClose = false;            ///< with a close button, which answers −1
  bool autoClose = true;             ///< it goes when it is answered
};

/// Lets the player read or confirm something. `UIManager::ShowMessageBox` opens one.
class KXMessageBox : public Component {
  COMPONENT_CLASS(KXMessageBox);

 public:
  /// Buttons without a name are left out. With `autoClose` the box goes when one is pressed.
  void Init(KXMessageBoxDelegate onClose, bool showClose, Any userData, const std::string& title,
            const std::string& msg, const std::string& btName1, const std::string& btName2, bool autoClose);
  /// Adds a line.
  void AppendMsg(const std::string& msg) { _lbMsg->SetText(_lbMsg->Text() + "\n" + msg); }

  void OnButton1() { CloseDlgInner(0); }
  void OnButton2() { CloseDlgInner(1); }
  void OnButtonClose() { CloseDlgInner(-1); }
  void Close() { CloseDlgInner(-1); }

 private:
  void CloseDlgInner(int btIndex);

  Ref<Object> _btClose, _btn1, _btn2;
  Ref<Label> _lbMsg, _lbTitle;
  Any _userData;
  KXMessageBoxDelegate _onClose;
  bool _autoClose = true;
};

/// Names a button of a box; one without a name is left out.
void SetButtonName(const Ref<Object>& button, const std::string& name);

}  // namespace kx
