/*
 * Declares a message box with a toggle, two buttons and a delegate for its end. Both buttons and
 * both ways of closing lead to CloseDlgInner, with 0 or 1 for the buttons and -1 for closing
 * without a choice.
 */
#pragma once

#include "ui/KXMessageBox.hpp"

namespace kx {

/// A message box that the player can switch off until he signs in anew.
class panelMessageBoxGroup : public Component {
  COMPONENT_CLASS(panelMessageBoxGroup);

 public:
  static Ref<Object> ShowMessageBox(KXMessageBoxDelegate onClose, Any userData, const std::string& title,
                                    const std::string& msg, const std::string& btName1, const std::string& btName2);
  static void ShowAttackRemoveProtectMsgBox(Callback<> attackFunc);

  void Init(KXMessageBoxDelegate onClose, Any userData, const std::string& title, const std::string& msg,
            const std::string& btName1, const std::string& btName2);
  // Adds a line to whatever the label shows at that moment, so repeated calls pile up.
  void AppendMsg(const std::string& msg) { _lbMsg->SetText(_lbMsg->Text() + "\n" + msg); }

  void OnButton1() { CloseDlgInner(0); }
  void OnButton2() { CloseDlgInner(1); }
  void OnButtonClose() { CloseDlgInner(-1); }
  void Close() { CloseDlgInner(-1); }

 private:
  void CloseDlgInner(int btIndex);

  Ref<Object> _btn1, _btn2;
  Ref<Label> _lbMsg, _lbTitle;
  Ref<Toggle> _toggle;
  Any _userData;
  KXMessageBoxDelegate _onClose;
};

}  // namespace kx
