/*
 * Collects a phone number and the code sent to it, then signs in, binds and signs in, or only
 * binds, depending on the type. SetUIType has to run before the panel is used, since it sets up
 * both fields as well as the texts. Submit chooses the request by the same type, and OnSignedIn
 * stores the number and closes the panel.
 */
#include "account/official/panelOfficialLoginPhone.hpp"

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {

COMPONENT(panelOfficialLoginPhone) {
  Bind<&Self::_phone, &Self::_code, &Self::_title, &Self::_sureButtonLabel, &Self::_lobbyBlack, &Self::OnGetYZMClicked,
       &Self::OnRegisterClicked, &Self::OnCloseClicked>(type);
}

void panelOfficialLoginPhone::SetUIType(OfficialUIType type) {
  using enum OfficialUIType;
  _uiType = type;
  GameUtils::SetLabelTextById(_title, type == Common ? "LOGIN_PHONE_TITLE" : "LOGIN_PHONE_BIND_TITLE");
  GameUtils::SetLabelTextById(_sureButtonLabel, type == LobbyBind ? "BIND_BTN_txt3"
                                                : type == Bind    ? "LOGIN_MailBoxBind_btn2"
                                                                  : "LOGIN_Path3_btn");
  _lobbyBlack->SetActive(type == LobbyBind);
  _phone->Init(OfficialLoginType::Phone);
  _code->Init(GetYZMType::Phone);
  if (type == LobbyBind) OfficialManager::OnBindState.Add(this, &Self::CloseOnceBound);
}

void panelOfficialLoginPhone::OnGetYZMClicked() {
  if (const std::string phone = Typed(_phone->Input()); IsFilled(phone, "LOGIN_PHONE_NUMBER")) _code->Send(phone);
}

void panelOfficialLoginPhone::OnRegisterClicked() {
  // Submit and OnSignedIn both read this copy, so typing while the request is under way changes
  // neither what is sent nor what is remembered.
  _curPhone = Typed(_phone->Input());
  if (!IsFilled(_curPhone, "LOGIN_PHONE_NUMBER") || !IsFilled(_code->Code(), "LOGIN_MailBoxRegister_txt4")) return;
  Submit(_code->Code());
  if (GameLobbyManager::ShowDebugLogin() && OfficialManager::IsSigningIn()) ClosePopup(this);
}

void panelOfficialLoginPhone::Submit(const std::string& code) {
  const auto manager = OfficialManager::Instance();
  // Captures the manager and copies of the texts instead of the panel, because after a bind it
  // runs only when the reply has come.
  const auto signIn = [manager, phone = _curPhone, code] { manager->SignIn(OfficialLoginType::Phone, phone, code); };
  switch (_uiType) {
    case OfficialUIType::Bind:
      return manager->SendYoukePhoneBind(_curPhone, {nullptr, signIn});
    case OfficialUIType::LobbyBind:
      // No sign-in follows a bind made in the lobby. OnSignedIn is the callback itself, so the
      // number is remembered just as after a sign-in.
      return manager->SendPhoneBind(_curPhone, code, {this, &Self::OnSignedIn});
    default:
      return signIn();
  }
}

void panelOfficialLoginPhone::OnSignedIn() {
  // The password stays empty, as a phone signs in with a code that is sent to it.
  SavedSignIns::Remember(OfficialLoginType::Phone, {_curPhone, ""});
  ClosePopup(this);
}

/// The answer that would have said so was lost.
void panelOfficialLoginPhone::CloseOnceBound() {
  if (OfficialManager::Instance()->HasBindPhone()) ClosePopup(this);
}

void panelOfficialLoginPhone::OnCloseClicked() {
  // Copied first, so that no member is read after ClosePopup. A lobby bind matches neither case
  // below and simply closes.
  const OfficialUIType type = _uiType;
  ClosePopup(this);
  if (type == OfficialUIType::Common) OfficialManager::Instance()->OpenOfficialLoginSelect(true);
  if (type == OfficialUIType::Bind) OfficialManager::OpenBindAttention();
}

}  // namespace kx
