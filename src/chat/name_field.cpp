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

void TypeAgain(const Ref<TextInput>& field) {
  if (UIManager::TopPopup() == UIManager::PopupAround(field->GetObject())) field->SetFocus(true);
}

}  // namespace kx
