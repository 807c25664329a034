/*
 * Fills the version label once at start, then waits for the sign-in reply: an authCode of 0
 * destroys the whole object, while any other code leaves it on screen for the next try.
 */
#include "account/official/panelOfficialInfomations.hpp"

#include "app/CommonConfig.hpp"
#include "app/session/SocketWorker.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(panelOfficialInfomations) { Bind<&Self::_version>(type); }

void panelOfficialInfomations::Start() {
  _version->SetText(Format(Localization::Get("LOGIN_Version_view"), CommonConfig::Instance().DisplayVersion()));
  SocketWorker::AddProtListener<protocol::auth::AuthRep>(this, &Self::OnAuthRep);
}

void panelOfficialInfomations::OnAuthRep(const protocol::auth::AuthRep::Data& reply) {
  if (reply.authCode == 0) GetObject().Destroy();
}

}  // namespace kx
