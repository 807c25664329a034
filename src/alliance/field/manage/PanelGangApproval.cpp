/*
 * Fetches those who ask to join and sends the player's yes or no on each. Replies and pushes both
 * come through socket listeners: a push marks the list as outdated, a request fetches it, and the
 * reply fills it. A hidden page only keeps the mark and asks when it is shown again. An answered
 * applicant leaves the list once the server has confirmed the answer. Whether anybody is still
 * waiting is passed on to PanelOtherFunc, where other windows can read it.
 */
#include "alliance/field/field_gang.hpp"
#include "analytics/Monitor.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "protocol/ls/gang.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

using namespace ls::protocol::gang;

/// The page with those who want to join the player's alliance in a battle.
class PanelGangApproval : public Component {
  COMPONENT_CLASS(PanelGangApproval);

  void Wake() override;
  void Shown() override;
  void RequestView();
  void OnLogicJoinGangApply(const LogicJoinGangApply::Data& news);
  void OnGangApprovalInfoRes(const GangApprovalInfoRes::Data& reply);
  void UpdateApprovalView();
  void OnItemBtYesClick(Ref<Object> button) { SendApprovalProtocol(true, _applications.Of(button).id); }
  void OnItemBtNoClick(Ref<Object> button) { SendApprovalProtocol(false, _applications.Of(button).id); }
  void SendApprovalProtocol(bool isAgree, int64_t id);
  void OnClickItem(Ref<Object> row) { CharacterInfoManger::RequestCharacterInfo(_applications.Of(row).id, "", ""); }

  Ref<PanelScrollView> _view;
  Ref<Object> _none;
  ShownList<MemberApply> _applications;
  // Set by a push with `haveNew` and cleared as soon as a request goes out. If it is still set
  // when the page is shown, the old list is dropped first.
  bool _isOutdated = false;
};

COMPONENT(PanelGangApproval) {
  Bind<&Self::_view, &Self::_none, &Self::OnItemBtYesClick, &Self::OnItemBtNoClick, &Self::OnClickItem>(type);
}

static void FillFieldApplicant(const Ref<Object>& row, const MemberApply& applicant) {
  const auto shown = [](const Vector2D& logic) { return Vector2D{logic.x / 100, logic.y / 100}; };
  WriteIn(row, "name", applicant.name.Verbatim());
  WriteIn(row, "level", std::to_string(applicant.roleLevel));
  WriteIn(row, "rank", applicant.battleLevel < 1 ? "--" : std::to_string(applicant.battleLevel));
  const auto capital = CapitalToMeasure(applicant.pos);
  // Both points are divided by 100 before the bearing from the capital to the applicant is taken.
  // With no capital to measure from, the row gets no bearing.
  ShowBearingIn(row, capital ? std::optional(Bearing::Between(shown(*capital), shown(applicant.pos))) : std::nullopt);
}

void PanelGangApproval::Wake() {
  SocketWorker::AddProtListener<GangApprovalInfoRes>(this, &Self::OnGangApprovalInfoRes);
  SocketWorker::AddProtListener<LogicJoinGangApply>(this, &Self::OnLogicJoinGangApply);
  _applications.Bind(_view, FillFieldApplicant);
}

/// An empty list isn't kept: the red point may lead here again.
void PanelGangApproval::Shown() {
  if (_isOutdated) _applications.Show({});  // or those that have come meanwhile would stand below
  if (_applications.Items().IsEmpty()) RequestView();
}

void PanelGangApproval::OnLogicJoinGangApply(const LogicJoinGangApply::Data& news) {
  _isOutdated = news.haveNew;
  if (_isOutdated && IsRunning()) RequestView();
}

void PanelGangApproval::RequestView() {
  // The mark is cleared before asking, so a push that arrives during the request can set it again.
  _isOutdated = false;
  Request<GangApprovalInfoReq, GangApprovalInfoRes>(this, {.id = OwnFieldGangId()},
                                                    {.isMasked = false, .isRepeated = true});
}

void PanelGangApproval::OnGangApprovalInfoRes(const GangApprovalInfoRes::Data& reply) {
  // Rows on show are matched by id and stay where they are, with newcomers below. A hidden or
  // empty list is sorted anew, and the negated time puts the latest first: times 100 and 250
  // become -100 and -250, so 250 leads.
  if (IsRunning() && !_applications.Items().IsEmpty()) {
    _applications.UpdateBelow(reply.memberApplys, &MemberApply::id);
  } else {
    _applications.Show(reply.memberApplys, [](const MemberApply& applicant) { return -applicant.time; });
  }
  UpdateApprovalView();
}

void PanelGangApproval::UpdateApprovalView() {
  _none->SetActive(_applications.Items().IsEmpty());
  if (const auto menu = PanelOtherFunc::Instance()) menu->HaveNewGangApply = !_applications.Items().IsEmpty();
}

// The row goes only on the server's confirmation, and an error fetches the list again. Withdrawing
// the notification and reporting the choice don't wait for either.
void PanelGangApproval::SendApprovalProtocol(bool isAgree, int64_t id) {
  Request<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>(
      this, {.targetId = id, .operationCode = isAgree, .gangId = OwnFieldGangId()})
      .Then([this, id, isAgree](const BattlefiedlApproveGangRes::Data&) {
        _applications.Remove([id](const MemberApply& applicant) { return applicant.id == id; });
        UpdateApprovalView();
        // A refusal leaves the members as they were, so only a yes asks for the record.
        if (isAgree) Tell<ls::protocol::battlearrange::LogicGangMembersReq>({});  // the other pages hear the reply
      })
      .Else([this](int32_t) { RequestView(); });
  PanelPushNotify::WithdrawApplication(id);
  Monitor::ExamineMember(isAgree);
}

}  // namespace kx
