/*
 * Lists the applications to the alliance and sends the decision on each. The list is loaded anew
 * when the window is shown, when a push announces an application and after each handled decision,
 * so rows are not removed locally. Replies all arrive at one listener, which sorts them and
 * updates the list by id.
 */
#include "alliance/manage/PanelLobbyGangApproval.hpp"

#include "alliance/membership.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "analytics/Monitor.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"
#include "ui/widgets/RedPoint.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelLobbyGangApproval) {
  Bind<&Self::_view, &Self::_none, &Self::OnItemBtYesClick, &Self::OnItemBtNoClick, &Self::OnClickItem>(type);
}

void PanelLobbyGangApproval::Wake() {
  SocketWorker::AddProtListener<LobbyGangApprovalInfoRep>(this, &Self::OnLobbyGangApprovalInfoRep);
  SocketWorker::AddProtListener<LobbyGangApplyHandleRep>(this, &Self::OnLobbyGangApplyHandleRep);
  SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  _applications.Bind(_view, [](const Ref<Object>& row, const LobbyMemberApply& applicant) {
    row->Get<CommanderRow>()->Show({.name = applicant.name,
                                    .note = OfflineText(applicant.time),
                                    .level = applicant.level,
                                    .honour = applicant.battleScoreLevel});
    row->Below<PanelPart_Rank>(true)->ShowNumber(applicant.gameLevel);
  });
}

void PanelLobbyGangApproval::Shown() {
  _applications.Show({});  // or those that have come meanwhile would stand below
  RequestList();
}

void PanelLobbyGangApproval::RequestList() {
  Request<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(this, {}, {.isRepeated = true}).Else(FollowGangRefusal);
}

void PanelLobbyGangApproval::OnNewPushes(const LobbyNewPushInfoRep::Data& news) {
  // A hidden window ignores the push, because Shown requests the list anyway.
  if (GetObject().IsActive() && TellOf(news.lobbyPushInfoList, {PushMsgType::ApplyForGang}))
    Tell<LobbyGangApprovalInfoReq>({});
}

void PanelLobbyGangApproval::OnLobbyGangApprovalInfoRep(const LobbyGangApprovalInfoRep::Data& reply) {
  // Must come before any change to the list, or a late answer would replace newer data.
  if (_order.IsLate()) return;
  List<LobbyMemberApply> newestFirst = reply.memberApplys.Copy();
  // The sort is stable, so applications with the same time keep the order of the reply.
  std::ranges::stable_sort(newestFirst, std::greater(), &LobbyMemberApply::time);
  _applications.UpdateBelow(newestFirst, &LobbyMemberApply::id);
  _none->SetActive(newestFirst.IsEmpty());
  // The reminder is cleared only here, when a reply proves that no application is left. Handling a
  // single one doesn't clear it while others wait.
  if (newestFirst.IsEmpty()) RedPoint::Set(lobby::protocol::common::RemindKey::GangApproval, false);
}

void PanelLobbyGangApproval::SendApprovalProtocol(bool isAgree, int64_t id) {
  Request<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(this, {.isAccept = isAgree, .targetId = id})
      .Else([this](int32_t code) {
        // An answer, even a refusal, reaches OnLobbyGangApplyHandleRep, which reloads the list.
        // Only without an answer does the reload have to start here.
        if (code == NO_ANSWER) RequestList();
      });
  // The notice of this application is withdrawn as soon as the decision is sent, without waiting
  // for the reply.
  PanelPushNotify::WithdrawApplication(id);
  Monitor::ExamineMember(isAgree);
}

void PanelLobbyGangApproval::OnClickItem(Ref<Object> row) {
  CharacterInfoManger::RequestCharacterInfo(_applications.Of(row).id, "", "");
}

}  // namespace kx
