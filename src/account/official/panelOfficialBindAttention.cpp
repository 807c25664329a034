#include "account/official/panelOfficialBindAttention.hpp"

namespace kx {

COMPONENT(panelOfficialBindAttention) { Bind<&Self::OnBindClicked, &Self::OnNotBindClicked>(type); }

void panelOfficialBindAttention::OnBindClicked() {
  ClosePopup(this);
  OfficialManager::OpenLoginPhone(OfficialUIType::Bind);
}

void panelOfficialBindAttention::OnNotBindClicked() {
  ClosePopup(this);
  OfficialManager::Instance()->SignIn(OfficialLoginType::Guest, "", "");
}

}  // namespace kx
