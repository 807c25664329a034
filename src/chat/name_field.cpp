/*
 * Keeps a name field usable: one function cleans a bad name in place and hands back the cursor,
 * the other waits, as a task run by the field, until its own popup is on top.
 */
#include "chat/name_field.hpp"

#include "chat/ForbidenPhaseManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

bool HoldsName(const Ref<TextInput>& field) {
  const std::string name = field->Text();
  if (!name.empty() && !ForbidenPhaseManager::CheckHasForbidenPhase(name, true)) return true;
  field->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));
  field->SetFocus(true);
  return false;
}

static Task FocusOnceOnTop(Ref<TextInput> field) {
  const auto isOnTop = [&] { return UIManager::TopPopup() == UIManager::PopupAround(field->GetObject()); };
  if (!isOnTop()) co_await Until(isOnTop);
  field->SetFocus(true);
}

void TypeAgain(const Ref<TextInput>& field) { field->Run(FocusOnceOnTop(field)); }

}  // namespace kx
