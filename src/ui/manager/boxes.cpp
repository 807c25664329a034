// The part of the panel manager that opens boxes.

#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

// While a connection error is shown, no box opens: the result is empty and onClose is dropped
// without a call. Callers that wait for an answer must check for that.
Ref<Object> UIManager::ShowMessageBox(KXMessageBoxDelegate onClose, bool showClose, Any userData,
                                      const std::string& title, const std::string& msg, const std::string& btName1,
                                      const std::string& btName2, bool autoClose) {
  UIManager& self = *Instance();
  if (self._showingConnectionError) return {};
  const auto box = AddPopupPanel(self._anchorCenter, {}, "panelMessageBoxSimple", false);
  self.panelMessageBox = box;
  box->Get<KXMessageBox>()->Init(std::move(onClose), showClose, std::move(userData), title, msg, btName1, btName2,
                                 autoClose);
  return box;
}

Ref<Object> UIManager::ShowMessageBox(const MessageBoxText& box, Callback<int> onClose) {
  // Buttons that aren't given get an empty name, so a box with one button passes an empty second
  // name.
  const auto name = [&](size_t i) { return i < box.buttons.size() ? box.buttons[i] : std::string(); };
  const std::string first = box.buttons.empty() ? Localization::Get("OK") : name(0);
  const std::string title = box.title.empty() ? Localization::Get("NOTE") : box.title;
  // The delegate's first argument, the user data, is dropped here; onClose gets only the number of
  // the button.
  return ShowMessageBox({nullptr, [onClose](const Any&, int button) { onClose(button); }}, box.showClose, {}, title,
                        box.text, first, name(1), box.autoClose);
}

Ref<Object> UIManager::Confirm(const std::string& text, Callback<> onYes, const std::string& title) {
  return Confirm({.title = title, .text = text}, std::move(onYes));
}

// Only button 0 calls onYes; every other way to close does nothing. With buttons of the caller's
// own, the first one is therefore the yes.
Ref<Object> UIManager::Confirm(MessageBoxText box, Callback<> onYes) {
  if (box.buttons.empty()) box.buttons = {Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO")};
  return ShowMessageBox(box, {nullptr, [onYes](int button) {
                                if (button == 0) onYes();
                              }});
}

}  // namespace kx
