// The part of the panel manager that opens boxes.

#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

Ref<Object> UIManager::ShowMessageBox(KXMessageBoxDelegate onClose, bool showClose, Any userData,
                                      const std::string& title, const std::string& msg, const std::string& btName1,
                                      const std::string& btName2, bool autoClose) {
  UIManager& self = *Instance();
  // While the connection error is showing, no message box opens: the caller gets an empty
  // reference, and onClose is not called.
  if (self._showingConnectionError) return {};
  const auto box = AddPopupPanel(self._anchorCenter, {}, "panelMessageBoxSimple", false);
  self.panelMessageBox = box;
  box->Get<KXMessageBox>()->Init(std::move(onClose), showClose, std::move(userData), title, msg, btName1, btName2,
                                 autoClose);
  return box;
}

Ref<Object> UIManager::ShowMessageBox(Ref<Component> owner, const MessageBoxText& box,
                                      std::function<void(int)> onClose) {
  // A missing second button becomes an empty name, which hides that button.
  const auto name = [&](size_t i) { return i < box.buttons.size() ? box.buttons[i] : std::string(); };
  const std::string first = box.buttons.empty() ? Localization::Get("OK") : name(0);
  // Whether an owner was given is noted now, because by the time of the answer an empty reference
  // could also mean that the owner is gone. Without an owner the answer is passed on in any case,
  // with one only while it still exists.
  const bool isOwned = static_cast<bool>(owner);
  const auto answer = [=](const Any&, int button) {
    if (onClose && (!isOwned || owner)) onClose(button);
  };
  return ShowMessageBox(answer, box.showClose, {}, box.title, box.text, first, name(1), box.autoClose);
}

}  // namespace kx
