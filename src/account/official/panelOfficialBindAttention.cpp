#include "account/official/panelOfficialBindAttention.hpp"

namespace kx {

COMPONENT(panelOfficialBindAttention) { Bind<&Self::OnBindClicked, &Self::OnNotBindClicked>(type); }

void panelOfficialBindAttention::Start() {
  OfficialManager::OnBindState.Add(this, &Self::RecvBind);
  OfficialManager::Instance()->SendCheckBind();
}

/// He has linked it, and the answer was lost: he is no guest any more.
void panelOfficialBindAttention::RecvBind() {
  if (!OfficialManager::Instance()->HasBindMail() && !OfficialManager::Instance()->HasBindPhone()) return;
  ClosePopup(this);
  OfficialManager::Instance()->OpenOfficialLoginSelect(true);
}

void panelOfficialBindAttention::OnBindClicked() {
  ClosePopup(this);
  OfficialManager::OpenLoginPhone(OfficialUIType::Bind);
}

void panelOfficialBindAttention::OnNotBindClicked() {
  ClosePopup(this);
  OfficialManager::Instance()->SignIn(OfficialLoginType::Guest, "", "");
}

}  // namespace kx
