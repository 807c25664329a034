/*
 * Runs the list of the alliance's battles from two requests: open battles come in pages into
 * _battles, ended ones all at once into _history, and ShowBattles joins them. Page 0 starts the
 * open ones anew; pushes, the return button and some of a card's actions lead back to it. Dragging
 * near the end asks for the next page, and between answers OnMinute moves the times on. A card's
 * buttons look up their battle by the row they are in.
 */
#include "alliance/battles/PanelGangBattle.hpp"

#include <ranges>

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/battles/PanelBattlePlayers.hpp"
#include "alliance/battles/PanelGangInviteBattle.hpp"
#include "alliance/field/supply/PanelReinforceInfo.hpp"
#include "alliance/season/PanelLobbySeason.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "engine/draw/style.hpp"
#include "lobby/battle/PanelBattleInfo.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::gang;
using lobby::protocol::battle::LobbyBattlecopyBean;

constexpr int32_t MINUTE_SECONDS = 60;
constexpr int32_t ROOM_CLOSED = 520;

const char* StateKeyOnCard(int32_t state) {
  switch (state) {
    case GangBattleState::Open:
      return "LOBBY_BATTLE_STATE_OPEN";
    case GangBattleState::Closed:
      return "LOBBY_BATTLE_STATE_CLOSE";
    case GangBattleState::Quit:
      return "LOBBY_BATTLE_STATE_QUIT";
    // Prepare and Waiting both end up here and share a text.
    default:
      return "LOBBY_BATTLE_STATE_PREPARE";
  }
}

/// Those that haven't begun have no instance yet.
bool IsSameGangBattle(const GangBattleBean& a, const GangBattleBean& b) {
  // Two battles with instance 0 are the same if their rooms match; with instance 512 on both, the
  // rooms don't matter.
  return a.battleInstanceId == b.battleInstanceId && (a.battleInstanceId > 0 || a.roomId == b.roomId);
}

void CloseAllianceWindow() {
  if (const auto window = PanelLobbyManageGang::Instance()) window->OnClose();
}

}  // namespace

COMPONENT(PanelGangBattle) {
  Bind<&Self::_view, &Self::_none, &Self::_lobbyButtons, &Self::_lbNum, &Self::_inputBattleInstanceId,
       &Self::OnItemBtn1Click, &Self::OnItemBtn2Click, &Self::OnItemBtn3Click, &Self::OnItemBtn4Click,
       &Self::OnOpenBattleClick, &Self::OnChallengeClick, &Self::OnSeasonClick, &Self::OnBtnEnterBattle>(type);
}

void PanelGangBattle::Wake() {
  _inputBattleInstanceId->GetObject().Parent()->SetActive(GameLobbyManager::RoleData.isGM);
  _inputBattleInstanceId->SetText(_enterBattleId);
  _lobbyButtons->SetActive(!GameUtils::IsInBattle());
  _nodes.Bind(_view, [this](const Ref<Object>& card, const GangBattleBean& battle) { FillCard(card, battle); });
  _view->DragPanel()->onDragFinished.Add(this, &Self::OnDragFinished);
  SocketWorker::AddProtListener<lobby::protocol::battle::LobbyJoinRoomRep>(this, &Self::OnLobbyJoinRoomRep);
  SocketWorker::AddProtListener<lobby::protocol::push::LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  PanelGameLobbyReturnBtn::OnChange.Add(this, &Self::RequestInfo);
  RequestInfo();
}

// The list.

/// A list that is shown already is brought up to date without the mask.
void PanelGangBattle::RequestPage(int32_t page) {
  // _history is empty until the first answer about ended battles, so requests for page 0 are
  // masked up to then; later pages are masked regardless.
  Request<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>(this,
                                                          {.gangId = GameLobbyManager::RoleData.gangId, .page = page},
                                                          {.isMasked = page > 0 || !_history, .isRepeated = page == 0})
      .Then([this, page](const Page& reply) { OnLobbyGangBattleInfoRep(page, reply); })
      .Else(FollowGangRefusal);
}

void PanelGangBattle::OnLobbyGangBattleInfoRep(int32_t page, const Page& reply) {
  // A late answer is thrown away, whichever page it held, and the list is read again from page 0.
  if (_order.IsLate()) return RequestInfo();
  if (page == 0) {
    _battles = {};
    _currentPage = _totalPage = 0;
    // The old timer has to go first, or two would run and add 120 seconds a minute. Starting again
    // also counts the minutes from the fresh times.
    CancelCalls(&Self::OnMinute);
    CallEvery(&Self::OnMinute, MINUTE_SECONDS, MINUTE_SECONDS);
  }
  // _currentPage is the next page to ask for: with 3 pages in all it is 1 after page 0, and at 3
  // OnDragFinished stops asking. A page that didn't count leaves both numbers alone.
  if (TakePage(reply.gangBattleList)) {
    _currentPage = page + 1;
    _totalPage = reply.totalSize;
  }
  _lbNum->SetText(Format("{0}/{1}", static_cast<int32_t>(_battles.Size()), reply.maxOpenBattleCnt));
  if (const auto window = PanelLobbyManageGang::Instance()) {
    window->GetObject()
        .FindDeep("NewReinforce")
        ->SetActive(std::ranges::any_of(_battles, &GangBattleBean::hasReinforeReq));
  }
  ShowBattles();
  if (page != 0) return;
  // Asked for only with page 0, since the ended battles come undivided. The open ones are on
  // screen already, and without an answer the former _history stays.
  Request<LobbyGangOverBattleIn24HoursReq, LobbyGangOverBattleIn24HoursRep>(this, {},
                                                                            {.isMasked = !_history, .isRepeated = true})
      .Then([this](const LobbyGangOverBattleIn24HoursRep::Data& ended) {
        _history = ended.overBattleList;
        ShowBattles();
      });
}

/// Adds the battles of a page, the last one first. A battle that is known already ends the page; the page then doesn't
/// count as read, and false is returned.
bool PanelGangBattle::TakePage(const List<GangBattleBean>& page) {
  List<GangBattleBean> taken;
  for (const GangBattleBean& battle : page) {
    const auto isSame = [&](const GangBattleBean& known) { return IsSameGangBattle(known, battle); };
    // Checks the page's own battles too, so a repeat within one page is caught as well. If B is
    // known, a page of A, B, C adds A alone.
    if (std::ranges::any_of(_battles, isSame) || std::ranges::any_of(taken, isSame)) {
      Log::Error("Error OnLobbyGangBattleInfoRep Repeat battleInstanceId:{}", battle.battleInstanceId);
      break;
    }
    taken.Add(battle);
  }
  for (const GangBattleBean& battle : taken | std::views::reverse) _battles.Add(battle);
  // An empty page needs its own test, as 0 taken of 0 would pass for complete.
  return !page.IsEmpty() && taken.Size() == page.Size();
}

void PanelGangBattle::OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news) {
  if (TellOfGangBattle(news)) RequestInfo();
}

void PanelGangBattle::OnDragFinished() {
  constexpr int COL_BOTTOMDISTANCE = 6;
  const bool isNearEnd = std::ranges::any_of(_view->MapIndex(), [&](const PanelScrollView::Item& item) {
    // With 20 cards, one at index 14 or later is near enough. The ended battles count here too, as
    // they are in the same list.
    return item.index + COL_BOTTOMDISTANCE >= std::ssize(_nodes.Items());
  });
  if (!isNearEnd || _currentPage >= _totalPage || UIManager::IsWaiting()) return;
  _view->DragPanel()->Stop();
  RequestPage(_currentPage);
}

void PanelGangBattle::OnMinute() {
  // Changes the stored battles, so 3540 becomes 3600 without a request. The ended ones in _history
  // stand still.
  for (GangBattleBean& battle : _battles) battle.startYetTime += MINUTE_SECONDS;
  ShowBattles();
}

void PanelGangBattle::ShowBattles() {
  // The ended battles go onto a copy, because _battles must hold just the open ones for the count,
  // the clock and the search for repeats.
  List<GangBattleBean> all = _battles.Copy();
  if (_history) all.Append(_history->begin(), _history->end());
  _nodes.Update(all);
  _none->SetActive(all.IsEmpty());
}

void PanelGangBattle::FillCard(const Ref<Object>& card, const GangBattleBean& battle) const {
  StandFor(*card, battle.roomId, battle.battleInstanceId);
  const auto* battlefield = ShowBattlefieldIn(card, battle.battlefieldPrototypeId);
  if (battlefield && battle.battleInstanceId > 0) {
    WriteIn(card, "lbName", Format("{0}(ID:{1})", battlefield->name.Get(), battle.battleInstanceId));
  }
  const bool isClosed = battle.state == GangBattleState::Closed;
  // Quit counts as over for the colour and the support button, but the card still shows its time,
  // people and progress.
  const bool isOver = isClosed || battle.state == GangBattleState::Quit;
  const std::string time = Utility::SecondsToTimeLeftString(static_cast<double>(battle.startYetTime));
  WriteIn(card, "lbState", Localization::Get(StateKeyOnCard(battle.state)))
      ->SetColor(Style::GetColor(isOver ? "danger" : "good"));
  WriteIn(card, "lbTime", isClosed ? "" : "(" + time + ")");
  WriteIn(card, "lbPeople", isClosed ? "" : Format("{0}/{1}", battle.curMemberCnt, battle.maxMemberCnt));
  // A progress of 45 becomes 0.45; a closed battle shows a full bar whatever it reports.
  card->FindDeep("Progress Bar")
      ->Get<Slider>()
      ->SetValue(isClosed ? 1 : static_cast<float>(battle.battleProgess) / 100);
  card->FindDeep("btSearch")->SetActive(!isClosed);

  const auto support = card->FindDeep("btSupport");
  support->Get<Button>()->SetEnabled(!isOver && battle.battleInstanceId > 0);
  support->Find("pad")->SetActive(battle.state == GangBattleState::Open && battle.hasReinforeReq);

  constexpr int32_t TYPE_WITHOUT_AWARD = 1;
  const bool hasAward = isClosed && battlefield && battlefield->type != TYPE_WITHOUT_AWARD;
  const auto apply = card->FindDeep("btApply");
  apply->SetActive(battle.isJoinBattle != -1);
  // A closed battle keeps its button enabled only for an award; while the role is in a battle it
  // is disabled in either case.
  apply->Get<Button>()->SetEnabled(!GameUtils::IsInBattle() && (!isClosed || hasAward));
  WriteIn(apply, "Label", Localization::Get(hasAward ? "BTN_SHOW_AWARD" : "BTN_JOIN_IN"));
}

// A card's buttons.

void PanelGangBattle::OnItemBtn1Click(Ref<Object> button) {
  OpenPopup<PanelBattleInfo>()->Init(_nodes.Of(button).battlefieldPrototypeId);
}

void PanelGangBattle::OnItemBtn2Click(Ref<Object> button) {
  const GangBattleBean& battle = _nodes.Of(button);
  OpenPopup<PanelBattlePlayers>()->Init(battle.roomId, battle.battleInstanceId);
}

void PanelGangBattle::OnItemBtn3Click(Ref<Object> button) {
  // A copy, so that it stays whole even if one of the calls below renews the list.
  const GangBattleBean battle = _nodes.Of(button);
  switch (battle.state) {
    case GangBattleState::Prepare:
      GoToRoomOf(battle);
      // If the role isn't in a room at this point, OnLobbyJoinRoomRep closes the window once a
      // join succeeds.
      if (PanelLobbyRoom::IsInRoom()) CloseAllianceWindow();
      return;
    case GangBattleState::Open:
      EnterGangBattle(battle, {nullptr, CloseAllianceWindow});
      return RequestInfo();  // it may be over
    case GangBattleState::Waiting:
      UIManager::ShowErrorMessage(Localization::Get("GANG_BATTLE_MESSAGE"));
      return RequestInfo();
    case GangBattleState::Closed:
      // Tries three ways in turn: back into the battle, then its reward, and at last the message
      // for a closed room.
      if (battle.battleInstanceId > 0 && GameLobbyManager::ReturnBattleByInstanceID(battle.battleInstanceId)) return;
      if (battle.battleInstanceBean.state == LobbyBattlecopyBean::Ended) {  // the card has a later one
        return GameLobbyManager::ReceiveBattleReward(battle.battleInstanceBean);
      }
      return ErrCodeManager::ShowServerError(ROOM_CLOSED);
    default:
      return;
  }
}

/// The lobby's cards open the room.
void PanelGangBattle::OnLobbyJoinRoomRep(const lobby::protocol::battle::LobbyJoinRoomRep::Data& room) {
  if (room.resultCode == 0) CloseAllianceWindow();
  if (room.resultCode == ROOM_CLOSED) RequestInfo();  // it may have gone into battle
}

void PanelGangBattle::OnItemBtn4Click(Ref<Object> button) {
  OpenPopup<PanelReinforceInfo>()->Init(_nodes.Of(button).battleInstanceBean, {this, &Self::RequestInfo});
}

// The page's buttons.

/// The battles to choose from stand behind all windows.
void PanelGangBattle::OnOpenBattleClick() {
  GameLobbyManager::EnterSelectBattle(PanelGameLobbyReturnBtn::GangBattle);
  CloseAllianceWindow();
}

/// A challenge names its battlefield, so that is chosen first.
void PanelGangBattle::OnChallengeClick(Ref<Object> button) {
  std::vector<std::string> nameKeys;
  std::vector<int32_t> ids;
  // Names and ids are added in pairs, so the menu's entry 2 is ids[2]. The closure keeps its own
  // copy, as the local list is gone when an entry is chosen.
  for (const auto& [id, battlefield] : ResourceLoader::ConfigSets()._configBattles.battlefieldMap) {
    if (battlefield.memberType != PanelGameLobbyReturnBtn::GangBattle) continue;
    nameKeys.push_back(Replace(battlefield.name.Stored(), "##", ""));
    ids.push_back(id);
  }
  UIManager::ShowCommonPopUpMenu(button->WorldPosition(), nameKeys,
                                 {this, [ids](int entry) { OpenPopup<PanelGangInviteBattle>()->Init(ids.at(entry)); }});
}

void PanelGangBattle::OnSeasonClick() { PanelLobbySeason::Open(); }

void PanelGangBattle::OnBtnEnterBattle() {
  // Remembered even if it is no number; then no battle is requested.
  _enterBattleId = _inputBattleInstanceId->Text();
  if (const auto id = TryParse<int32_t>(_enterBattleId)) GameLobbyManager::RequestEnterBattle(*id);
}

}  // namespace kx
