/*
 * Runs one form, with an address, a password typed twice, a mailed code and an agreement, for
 * registering, for binding before a sign-in or in the lobby, and for recovering a password. Init
 * has to come first, as it sets the texts, the purpose of the code and both callbacks. The confirm
 * button passes through CheckForm to the manager, and RecvRegister then closes the panel and goes
 * on by type.
 */
#include "account/official/panelOfficialMailRegister.hpp"

#include "account/official/panelOfficialUserAgreement.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(panelOfficialMailRegister) {
  Bind<&Self::_mailInput, &Self::_secretInput, &Self::_ensureSecretInput, &Self::_code, &Self::_title,
       &Self::_sureButtonLabel, &Self::_readToggle, &Self::_agreement, &Self::_lobbyBlack, &Self::OnGetYZMClicked,
       &Self::OnReadClicked, &Self::OnRegisterClicked, &Self::OnCloseClicked>(type);
}

void panelOfficialMailRegister::Init(OfficialUIType type, Callback<> closeFunc,
                                     OfficialManager::MailCallback registerSucFunc) {
  // The title and the button, by type.
  static constexpr std::pair<const char*, const char*> TEXTS[] = {
      {"LOGIN_REGISTER_TITLE", "LOGIN_MailBoxRegister_btn2"},
      {"panelOfficialMailRegister", "LOGIN_MailBoxBind_btn2"},
      {"panelOfficialMailRegister", "BIND_BTN_txt3"},
      {"LOGIN_RECOVER_TITLE", "LOGIN_RECOVER_SAVE"}};
  _uiType = type;
  _closeFunc = std::move(closeFunc);
  _registerSucFunc = std::move(registerSucFunc);
  // The type's number is the row, so the rows must keep the order of the enum: the type with value
  // 0 gets the first pair. A new type without a row would read past the end.
  const auto [title, button] = TEXTS[static_cast<size_t>(type)];
  GameUtils::SetLabelTextById(_title, title);
  GameUtils::SetLabelTextById(_sureButtonLabel, button);
  _lobbyBlack->SetActive(type == OfficialUIType::LobbyBind);
  const bool recovers = type == OfficialUIType::Recover;
  _agreement->SetActive(!recovers);
  // The purpose of the code is fixed here, so that OnGetYZMClicked needs to pass only the address.
  _code->Init(GetYZMType::Mail, recovers ? GetYZMFunction::GetbackPassword : GetYZMFunction::Validate);
  if (type == OfficialUIType::LobbyBind) OfficialManager::OnBindState.Add(this, &Self::CloseOnceBound);
}

void panelOfficialMailRegister::OnGetYZMClicked() {
  if (const std::string mail = Typed(_mailInput); IsFilled(mail, "LOGIN_MailBoxRegister_txt1")) _code->Send(mail);
}

void panelOfficialMailRegister::OnReadClicked() {
  Open<panelOfficialUserAgreement>()->Init(panelOfficialUserAgreement::Common);
}

// Checks one field after another and stops at the first that fails, so a later problem shows only
// once the earlier ones are solved. The helper reports and returns false, which lets it stand
// behind the || at the end: it runs only if the toggle is off.
bool panelOfficialMailRegister::CheckForm() const {
  const auto refuse = [](const char* key) {
    UIManager::ShowErrorMessage(Localization::Get(key));
    return false;
  };
  if (!IsFilled(Typed(_mailInput), "LOGIN_MailBoxRegister_txt1")) return false;
  if (!IsFilled(_secretInput->Text(), "LOGIN_MailBoxRegister_txt2")) return false;
  if (_secretInput->Text() != _ensureSecretInput->Text()) return refuse("LOGIN_MailBoxRegister_alert5");
  if (!IsFilled(_code->Code(), "LOGIN_MailBoxRegister_txt4")) return false;
  return _readToggle->IsOn() || refuse("LOGIN_MailBoxRegister_alert8");
}

void panelOfficialMailRegister::OnRegisterClicked() {
  if (!CheckForm()) return;
  const std::string mail = Typed(_mailInput), password = _secretInput->Text();
  // Only a bind in the lobby names the user that the address is for; the other types send 0.
  const int32_t userId = _uiType == OfficialUIType::LobbyBind ? GameLobbyManager::EnterBattleData.userId : 0;
  // The callback holds copies of the address and password, so RecvRegister passes on what was sent
  // even if the inputs have changed since.
  OfficialManager::Instance()->SendMailRegister(mail, password, _code->Code(), userId,
                                                {this, [this, mail, password] { RecvRegister(mail, password); }});
}

void panelOfficialMailRegister::RecvRegister(const std::string& mail, const std::string& password) {
  ClosePopup(this);
  // A lobby bind only stores the new pair for the next automatic sign-in, and a bind before the
  // sign-in uses it at once. Registering and recovering return to the panel that opened this one.
  if (_uiType == OfficialUIType::LobbyBind) {
    OfficialManager::Instance()->SaveAutoLogin({OfficialLoginType::Mail, mail, password});
  } else if (_uiType == OfficialUIType::Bind) {
    OfficialManager::Instance()->SignIn(OfficialLoginType::Mail, mail, password);
  } else {
    _closeFunc();
  }
  // Runs for each type, and after _closeFunc, so the panel that was set aside has been called back
  // before its inputs are filled.
  _registerSucFunc(mail, password);
}

/// The answer that would have said so was lost.
void panelOfficialMailRegister::CloseOnceBound() {
  if (OfficialManager::Instance()->HasBindMail()) ClosePopup(this);
}

void panelOfficialMailRegister::OnCloseClicked() {
  ClosePopup(this);
  _closeFunc();
}

}  // namespace kx
