#pragma once

#include "ui/boxes/KXMessageBox.hpp"

namespace kx {

/// A message box that the player can switch off until he signs in anew.
class panelMessageBoxGroup : public BoxWithButtons {
  COMPONENT_CLASS(panelMessageBoxGroup);

 public:
  static Ref<Object> ShowMessageBox(KXMessageBoxDelegate onClose, Any userData, const std::string& title,
                                    const std::string& msg, const std::string& btName1, const std::string& btName2);
  static void ShowAttackRemoveProtectMsgBox(Callback<> attackFunc);

  void Init(KXMessageBoxDelegate onClose, Any userData, const std::string& title, const std::string& msg,
            const std::string& btName1, const std::string& btName2);

 private:
  void CloseDlgInner(int btIndex) override;

  Ref<Toggle> _toggle;
  Any _userData;
  KXMessageBoxDelegate _onClose;
};

}  // namespace kx
