/*
 * Asks a question with a toggle that can spare the player the same question later.
 * ShowAttackRemoveProtectMsgBox looks at the flag in PlayerManager: if it is off, the attack goes
 * ahead at once, otherwise a box opens. CloseDlgInner gets the index of the pressed button, passes
 * it to the callback with the user data, closes the box and, for button 0, stores the toggle's
 * state in that flag.
 */
#include "ui/boxes/panelMessageBoxGroup.hpp"

#include "battlefield/command/CommandManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(panelMessageBoxGroup) {
  type.Extends<BoxWithButtons>();
  Bind<&Self::_toggle>(type);
}

Ref<Object> panelMessageBoxGroup::ShowMessageBox(KXMessageBoxDelegate onClose, Any userData, const std::string& title,
                                                 const std::string& msg, const std::string& btName1,
                                                 const std::string& btName2) {
  const auto box = OpenPopup<panelMessageBoxGroup>({.isDimming = false});
  box->Init(std::move(onClose), std::move(userData), title, msg, btName1, btName2);
  return &box->GetObject();
}

void panelMessageBoxGroup::Init(KXMessageBoxDelegate onClose, Any userData, const std::string& title,
                                const std::string& msg, const std::string& btName1, const std::string& btName2) {
  _onClose = std::move(onClose);
  _userData = std::move(userData);
  Fill(title, msg, btName1, btName2);
}

void panelMessageBoxGroup::CloseDlgInner(int btIndex) {
  // Both the handle and the toggle's state are taken before the callback runs, since it may do
  // away with the box.
  const Ref<Component> self = this;
  const bool isAskedAgain = !_toggle->IsOn();
  if (_onClose) Guard("message box", [&] { _onClose(_userData, btIndex); });
  ClosePopup(self);
  // A player who cancels has not decided for the next time.
  if (btIndex == 0) PlayerManager::_showAttackRemoveProtect = isAskedAgain;
}

void UIManager::ShowAttackRemoveProtectMsgBox(Callback<> attackFunc) {
  panelMessageBoxGroup::ShowAttackRemoveProtectMsgBox(std::move(attackFunc));
}

void panelMessageBoxGroup::ShowAttackRemoveProtectMsgBox(Callback<> attackFunc) {
  // Here the function runs directly, before this call returns; otherwise it waits for the answer.
  if (!PlayerManager::_showAttackRemoveProtect) {
    if (attackFunc) attackFunc();
    return;
  }
  // Button 0 attacks. Any other button calls off the pending order, provided that a CommandManager
  // exists by then. The function is captured by copy, because the answer comes after this call has
  // returned.
  const auto answer = [attackFunc](const Any&, int button) {
    if (button == 0 && attackFunc) attackFunc();
    if (const auto commands = CommandManager::Instance(); commands && button != 0) commands->CallOffOrder();
  };
  ShowMessageBox({nullptr, answer}, {}, Localization::Get("LoginNotShow_Title"),
                 Localization::Get("RemoveProtect_Content"), Localization::Get("LoginNotShow_Sure"),
                 Localization::Get("LoginNotShow_Cancer"));
}

}  // namespace kx
