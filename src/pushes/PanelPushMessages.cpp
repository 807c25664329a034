/*
 * Keeps the role's push messages in a tabbed list and passes on the player's answers. A reply from
 * the lobby waits until the texts of its battlefields are loaded, and then SetData works out what
 * is unread and redraws badges and rows. What counts as unread is gathered by id in _calledNew and
 * _read, so it outlasts any single reply. _curMsgGroup doubles as the sign that a list has come,
 * which is why the drawing and the tab change ask HasMessages first.
 */
#include "pushes/PanelPushMessages.hpp"

#include "friends/FriendsManager.hpp"
#include "lobby/PanelOptionNew.hpp"
#include "mail/PanelMessages.hpp"
#include "pushes/PanelPushMessages_Msg.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "pushes/push_actions.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/UIScrollView.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::push;

// Has the type that count_if returns here, since std::min wants both of its arguments to be of one
// type.
constexpr ptrdiff_t LARGEST_BADGE = 99;

// Tab 0 stands for the group with value 1. TabOf goes the other way, so a group with value 3 is on
// tab 2.
PushMsgGroup GroupOfTab(int tab) { return static_cast<PushMsgGroup>(tab + 1); }
int TabOf(const LobbyPushInfo& push) { return static_cast<int>(GetMsgGroup(KindOf(push))) - 1; }

/// Where there is something new, or else anything at all.
int FirstTab(const List<LobbyPushInfo>& pushes) {
  // The first unread push in the order of the list decides. An empty list gives tab 0, as there is
  // no push to take a group from.
  const LobbyPushInfo* unread = std::ranges::find_if(pushes, &LobbyPushInfo::isNew);
  if (unread != pushes.end()) return TabOf(*unread);
  return pushes.IsEmpty() ? 0 : TabOf(pushes[0]);
}

// The row above the button keeps its own copy of the push, so no index is needed. The reference is
// good only until that row is filled again.
const LobbyPushInfo& PushOf(const Ref<Object>& button) { return button->Above<PanelPushMessages_Msg>()->Data(); }

}  // namespace

COMPONENT(PanelPushMessages) {
  Bind<&Self::_tabs, &Self::_scrollView, &Self::_none, &Self::OnLookBtnClick, &Self::OnAcceptBtnClick,
       &Self::OnRefuseBtnClick, &Self::OnSettingsBtnClick, &Self::OnClose>(type);
}

void PanelPushMessages::Start() {
  _tabs->onSelect.Add(this, &Self::OnTabChanged);
  SocketWorker::AddProtListener<LobbyPushInfoRep>(this, &Self::OnPushInfoRes);
  SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  SocketWorker::OnAnswered.Add(this, &Self::OnAnswered);
  FriendsManager::OnFriendsOnlineCountChange.Add(this, &Self::OnFriendsOnlineCountChange);
  SendPushInfoReq();
}

void PanelPushMessages::Shown() {
  // RefreshMsgList does nothing while the page is hidden, so whatever came in the meantime is
  // drawn here.
  RefreshMsgList();
  if (_isOutdated) SendPushInfoReq();
}

/// What comes once messages are shown doesn't keep the player from answering them. A hidden list waits until it is
/// seen: what the lobby has listed isn't new any more.
void PanelPushMessages::SendPushInfoReq() {
  _isOutdated = !IsRunning();
  if (_isOutdated) return;
  Request<LobbyPushInfoReq, LobbyPushInfoRep>(this, {}, {.isMasked = !HasMessages(), .isRepeated = true});
}

/// The banner has asked for them.
void PanelPushMessages::OnNewPushes(const LobbyNewPushInfoRep::Data& reply) {
  if (reply.lobbyPushInfoList.IsEmpty()) return;
  for (const LobbyPushInfo& push : reply.lobbyPushInfoList) _calledNew.insert(push.id);
  // Marks the tab of the message centre at once. RefreshUnreadTips settles the mark when the list
  // itself is there.
  if (const auto window = GetObject().Above<PanelMessages>(true)) window->SetPushPoint(true);
  SendPushInfoReq();
}

/// Whether a question still stands that the list has kept.
void PanelPushMessages::OnAnswered(uint32_t request) {
  // Answers to other requests come by here too. Only the one noted by OnChoiceMaked matters.
  if (request == _lastChoice) SendPushInfoReq();
}

void PanelPushMessages::OnPushInfoRes(const LobbyPushInfoRep::Data& reply) {
  for (const LobbyPushInfo& push : reply.lobbyPushInfoList) {  // the lobby says so only once
    if (push.isNew) _calledNew.insert(push.id);
  }
  // A late reply is never shown. If it is outdated as well, the list is asked for again; otherwise
  // the messages already here are only marked afresh, because the loop above may have added ids.
  if (_order.IsLate()) {
    if (_order.IsOutdated()) return SendPushInfoReq();
    if (HasMessages()) SetData(_msgList);  // with what this one has called new
    return;
  }
  _arrived = reply.lobbyPushInfoList.Copy();
  // The player waits only for the first list. Later ones load behind the rows that are on show.
  if (!HasMessages()) UIManager::BeginWaiting(this, UIWaitingEndType::Never);
  const Callback<> show{this, [this, list = _arrived] {
                          UIManager::EndWaiting(this);
                          SetData(list);
                        }};
  Localization::LoadMaps(BattlefieldsOf(reply.lobbyPushInfoList), [show] { show(); });
}

void PanelPushMessages::SetData(const List<LobbyPushInfo>& list) {
  // The list passed in may be _msgList itself, so the copy is made before anything is changed.
  _msgList = list.Copy();
  // The flag in the reply is overwritten. If push 7 came as new once and is listed later as not
  // new, it stays new here until its tab is left or it is answered.
  for (LobbyPushInfo& push : _msgList) push.isNew = _calledNew.contains(push.id) && !_read.contains(push.id);
  // Chooses a tab only while none is selected, so a later list doesn't move the player. On the
  // first list _curMsgGroup is still None, so OnTabChanged would return early and mark nothing as
  // read.
  if (_tabs->Selected() < 0) _tabs->Select(FirstTab(_msgList));
  _curMsgGroup = GroupOfTab(_tabs->Selected());
  RefreshUnreadTips();
  RefreshMsgList();
}

void PanelPushMessages::OnTabChanged(int tab) {
  if (!HasMessages() || _curMsgGroup == GroupOfTab(tab)) return;
  // The exchange hands over the group that is left and sets the new one in the same step. Going
  // from tab 0 to tab 2 marks the group with value 1 as read and shows the one with value 3.
  SetGroupReaded(std::exchange(_curMsgGroup, GroupOfTab(tab)));
  RefreshMsgList();
}

void PanelPushMessages::SetGroupReaded(PushMsgGroup group) {
  for (LobbyPushInfo& push : _msgList) {
    if (GetMsgGroup(KindOf(push)) != group) continue;
    push.isNew = false;
    // The flag above changes only the list held now. The id makes it last when SetData works the
    // flags out again.
    _read.insert(push.id);
  }
  RefreshUnreadTips();
}

void PanelPushMessages::RefreshUnreadTips() {
  // Ends at the first index for which there is no tab.
  for (int tab = 0; const auto toggle = _tabs->Tab(tab); ++tab) {
    const auto unread = std::ranges::count_if(_msgList, [tab](auto& push) { return push.isNew && TabOf(push) == tab; });
    const auto badge = toggle->GetObject().Find("Badge");
    badge->SetActive(unread > 0);
    // With 120 unread messages the badge shows 99.
    badge->Below<Label>(true)->SetText(std::to_string(std::min(unread, LARGEST_BADGE)));
  }
  // There is no message centre above when this is a window by itself. Its point covers the
  // messages of all groups, not just those of the tab on show.
  if (const auto window = GetObject().Above<PanelMessages>(true)) {
    window->SetPushPoint(std::ranges::any_of(_msgList, &LobbyPushInfo::isNew));
  }
}

void PanelPushMessages::RefreshMsgList() {
  if (!HasMessages() || !IsRunning()) return;
  _scrollView->Init([](const Any& push, const Ref<Object>& row) {
    row->Get<PanelPushMessages_Msg>()->SetData(push.As<LobbyPushInfo>());
  });
  List<LobbyPushInfo> shown = _msgList.Copy();
  // Filters a copy, because _msgList has to keep the other groups for their badges and for the
  // next change of tab.
  shown.RemoveIf([this](const LobbyPushInfo& push) { return GetMsgGroup(KindOf(push)) != _curMsgGroup; });
  // Compares ids alone, so a push whose flag has changed still counts as the same one.
  _scrollView->Update(shown, [](const LobbyPushInfo& a, const LobbyPushInfo& b) { return a.id == b.id; });
  _none->SetActive(shown.IsEmpty());
}

void PanelPushMessages::OnLookBtnClick(Ref<Object> button) { LookAtPush(PushOf(button), this); }

void PanelPushMessages::OnChoiceMaked(const Ref<Object>& button, bool accept) {
  // A copy, because Drop refreshes the rows, and the one with this button may hold another push by
  // then.
  const LobbyPushInfo answered = PushOf(button);
  // False means that the message isn't settled yet. It stays in the list, and the number of the
  // request is kept so that OnAnswered can ask for the list again.
  if (!AnswerPush(answered, accept)) {
    _lastChoice = SocketWorker::Posted();
    return;
  }
  PanelPushNotify::Withdraw([&](const LobbyPushInfo& push) { return push.id == answered.id; });
  for (const auto& list : UIManager::Instance()->GetObject().AllBelow<PanelPushMessages>(true)) list->Drop(answered.id);
}

// Takes the push out of the list on show and out of the latest reply. Its id goes into _read, so
// it wouldn't count as unread if a list brought it once more. Outdating the order makes
// OnPushInfoRes ask again instead of showing a reply that was listed before the answer.
void PanelPushMessages::Drop(int64_t id) {
  const auto isSame = [id](const LobbyPushInfo& push) { return push.id == id; };
  _msgList.RemoveIf(isSame);
  _arrived.RemoveIf(isSame);
  _read.insert(id);
  _order.Outdate();
  RefreshUnreadTips();
  RefreshMsgList();
}

void PanelPushMessages::OnSettingsBtnClick() {
  ClosePopup(this);
  OpenPopup<PanelOptionNew>({.panel = "panelOptionNew"})->InitTab(PanelOptionNew::Push_Setting);
}

void PanelPushMessages::OnClose() { ClosePopup(this); }

}  // namespace kx
