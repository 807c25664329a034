/*
 * Offers sign-in as a guest, by mail or by phone, marks the recommended ways and closes itself
 * before it goes on with the choice. The bind state, asked for at the start, decides whether the
 * guest button stays enabled.
 */
#include "account/official/panelOfficialLoginSelect.hpp"

namespace kx {

COMPONENT(panelOfficialLoginSelect) {
  Bind<&Self::_fastBtn, &Self::_FastTjObj, &Self::_MailTjObj, &Self::_PhoneTjObj, &Self::_boundNote,
       &Self::OnFastClicked, &Self::OnMailClicked, &Self::OnPhoneClicked>(type);
}

void panelOfficialLoginSelect::Start() {
  const auto recommended = OfficialManager::GetTuijianLoginSelect();
  for (const auto& [marker, word] : {std::pair{_FastTjObj, "fast"}, {_MailTjObj, "mail"}, {_PhoneTjObj, "phone"}}) {
    marker->SetActive(std::ranges::count(recommended, word) > 0);
  }
  // Subscribes before asking, so the answer cannot arrive unheard.
  OfficialManager::OnBindState.Add(this, &Self::RecvBind);
  OfficialManager::Instance()->SendCheckBind();
}

void panelOfficialLoginSelect::RecvBind() {
  _hasBind = OfficialManager::Instance()->HasBindMail() || OfficialManager::Instance()->HasBindPhone();
  _fastBtn->SetEnabled(!_hasBind);
  _boundNote->SetActive(_hasBind);
}

void panelOfficialLoginSelect::OnFastClicked() {
  // Without either of these the player gets the notice about binding instead of a sign-in.
  // _hasBind starts as true, so a click before the answer signs in without that notice.
  const bool goesOn = SavedSignIns::GetIsFirtGuest() || _hasBind;
  ClosePopup(this);
  if (!goesOn) return OfficialManager::OpenBindAttention();
  OfficialManager::Instance()->SignIn(OfficialLoginType::Guest, "", "");
}

void panelOfficialLoginSelect::OnMailClicked() {
  ClosePopup(this);
  OfficialManager::OpenLoginMail();
}

void panelOfficialLoginSelect::OnPhoneClicked() {
  ClosePopup(this);
  OfficialManager::OpenLoginPhone(OfficialUIType::Common);
}

}  // namespace kx
