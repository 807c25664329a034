/*
 * Lets the user pick a badge and saves it on the server. Init must come first, as it fills the row
 * of badges and stores the callback that a successful save calls before the window closes.
 */
#include "alliance/manage/PanelChangeBadge.hpp"

#include "alliance/membership.hpp"
#include "alliance/widgets/BadgeRow.hpp"
#include "analytics/Monitor.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelChangeBadge) { Bind<&Self::_badges, &Self::OnSaveChange, &Self::OnCloseBtnClick>(type); }

void PanelChangeBadge::Init(int32_t gangLevel, const std::string& selectBadge, BadgeChanged callback,
                            const List<Text>& extraGangBadge) {
  _badgeChanged = std::move(callback);
  _badges->Show(gangLevel, selectBadge, extraGangBadge);
}

void PanelChangeBadge::OnSaveChange() {
  if (_badges->IsLocked()) return ErrCodeManager::ShowServerError(BadgeRow::LOCKED_ERROR);
  // Copied so that the callback gets the badge that was sent, even if another one is chosen before
  // the reply.
  const std::string badge = _badges->Chosen();
  Request<LobbyChangeBadgeReq, LobbyChangeBadgeRep>(this, {.badge = badge})
      .Then([this, badge](const LobbyChangeBadgeRep::Data&) {
        _badgeChanged(badge);
        // The role info is renewed only where a lobby manager exists.
        if (GameLobbyManager::Instance()) GameLobbyManager::RequestSynRoleInfo();
        OnCloseBtnClick();
      })
      .Else(FollowGangRefusal);
  Monitor::ChangeGangBadge(badge);
}

void PanelChangeBadge::OnCloseBtnClick() { ClosePopup(this); }

}  // namespace kx
