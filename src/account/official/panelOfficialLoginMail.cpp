/*
 * Takes a mail address and a password, checks that both are filled in and hands them to the
 * manager, whose success comes back through OnSignedIn. The buttons for registering and for a
 * forgotten password set this panel aside and open another one with two callbacks: one for coming
 * back, one that fills in the address and password just set.
 */
#include "account/official/panelOfficialLoginMail.hpp"

#include "account/official/panelOfficialGetbackPassword.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {

COMPONENT(panelOfficialLoginMail) {
  Bind<&Self::_mail, &Self::_passwordInput, &Self::OnLoginClicked, &Self::OnRegisterClicked, &Self::OnForgetClicked,
       &Self::OnCloseClicked>(type);
}

void panelOfficialLoginMail::Start() {
  // The callback receives the whole saved entry, so the password that belongs to a name can be put
  // into its own input.
  _mail->Init(OfficialLoginType::Mail,
              {this, [this](const SavedSignIns::Entry& entry) { _passwordInput->SetText(entry.password); }});
}

void panelOfficialLoginMail::OnLoginClicked() {
  // OnSignedIn comes later and must remember what was sent, not what the inputs hold by then.
  _sent = {Typed(_mail->Input()), _passwordInput->Text()};
  if (!IsFilled(_sent.name, "LOGIN_MailBoxRegister_txt1") || !IsFilled(_sent.password, "LOGIN_MailBoxRegister_txt2"))
    return;
  OfficialManager::Instance()->SignIn(OfficialLoginType::Mail, _sent.name, _sent.password);
  // With the debug login on, the panel does not wait for the answer.
  if (GameLobbyManager::ShowDebugLogin()) ClosePopup(this);
}

void panelOfficialLoginMail::OnSignedIn() {
  SavedSignIns::Remember(OfficialLoginType::Mail, _sent);
  ClosePopup(this);
}

void panelOfficialLoginMail::OnRegisterClicked() {
  StepAside();
  OfficialManager::OpenMailRegister(OfficialUIType::Common, {this, &Self::SetObjActive},
                                    {this, &Self::BackFromRegisterSuc});
}

void panelOfficialLoginMail::OnForgetClicked() {
  StepAside();
  Open<panelOfficialGetbackPassword>()->Init({this, &Self::SetObjActive}, {this, &Self::BackFromRegisterSuc});
}

void panelOfficialLoginMail::BackFromRegisterSuc(const std::string& mail, const std::string& password) {
  _mail->Input()->SetText(mail);
  _passwordInput->SetText(password);
}

void panelOfficialLoginMail::OnCloseClicked() {
  ClosePopup(this);
  OfficialManager::Instance()->OpenOfficialLoginSelect(true);
}

}  // namespace kx
