/*
 * Offers recovery by mail or contact with support to a player who has forgotten a password. The
 * callbacks from Init are handed on to the mail form, or the first is called when the player
 * closes this panel.
 */
#include "account/official/panelOfficialGetbackPassword.hpp"

#include "analytics/HelpManager.hpp"
#include "analytics/Monitor.hpp"

namespace kx {

COMPONENT(panelOfficialGetbackPassword) {
  Bind<&Self::OnMailClicked, &Self::OnKeFuClicked, &Self::OnCloseClicked>(type);
}

void panelOfficialGetbackPassword::Init(Callback<> closeFunc, OfficialManager::MailCallback onRecovered) {
  _closeFunc = std::move(closeFunc);
  _onRecovered = std::move(onRecovered);
}

void panelOfficialGetbackPassword::OnMailClicked() {
  // _closeFunc isn't called here: the mail form takes it over, so the caller isn't told that the
  // player is back while recovery goes on.
  OfficialManager::OpenMailRegister(OfficialUIType::Recover, _closeFunc, _onRecovered);
  ClosePopup(this);
}

void panelOfficialGetbackPassword::OnKeFuClicked() {
  // Leaves the panel open, so the player can still choose the mail way afterwards.
  HelpManager::ShowContactUs();
  Monitor::ClickContact();
}

void panelOfficialGetbackPassword::OnCloseClicked() {
  ClosePopup(this);
  _closeFunc();
}

}  // namespace kx
