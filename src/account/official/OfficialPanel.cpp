/*
 * Gives the sign-in popups a common ending and common input checks. Wake subscribes to the
 * authentication reply, and a successful one calls OnSignedIn, which closes the popup unless a
 * derived panel overrides it. A panel with its own Wake has to call this one too, or it won't hear
 * the reply.
 */
#include "account/official/OfficialPanel.hpp"

#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"

namespace kx {

void OfficialPanel::Wake() { SocketWorker::AddProtListener<protocol::auth::AuthRep>(this, &OfficialPanel::OnAuthRep); }

void OfficialPanel::OnAuthRep(const protocol::auth::AuthRep::Data& reply) {
  // A refusal leaves the popup open for another try.
  if (reply.authCode == 0) OnSignedIn();
}

void OfficialPanel::StepAside() { UIManager::CollapsPopupPanel(&GetObject()); }
void OfficialPanel::SetObjActive() { UIManager::RestorePopupPanel(&GetObject()); }

std::string OfficialPanel::Typed(const Ref<TextInput>& input) { return std::string(Trim(input->Text())); }

bool OfficialPanel::IsFilled(const std::string& text, std::string_view fieldKey) {
  if (!text.empty()) return true;
  UIManager::ShowErrorMessage(Format(Localization::Get("LOGIN_MailBoxRegister_alert6"), Localization::Get(fieldKey)));
  return false;
}

}  // namespace kx
