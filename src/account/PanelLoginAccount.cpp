/*
 * Fills the sign-in window and hands the player's choice to AccountManager. The device and the
 * channel buttons answer through OnSignIn, which goes on only after a success, while a typed name
 * and password go straight to RequestAuthReq. Wake fills the fields from stored preferences, which
 * SendLogin writes.
 */
#include "account/PanelLoginAccount.hpp"

#include "account/AccountManager.hpp"
#include "account/SecretPreference.hpp"
#include "app/Preference.hpp"
#include "app/Utility.hpp"
#include "app/scenes/Logo.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

const Preference<std::string> lastAccountName{"LastAccountName"};
const Preference<bool> isPasswordSaved{"K38_SAVE_PWD"};
const SecretPreference savedPassword{"K38_PASSWORD"};

}  // namespace

COMPONENT(PanelLoginAccount) {
  Bind<&Self::_panelRoot, &Self::_panelAccount, &Self::_gamecenter, &Self::_lbVersion, &Self::_lbMessage,
       &Self::_userName, &Self::_passWord, &Self::_tgSavePwd, &Self::OnTourisClick, &Self::OnGameCenterClick,
       &Self::SendLogin, &Self::OnRegister>(type);
}

void PanelLoginAccount::Wake() {
  _lbVersion->SetText(Utility::GetDisplayVersion());
  const bool isForDevelopers = GameLobbyManager::ShowDebugLogin();
  // Exactly one of the two roots is switched on, as both follow the same flag.
  _panelRoot->SetActive(isForDevelopers);
  _panelAccount->SetActive(!isForDevelopers);
  _gamecenter->SetActive(AccountManager::Instance()->HasChannel());
  _userName->SetText(lastAccountName);
  _tgSavePwd->isStartingOn = isPasswordSaved;
  _passWord->SetText(savedPassword.Get());
}

void PanelLoginAccount::OnTourisClick() {
  AccountManager::Instance()->DeviceLogin({this, &PanelLoginAccount::OnSignIn});
}

void PanelLoginAccount::OnGameCenterClick() { AccountManager::Instance()->Login({this, &PanelLoginAccount::OnSignIn}); }

/// The channel tells the player of a failure, and he can try again.
void PanelLoginAccount::OnSignIn(bool isSuccess, const std::string& nickName, const std::string& account) {
  if (isSuccess) AccountManager::Instance()->LoginCallback(true, nickName, account);
}

void PanelLoginAccount::SendLogin() {
  const std::string& name = _userName->Text();
  const std::string& password = _passWord->Text();
  // Nothing is stored before this check, so an incomplete entry leaves the remembered name and
  // password as they were.
  if (name.empty() || password.empty()) return _lbMessage->SetText(Localization::Get("LOGIN_EMAL_NULL_ERROR"));
  lastAccountName = name;
  isPasswordSaved = _tgSavePwd->IsOn();
  // With the box unticked an empty text is stored, which wipes a password saved earlier.
  savedPassword.Set(_tgSavePwd->IsOn() ? password : "");
  // The id stays empty because this sign-in goes by name and password.
  AccountManager::Instance()->RequestAuthReq(name, password, "");
}

/// What was typed belongs to another account than the one that he is about to make.
void PanelLoginAccount::OnRegister() {
  World::Current().Service<Device>().OpenUrl(Logo::ForumUrl);
  // Only the fields in the window are emptied; the stored name and password stay until SendLogin
  // writes them again.
  for (const auto& input : {_userName, _passWord}) input->SetText("");
  _lbMessage->SetText("");
}

}  // namespace kx
