/*
 * Lets the alliance challenge another one to a battle on the battlefield given to Init. The rivals
 * arrive through a listener rather than through the request itself, so RequestRivals and
 * FollowRivals share one way in. _all keeps the rivals and _shown those that match the search. A
 * challenge that succeeds is marked in both at once, without waiting for a new list.
 */
#include "alliance/battles/PanelGangInviteBattle.hpp"

#include "alliance/UIGangFlag.hpp"
#include "alliance/battles/gang_battles.hpp"
#include "alliance/membership.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelGangInviteBattle) {
  Bind<&Self::_view, &Self::_none, &Self::_input, &Self::_battleName, &Self::OnItemBtn1Click, &Self::OnSearchBtnClick,
       &Self::OnCloseBtnClick>(type);
}

void PanelGangInviteBattle::Wake() {
  SocketWorker::AddProtListener<LobbyMeetbattleChallengeListRep>(this, &Self::OnLobbyMeetbattleChallengeListRep);
  SocketWorker::AddProtListener<lobby::protocol::push::LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  _shown.Bind(_view, FillRow);
}

void PanelGangInviteBattle::Init(int32_t battleId) {
  _battleId = battleId;
  if (const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battleId)) {
    _battleName->SetText(battlefield->name);
  }
  RequestRivals();
}

void PanelGangInviteBattle::RequestRivals() {
  Request<LobbyMeetbattleChallengeListReq, LobbyMeetbattleChallengeListRep>(this, {}, {.isRepeated = true})
      .Else(FollowGangRefusal);
}

/// A rival has accepted or refused.
void PanelGangInviteBattle::OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news) {
  using enum PushMsgType;
  if (TellOf(news.lobbyPushInfoList, {JoinChallengedBattle, RefuseChallenged})) FollowRivals();
}

void PanelGangInviteBattle::FollowRivals() {
  // Quieter than RequestRivals: no mask, and no step of its own on a refusal.
  Request<LobbyMeetbattleChallengeListReq, LobbyMeetbattleChallengeListRep>(this, {},
                                                                            {.isMasked = false, .isRepeated = true});
}

void PanelGangInviteBattle::OnLobbyMeetbattleChallengeListRep(const LobbyMeetbattleChallengeListRep::Data& reply) {
  // An answer from before a challenge would undo the mark that OnChallenged has set, so a fresh
  // one is asked for.
  if (_order.IsLate()) return FollowRivals();
  _all = {};
  // One pass for each state puts challenged rivals first, then normal ones, then busy ones; within
  // a state the server's order stays. A rival in another state is left out.
  for (const int32_t state : {Rival::eApplied, Rival::eStateNormal, Rival::eBusy}) {
    for (const Rival& rival : reply.challengable) {
      if (rival.state == state) _all.Add(rival);
    }
  }
  _shown.UpdateBelow(Found(), &Rival::gangId);
  _none->SetActive(_shown.Items().IsEmpty());
}

List<ChallengableGangBean> PanelGangInviteBattle::Found() const {
  List<Rival> found = _all.Copy();
  // A match anywhere in the id is enough: searching 12 keeps 4123.
  found.RemoveIf([&](const Rival& rival) { return rival.id.Stored().find(_search) == std::string::npos; });
  return found;
}

void PanelGangInviteBattle::FillRow(const Ref<Object>& row, const Rival& rival) {
  // Indexed by the state's number, so the order has to follow that of the states; _all lets
  // through just the three that have a text.
  constexpr const char* STATES[] = {"GANG_NO_APPLICATION", "GANG_APPLICATION_ALREADY", "GANG_APPLICATION_BUSY"};
  StandFor(*row, rival.gangId);
  row->Below<PanelPart_Rank>()->Show(rival.ranklistPosition);
  row->Below<UIGangFlag>()->UpdateView({.gangIcon = rival.badge}, false);
  WriteIn(row, "lbName", rival.gangName.Verbatim());
  WriteIn(row, "lbLeaderName", rival.leaderName.Verbatim());
  WriteIn(row, "lbBattleID", rival.id.Verbatim());
  WriteIn(row, "lbNum", Format("{0}/{1}", rival.curMemberCnt, rival.maxMemberCnt));
  WriteIn(row, "lbPower", std::to_string(rival.power));
  WriteIn(row, "lbState", Localization::Get(STATES[rival.state]));
  row->FindDeep("inviteBtn")->Get<Button>()->SetEnabled(rival.state != Rival::eBusy);
}

void PanelGangInviteBattle::OnItemBtn1Click(Ref<Object> button) {
  // The id is copied now, as the list may have changed by the time the question is confirmed.
  ConfirmGangBattle(_battleId, {this, [this, gangId = _shown.Of(button).gangId] { Challenge(gangId); }});
}

void PanelGangInviteBattle::Challenge(int64_t gangId) {
  Request<LobbyMeetbattleChallengeReq>(this, {.targetGangId = gangId, .battlefieldProtptypeId = _battleId})
      .Then([this, gangId] { OnChallenged(gangId); })
      .Else([this](int32_t) { RequestRivals(); });
  // Reported when the challenge is sent, whatever the answer will be.
  Monitor::ProposeChallenge(_battleId);
}

void PanelGangInviteBattle::OnChallenged(int64_t gangId) {
  _order.Outdate();
  for (Rival& rival : _all) {
    if (rival.gangId == gangId) rival.state = Rival::eApplied;
  }
  // _shown holds copies of its own, so it needs the mark too; the row can be missing if a search
  // has hidden it. It keeps its place until the next list is sorted.
  if (Rival* row = _shown.Find([&](const Rival& each) { return each.gangId == gangId; })) row->state = Rival::eApplied;
  _shown.Refresh();
}

void PanelGangInviteBattle::OnSearchBtnClick() {
  _search = _input->Text() == "ALL" ? "" : _input->Text();
  // Searches the rivals at hand without asking the server.
  _shown.Show(Found());
  _none->SetActive(_shown.Items().IsEmpty());
}

void PanelGangInviteBattle::OnCloseBtnClick() { ClosePopup(this); }

}  // namespace kx
