/*
 * Starts a sign-in with the game's own accounts by keeping the caller's callback and opening the
 * panels; RecvPhoneLogin later passes the player's choice to that callback.
 */
#include "account/official/OfficialAccountChannel.hpp"

#include "account/official/OfficialManager.hpp"
#include "analytics/Monitor.hpp"

namespace kx {

COMPONENT(OfficialAccountChannel) {}

void OfficialAccountChannel::Login(const SignInCallback& callback) {
  // Stored before anything opens, because a remembered sign-in can reach RecvPhoneLogin while
  // OpenOfficialLoginSelect is still running.
  _loginCallback = callback;
  Monitor::BeginLogin("Official");
  OfficialManager::OpenInformations();
  OfficialManager::Instance()->OpenOfficialLoginSelect(false);
}

}  // namespace kx
