#include "account/PanelLoginAccount.hpp"

#include "account/AccountManager.hpp"
#include "app/GameLobbyManager.hpp"
#include "app/GameUtils.hpp"
#include "app/Logo.hpp"
#include "app/Preference.hpp"
#include "app/Utility.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"

namespace kx {
namespace {

const Preference<std::string> lastAccountName{"LastAccountName"};
const Preference<bool> isPasswordSaved{"K38_SAVE_PWD"};
const Preference<std::string> savedPassword{"K38_PASSWORD"};  ///< encrypted

}  // namespace

COMPONENT(PanelLoginAccount) {
  type.Field("_panelRoot", &Self::_panelRoot);
  type.Field("_panelAccount", &Self::_panelAccount);
  type.Field("_gamecenter", &Self::_gamecenter);
  type.Field("_lbVersion", &Self::_lbVersion);
  type.Field("_lbMessage", &Self::_lbMessage);
  type.Field("_userName", &Self::_userName);
  type.Field("_passWord", &Self::_passWord);
  type.Field("_tgSavePwd", &Self::_tgSavePwd);
  type.Handler("OnTourisClick", &Self::OnTourisClick);
  type.Handler("OnGameCenterClick", &Self::OnGameCenterClick);
  type.Handler("SendLogin", &Self::SendLogin);
  type.Handler("OnRegister", &Self::OnRegister);
}

void PanelLoginAccount::Wake() {
  _lbVersion->SetText(Utility::GetDisplayVersion());
  const bool isForDevelopers = GameLobbyManager::ShowDebugLogin();
  _panelRoot->SetActive(isForDevelopers);
  _panelAccount->SetActive(!isForDevelopers);
  _gamecenter->SetActive(AccountManager::Instance()->HasChannel());
  _userName->SetText(lastAccountName);
  _tgSavePwd->isStartingOn = isPasswordSaved;
  if (savedPassword.IsSet()) {
    Guard("K38_PASSWORD", [&] { _passWord->SetText(GameUtils::Decrypt(savedPassword.Get(), GameUtils::AesKey())); });
  }
}

void PanelLoginAccount::OnTourisClick() {
  AccountManager::Instance()->DeviceLogin({this, &PanelLoginAccount::OnSignIn});
}

void PanelLoginAccount::OnGameCenterClick() {
  AccountManager::Instance()->Login({this, &PanelLoginAccount::OnSignIn});
}

/// Who fails is told so by the channel, and can try again.
void PanelLoginAccount::OnSignIn(bool isSuccess, const std::string& nickName, const std::string& account) {
  if (isSuccess) AccountManager::Instance()->LoginCallback(true, nickName, account);
}

void PanelLoginAccount::SendLogin() {
  const std::string& name = _userName->Text();
  const std::string& password = _passWord->Text();
  if (name.empty() || password.empty()) return _lbMessage->SetText(Localization::Get("LOGIN_EMAL_NULL_ERROR"));
  lastAccountName = name;
  isPasswordSaved = _tgSavePwd->IsOn();
  if (_tgSavePwd->IsOn()) {
    savedPassword = GameUtils::Encrypt(password, GameUtils::AesKey());
  } else {
    savedPassword.Remove();
  }
  AccountManager::Instance()->RequestAuthReq(name, password, "");
}

void PanelLoginAccount::OnRegister() { World::Current().Service<Device>().OpenUrl(Logo::ForumUrl); }

}  // namespace kx
