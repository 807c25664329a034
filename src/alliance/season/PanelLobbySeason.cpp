/*
 * Shows the season's round, the alliance's standing, its battles and the battlefields where it
 * could start one. Each reply leads to the next request: the season, then the battles if a period
 * is still running, then the offers. `_battles` and `_offers` are kept in the order of their rows,
 * because clicks find their entry by row number. `_isListed` is set when both lists have been
 * shown; from then on pushes and changes of the own battle reload them, without a mask.
 */
#include "alliance/season/PanelLobbySeason.hpp"

#include <ranges>

#include "alliance/UIGangFlag.hpp"
#include "alliance/battles/PanelBattlePlayers.hpp"
#include "alliance/membership.hpp"
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "alliance/season/PanelTournamentHistoryInfo.hpp"
#include "alliance/season/PanelTournamentRule.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "engine/draw/style.hpp"
#include "lobby/battle/LockReason.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UIProcessTime.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::battle;
using lobby::protocol::gang::LobbyGangBattleInfoRep;
using lobby::protocol::gang::LobbyGangBattleInfoReq;

// May be empty, so callers test it before they read it.
GameLobbyManager::BattleCopy OwnGangCopy() {
  return GameLobbyManager::GetBattleState(PanelGameLobbyReturnBtn::GangBattle);
}

/// What a battle's line says of its state, and the time that runs beside it.
struct SeasonLineState {
  const char* key = "";
  bool isBad = false;
  int64_t seconds = 0;  ///< 0: no time
  bool countsUp = true;
};

// The battle's state picks the case, and the role's own copy refines it. The same battle can
// therefore read differently for two members: one sees his waiting time, the other only that there
// is a room.
SeasonLineState LineStateOf(const GangBattleBean& battle) {
  const auto copy = OwnGangCopy();
  switch (battle.state) {
    case GangBattleState::Prepare:
      // Comes before the check for a full room: whoever is in a room with 10 of 10 members is to
      // see that he is in it, not that it's full.
      if (IsInRoomOf(battle)) return {"LOBBY_BATTLE_STATE_ROOM"};
      if (battle.curMemberCnt == battle.maxMemberCnt) return {"BTN_PLAYER_FULL", true};
      return {"BTN_JOIN_IN"};
    case GangBattleState::Open:
      // A copy on another battlefield says nothing about this battle, so the line offers entry
      // without a time.
      if (!copy || copy->battleId != battle.battlefieldPrototypeId) return {"BTN_ENTER_BATTLE"};
      // A running battle shows the time since its start, counting up. Otherwise the average queue
      // time is shown, counting down.
      if (copy->state == LobbyBattlecopyBean::Running) return {"GAME_LOBBY_RETURN_BATTLE", false, battle.startYetTime};
      return {"BTN_ENTER_BATTLE", false, copy->averageQueueTime, false};
    case GangBattleState::Waiting:
      // The waiting time belongs to the room that the role is queued with. Other waiting rooms of
      // the alliance show no time.
      if (copy && copy->state == LobbyBattlecopyBean::InQueue && copy->roomId == battle.roomId) {
        return {"LOBBY_BATTLE_STATE_WAIT", false, copy->inQueueTime};
      }
      return {"LOBBY_BATTLE_STATE_ROOM"};
    case GangBattleState::Quit:
      return {"LOBBY_BATTLE_STATE_QUIT", true};
    default:
      return {"LOBBY_BATTLE_STATE_CLOSE", true};
  }
}

}  // namespace

COMPONENT(PanelLobbySeason) {
  Bind<&Self::_content, &Self::_roundItem, &Self::_battleItem, &Self::_newBattleItem, &Self::_none, &Self::_seasonName,
       &Self::_curRound, &Self::_roundType, &Self::_startTime, &Self::_endTime, &Self::_countdownCaption, &Self::_utc,
       &Self::_processTime, &Self::_flag, &Self::_gangName, &Self::_rank, &Self::_score, &Self::_gold, &Self::_silver,
       &Self::_copper, &Self::OnBattleItemClick, &Self::OnCheckMemberClick, &Self::OnNewGameClick, &Self::OnRankClick,
       &Self::OnHelpClick, &Self::OnHistoryClick, &Self::OnClose>(type);
}

void PanelLobbySeason::Open() { OpenPopup<PanelLobbySeason>()->RequestSeasonData(); }

void PanelLobbySeason::Wake() {
  // The season requests below have no handler of their own; their replies are taken here, both the
  // first one and those after a countdown.
  SocketWorker::AddProtListener<LobbyGetSeasonAndRoundRep>(this, &Self::OnLobbyGetSeasonAndRoundRep);
  SocketWorker::AddProtListener<lobby::protocol::push::LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
  PanelGameLobbyReturnBtn::OnChange.Add(this, &Self::OnOwnBattleChanged);
}

void PanelLobbySeason::OnClose() { ClosePopup(this); }

// The season.

void PanelLobbySeason::RequestSeasonData() {
  Request<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(this, {}, {.isRepeated = true});
}

void PanelLobbySeason::RenewSeason() {
  // Sent when the countdown ends and not by the player, so it mustn't mask the window that he may
  // be using.
  Request<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelLobbySeason::OnLobbyGetSeasonAndRoundRep(const Season& season) {
  _content->SetActive(true);
  UpdateLeftView(season);
  UpdateRightView(season);
  _utc->ResetTime(season.serverCurTime, true, true);
}

void PanelLobbySeason::UpdateLeftView(const Season& season) {
  _seasonName->SetText(Format(Localization::Get("PanelSeason_Season"), season.season));
  _curRound->SetText(Format(Localization::Get("PanelSeason_Round"), season.curRound));
  _roundType->SetText(Localization::Get(season.curRoundType == 1 ? "PanelSeason_Type1" : "PanelSeason_Type2"));
  _startTime->SetText(UtilityTools::GetFormatTimeText(season.startRoundTime, false));
  _endTime->SetText(UtilityTools::GetFormatTimeText(season.endRegisterTime, false));

  // Times are in milliseconds and measured against the lobby's clock, so the device's own doesn't
  // matter. With entries closing at 5000 and the time at 2000, 3000 are left for entries. At 6000,
  // with the round ending at 10000, 4000 are left for the round.
  const bool isRegistering = season.endRegisterTime >= season.serverCurTime;
  const int64_t left = (isRegistering ? season.endRegisterTime : season.endRoundTime) - season.serverCurTime;
  _none->SetActive(left <= 0);
  // Neither period is running: the rounds aren't drawn and no battles are requested.
  if (left <= 0) return;
  _countdownCaption->SetText(Localization::Get(isRegistering ? "SEASON_ENTRIES_CLOSE_IN" : "SEASON_ROUND_ENDS_IN"));
  // The division drops the rest: 3999 ms become 3 seconds, so the countdown can end just before
  // the lobby's time has come. Asking at once could bring the same period again, hence the delayed
  // call.
  _processTime->ResetTime(left / 1000, false, false, [this] { CallLater(&Self::RenewSeason, 1); });
  UpdateRoundView(season.curRound, season.maxRound, season.finalBattleRound);
  RequestBattles();
}

void PanelLobbySeason::UpdateRightView(const Season& season) {
  const int32_t rank = season.gangMatchRank;
  _flag->UpdateView(GameLobbyManager::RoleData.honorInfo.gangFlagBean, true);
  _gangName->SetText(GameLobbyManager::EnterBattleData.gangName.Verbatim());
  // A rank of 5 reads "5", 0 reads "--", and a negative one says that there was no battle.
  _rank->SetText(rank > 0 ? std::to_string(rank) : rank == 0 ? "--" : Localization::Get("PanelSeason_No_Battle"));
  _score->SetText(std::to_string(season.gangScore));
  _gold->SetText(std::to_string(season.cupGoldCnt));
  _silver->SetText(std::to_string(season.cupSilverCnt));
  _copper->SetText(std::to_string(season.cupCopperCnt));
}

void PanelLobbySeason::UpdateRoundView(int32_t curRound, int32_t maxRound, int32_t finalsRound) {
  constexpr int32_t MOST_ROUNDS = 100;
  const auto colorOf = [&](int32_t round) {
    return round <= curRound ? Color{0.4f, 0.2f, 0.2f, 1} : Color{0.4f, 0.4f, 0.4f, 1};
  };
  // The upper end isn't part of the range, hence the 1 added: 5 gives rounds 1 to 5. Clamping
  // turns a negative number into no markers and 250 into 100, so a wrong value can't fill the
  // window with rows.
  const auto rounds = std::views::iota(1, std::clamp(maxRound, 0, MOST_ROUNDS) + 1);
  FillRows(_roundItem->Parent(), _roundItem, rounds, [&](const Ref<Object>& marker, int32_t round) {
    WriteIn(marker, "Label", std::to_string(round));
    marker->FindDeep("bg2")->Get<SpriteWidget>()->SetColor(colorOf(round));
    marker->FindDeep("effect")->SetActive(round == curRound);
    marker->FindDeep("final")->SetActive(round == finalsRound);
    // The line leads to the next round, so the last marker has none, and it takes that round's
    // colour. In round 3 of 5, the lines after 1 and 2 look reached and the one after 3 doesn't.
    marker->FindDeep("line")->SetActive(round < maxRound);
    marker->FindDeep("line")->Get<SpriteWidget>()->SetColor(colorOf(round + 1));
  });
}

// The battles.

void PanelLobbySeason::RequestBattles() {
  constexpr int32_t OF_THE_SEASON = 2;
  // Masked only until the lists have been shown once; later reloads happen while the player uses
  // the window.
  Request<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>(
      this, {.gangId = GameLobbyManager::RoleData.gangId, .watchType = OF_THE_SEASON},
      {.isMasked = !_isListed, .isRepeated = true})
      .Then(&Self::OnLobbyGangBattleInfoRep)
      .Else(FollowGangRefusal);
}

/// The window stays open behind a room, which may be left or queued meanwhile.
void PanelLobbySeason::OnOwnBattleChanged() {
  // Before the first listing, the chain of requests that began with the season fetches the battles
  // anyway.
  if (_isListed) RequestBattles();
}

void PanelLobbySeason::OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news) {
  if (_isListed && TellOfGangBattle(news)) RequestBattles();
}

void PanelLobbySeason::OnLobbyGangBattleInfoRep(const LobbyGangBattleInfoRep::Data& reply) {
  // A late reply stops here, so it changes neither `_battles` nor the rows and asks for no offers.
  if (_order.IsLate()) return;
  _battles = reply.gangBattleList.Copy();
  // Sorted before the rows are filled, as clicks index `_battles` by row. Being stable, the sort
  // keeps the lobby's order among battles of the same state.
  std::ranges::stable_sort(_battles, {}, &GangBattleBean::state);
  FillRows(_battleItem->Parent(), _battleItem, _battles, SetItemDate);
  const auto copy = OwnGangCopy();
  // While the role has an alliance battle that hasn't ended, nothing new is offered. The empty
  // list still goes through `ShowOffers`, which marks the window as listed and decides whether
  // `_none` is shown.
  if (copy && copy->state != LobbyBattlecopyBean::Ended) return ShowOffers({});
  Request<ChooseBattleTypeReq, ChooseBattleTypeRep>(this, {.type = PanelGameLobbyReturnBtn::GangBattle},
                                                    {.isMasked = !_isListed, .isRepeated = true})
      .Then([this](const ChooseBattleTypeRep::Data& offers) { ShowOffers(offers.battleList); });
}

/// A battlefield where the alliance has a room or a battle is in the list already.
void PanelLobbySeason::ShowOffers(const List<Offer>& offers) {
  _isListed = true;
  _offers = offers.Copy();
  // Battlefields that the configuration lacks must go as well: `CreateRoom` looks up the chosen
  // one and uses the entry without a test.
  _offers.RemoveIf([](const Offer& offer) {
    const bool isKnown = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Contains(offer.battleId);
    if (!isKnown) Log::Warning("Can't find battle by battleId {}", offer.battleId);
    return !isKnown || offer.roomId > 0 || offer.battleInstanceId > 0;
  });
  FillRows(_newBattleItem->Parent(), _newBattleItem, _offers, FillOffer);
  // Only now are both lists known. This replaces what `UpdateLeftView` decided from the remaining
  // time.
  _none->SetActive(_battles.IsEmpty() && _offers.IsEmpty());
}

void PanelLobbySeason::SetItemDate(const Ref<Object>& line, const GangBattleBean& battle) {
  StandFor(*line, battle.roomId, battle.battleInstanceId);
  ShowBattlefieldIn(line, battle.battlefieldPrototypeId);
  const bool isClosed = battle.state == GangBattleState::Closed;
  // An instance id below 1 means that there is no battle to name yet, only a room.
  WriteIn(line, "lbID", battle.battleInstanceId >= 1 ? Format("ID:{0}", battle.battleInstanceId) : "");
  WriteIn(line, "leaderName", battle.commanderName.Verbatim());
  WriteIn(line, "lbPeople", isClosed ? "" : Format("{0}/{1}", battle.curMemberCnt, battle.maxMemberCnt));
  const SeasonLineState state = LineStateOf(battle);
  WriteIn(line, "lbState", Localization::Get(state.key))
      ->SetColor(Style::GetColor(state.isBad ? "danger" : "brass-light"));
  const auto time = line->FindDeep("lbTime");
  // States without a time, such as a room or a closed battle, hide the clock instead of showing
  // zero.
  time->SetActive(state.seconds > 0);
  if (state.seconds > 0) time->Get<UIProcessTime>()->ResetTime(state.seconds, state.countsUp, false);
}

void PanelLobbySeason::FillOffer(const Ref<Object>& line, const Offer& offer) {
  StandFor(*line, offer.battleId);
  ShowBattlefieldIn(line, offer.battleId);
  line->FindDeep("lbState")->SetActive(offer.canEnter);
  line->FindDeep("Lock")->SetActive(!offer.canEnter);
  // The rest explains a lock, so an offer that can be entered needs none of it.
  if (offer.canEnter) return;
  const auto [condition, sprite, value] = LockReason::Of(offer);
  WriteIn(line, "condition", condition);
  WriteIn(line, "value", value);
  // Not every condition comes with a picture; an empty sprite name hides the cup.
  line->FindDeep("cup")->SetActive(!sprite.empty());
  line->FindDeep("cup")->Get<SpriteWidget>()->SetSprite(sprite);
}

// Buttons.

void PanelLobbySeason::OnBattleItemClick(Ref<Object> line) {
  // Held by value, so a reload that replaces `_battles` can't pull it away during the call.
  // Preparing and waiting battles lead to their room, open ones into the battle; lines in other
  // states do nothing.
  const GangBattleBean battle = _battles[RowOf(line).value()];
  if (battle.state == GangBattleState::Prepare || battle.state == GangBattleState::Waiting) GoToRoomOf(battle);
  if (battle.state == GangBattleState::Open) EnterGangBattle(battle);
}

void PanelLobbySeason::OnCheckMemberClick(Ref<Object> button) {
  const GangBattleBean& battle = _battles[RowOf(button).value()];
  OpenPopup<PanelBattlePlayers>()->Init(battle.roomId, battle.battleInstanceId);
}

void PanelLobbySeason::OnNewGameClick(Ref<Object> line) {
  const Offer& offer = _offers[RowOf(line).value()];
  if (!offer.canEnter) return;
  // The id is captured by value: `_offers` may be replaced while the box is open, which would
  // leave a reference to the offer dangling.
  ConfirmGangBattle(offer.battleId, {this, [this, battleId = offer.battleId] { CreateRoom(battleId); }});
}

void PanelLobbySeason::CreateRoom(int32_t battleId) {
  // The entry exists because `ShowOffers` has removed unknown battlefields before a row could be
  // clicked.
  const int32_t type = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battleId)->memberType;
  Request<LobbyCreateRoomReq, LobbyCreateRoomRep>(this, {.roomType = type, .battlePrototypeId = battleId})
      .Then([this, battleId](const LobbyCreateRoomRep::Data& room) {
        PanelLobbyRoom::Open(room.roomType, battleId, room.roomId);
        // Reloads the list behind the room, so that the new room appears there and its battlefield
        // is no longer offered.
        RequestBattles();
      })
      .Else(&GameLobbyManager::AskAfterLoss);
  // This and the report below follow the sending, not the answer, so the report also counts
  // attempts that the lobby refuses.
  PanelGameLobbyReturnBtn::Instance()->ExpectChange();
  Monitor::ActiveGangBattle(battleId, GameUtils::MonyNum());
}

void PanelLobbySeason::OnRankClick() { OpenPopup<PanelTournamentGangScoreRankInfo>(); }
void PanelLobbySeason::OnHelpClick() { OpenPopup<PanelTournamentRule>(); }
void PanelLobbySeason::OnHistoryClick() { OpenPopup<PanelTournamentHistoryInfo>(); }

}  // namespace kx
