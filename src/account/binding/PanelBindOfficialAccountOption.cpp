/*
 * Shows the signed-in account's role card, honours and bound mail address and phone, and opens the
 * forms that bind a missing one. UpdateView fills the page from role data, and its first call also
 * asks the service what is bound. The answer goes to OfficialManager, which stores it and raises
 * OnBindState, and ShowBindState then redraws from the manager's copy. No binding is kept here, so
 * the page shows what the manager last heard.
 */
#include "account/binding/PanelBindOfficialAccountOption.hpp"

#include "account/binding/PanelBindAccountOption.hpp"
#include "account/official/OfficialManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(PanelBindOfficialAccountOption) {
  Bind<&Self::_NotBindObj, &Self::_BindedObj, &Self::_BindedMailNotBind, &Self::_BindedPhoneNotBind,
       &Self::_BindedMailLabel, &Self::_BindedPhoneLabel, &Self::_NameLabel, &Self::_userID, &Self::_card,
       &Self::_hornor, &Self::OnMailBindClicked, &Self::OnPhoneBindClicked, &Self::OnChangeAccountClicked>(type);
}

void PanelBindOfficialAccountOption::Wake() {
  // A service answer raises OnBindState and a mail registration raises OnRegister. A phone binding
  // raises neither by itself, so its reply is listened for directly.
  OfficialManager::OnBindState.Add(this, &Self::ShowBindState);
  OfficialManager::OnRegister.Add(this, &Self::ShowBindState);
  SocketWorker::AddProtListener<protocol::auth::PhoneBindRep>(this, &Self::OnLobbyBind);
}

void PanelBindOfficialAccountOption::UpdateView(const lobby::protocol::role::LobbyRoleInfoRep::Data& roleData) {
  // The exchange returns the old flag, so only the first update sends the request. ShowBindState
  // below draws what is known so far and runs again when the answer comes.
  if (!std::exchange(_isInit, true)) OfficialManager::Instance()->SendCheckBindEx();
  _userID->SetText(Format("ID {0}", GameLobbyManager::EnterBattleData.userId));
  _NameLabel->SetText(GameLobbyManager::RoleData.roleName.Verbatim());
  _card->Show(roleData);
  _hornor->UpdateView(roleData.honorInfo, roleData.activeMedalList, false);
  ShowBindState();
}

void PanelBindOfficialAccountOption::ShowBindState() {
  const auto manager = OfficialManager::Instance();
  // With a mail address bound but no phone, the mail row shows the address and hides its button,
  // while the phone row shows BIND_NONE and keeps its button.
  const auto show = [](const Ref<Label>& label, const Ref<Object>& button, const std::string& bound) {
    label->SetText(bound.empty() ? Localization::Get("BIND_NONE") : Verbatim(bound));
    button->SetActive(bound.empty());
  };
  show(_BindedMailLabel, _BindedMailNotBind, manager->BindMail());
  show(_BindedPhoneLabel, _BindedPhoneNotBind, manager->BindPhone());
  const bool isBound = manager->HasBindMail() || manager->HasBindPhone();
  _BindedObj->SetActive(isBound);
  _NotBindObj->SetActive(!isBound);
  if (isBound) PanelBindAccountOption::HideHomeAccoutBtn();
}

void PanelBindOfficialAccountOption::OnLobbyBind(const protocol::auth::PhoneBindRep::Data& reply) {
  // Asking again ends in OnBindState, which redraws the page. OfficialManager stores the new phone
  // after a binding without raising that event.
  if (reply.errorCode == 0) OfficialManager::Instance()->SendCheckBindEx();
}

void PanelBindOfficialAccountOption::OnMailBindClicked() {
  OfficialManager::OpenMailRegister(OfficialUIType::LobbyBind);
}
void PanelBindOfficialAccountOption::OnPhoneBindClicked() {
  OfficialManager::OpenLoginPhone(OfficialUIType::LobbyBind);
}

void PanelBindOfficialAccountOption::OnChangeAccountClicked() {
  // This makes the next sign-in offer the choice. Without it a stored sign-in would be used again.
  OfficialManager::Instance()->ReLogin();
  AccountManager::Instance()->ReLogin();
}

}  // namespace kx
