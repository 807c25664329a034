/*
 * Shows other alliances and applies to them, through the battle's messages or the lobby's. In a
 * battle the application is sent without a bound reply, and a watch on the UI manager's object
 * listens for what comes back. In the lobby a request is followed by a second one for the role's
 * figures, which decide whether the alliance's window opens or the player is told to wait.
 */
#include "alliance/GangEntryManager.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/field/join/panelGangDetail.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "alliance/join/panelLobbyGangDetail.hpp"
#include "alliance/membership.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

/// Waits in a battle for the answer to the role's application.
class GangApprovalWatch : public Component {
  COMPONENT_CLASS(GangApprovalWatch);
  using Approval = ls::protocol::gang::BattlefiedlApproveGangRes;
  using Application = ls::protocol::gang::BattlefieldJoinGangApplyRes;

 public:
  void Ask(int64_t gangId) {
    // Set before sending, so that the next application reply counts as the answer to this one.
    _isAsking = true;
    Tell<ls::protocol::gang::BattlefieldJoinGangApplyReq>({.gangId = gangId});
  }

 private:
  void Wake() override {
    SocketWorker::AddProtListener<Approval>(this, &Self::OnApproval);
    SocketWorker::AddProtListener<Application>(this, &Self::OnApplication);
  }
  /// Later ones answer other windows.
  void OnApplication(const Application::Data& reply) {
    // The exchange clears the flag with the first reply, which is what shuts out the later ones. A
    // result of 0 leaves the watch alive, because the approval is still to come.
    if (!std::exchange(_isAsking, false) || reply.result == 0) return;
    Destroy();
    ErrCodeManager::ShowServerError(reply.result);
  }
  void OnApproval(const Approval::Data& reply) {
    // An approval message ends the watch whether it grants or refuses; a new application adds a
    // new one.
    Destroy();
    if (reply.result != 0) return ErrCodeManager::ShowServerError(reply.result);
    Monitor::ApplyJoinGang();
    SetFieldGang(reply.gangId);
    PanelManageGang::Open();
  }

  bool _isAsking = false;
};
COMPONENT(GangApprovalWatch) {}

void GangEntryManager::LookOverGangInfo(int64_t gangId, bool isForceUseLobbyPanel) {
  if (!isForceUseLobbyPanel && GameUtils::IsInBattle()) return OpenPopup<panelGangDetail>()->Init(gangId);
  const auto detail = OpenPopup<panelLobbyGangDetail>();
  detail->Init(gangId);
  detail->LookForApplication();
}

void GangEntryManager::ApplyToGang(int64_t gangId) {
  if (!GameUtils::IsInBattle()) return ApplyInLobby(gangId);
  // GetOrAdd reuses a watch that still waits, so applying twice doesn't leave two of them reacting
  // to one approval.
  UIManager::Instance()->GetObject().GetOrAdd<GangApprovalWatch>()->Ask(gangId);
}

/// The reply only says that the application came in; the role's figures tell whether it is a member.
void GangEntryManager::ApplyInLobby(int64_t gangId, Callback<> onApplied) {
  using namespace lobby::protocol::gang;
  using namespace lobby::protocol::login;
  // Holds its own copy of onApplied, as it runs long after this function has returned.
  const auto follow = [onApplied](const LobbySynRoleInfoRep::Data& role) {
    onApplied();
    if (role.gangId <= 0) return UIManager::ShowErrorMessage(Localization::Get("GANG_APPLICATION_SENT"), true);
    SetRoleGang(role.gangId, role.gangName, role.gangBadge);
    PanelLobbyManageGang::Open();
  };
  const auto askForRole = [](const std::function<void(const LobbySynRoleInfoRep::Data&)>& then) {
    Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(UIManager::Instance().Get(), {}, {.isRepeated = true}).Then(then);
  };
  Request<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(UIManager::Instance().Get(), {.gangId = gangId})
      .Then([askForRole, follow](const LobbyApplyJoinGangRep::Data&) {
        Monitor::ApplyJoinGang();
        askForRole(follow);
      })
      .Else([askForRole, follow](int32_t code) {
        // Other codes are plain refusals and end here, without onApplied. Without an answer it is
        // open whether the application arrived, so the role's figures are asked for.
        if (code != NO_ANSWER) return;
        askForRole([follow](const LobbySynRoleInfoRep::Data& role) {
          // A role that is in an alliance by now goes the usual way.
          if (role.gangId > 0) return follow(role);
          Tell<LobbyGangRankReq>({});  // the application may have come in, as this list tells
        });
      });
}

}  // namespace kx
