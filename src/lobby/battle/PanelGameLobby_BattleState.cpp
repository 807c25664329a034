/*
 * Draws one battle card from the `BtnTypeData` that it shares with `PanelGameLobbyReturnBtn`.
 * `UpdateInfo` takes the pointer and `Draw` sets everything; after that `OnTimePassed` redraws
 * only the times and the season, through `DrawTimes` and `DrawSeason`, which `Draw` uses too. The
 * card counts nothing itself: it shows what the owner's `Tick` has left in the shared data.
 */
#include "lobby/battle/PanelGameLobby_BattleState.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/season/PanelGangMatchOver.hpp"
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::LobbyBattlecopyBean;

/// Without a text the label gives its room to the others.
void Show(const Ref<Label>& label, const std::string& text) {
  label->SetText(text);
  label->GetObject().SetActive(!text.empty());
}

/// What a press of the card does.
const char* ActionOf(int32_t state, bool isGangBattle) {
  switch (state) {
    case LobbyBattlecopyBean::Matched:
      return "BTN_ENTER_BATTLE";
    case LobbyBattlecopyBean::Running:
      return "GAME_LOBBY_RETURN_BATTLE";
    case LobbyBattlecopyBean::InRoom:
      return "BTN_VIEW_ROOM";
    case LobbyBattlecopyBean::InQueue:
      return isGangBattle ? "LOBBY_BATTLE_STATE_ROOMSTART" : "BTN_QUIT_QUEUE";
    case LobbyBattlecopyBean::Ended:
      return "BTN_GET_REWARD";
    default:
      return "BTN_CHOOSE_BATTLE";
  }
}

// Trainings use the same `state` field of the copy with numbers of their own, so `ActionOf` can't
// be asked for them.
const char* StateOfTraining(int32_t state) {
  using Card = PanelGameLobby_BattleState::BtnTypeData;
  if (state == Card::TrainingRuns) return "CARD_STATE_DRILLING";
  return state == Card::TrainingIsDone ? "CARD_STATE_DONE" : "CARD_STATE_UNSTARTED";
}

}  // namespace

COMPONENT(PanelGameLobby_BattleState) {
  Bind<&Self::_icon, &Self::_lbTitle, &Self::_nameLabel, &Self::_lbInstanceID, &Self::_stateLabel,
       &Self::_leftTimeContainer, &Self::_myTimeLabel, &Self::_spProcess, &Self::_seasonRound, &Self::_seasonName,
       &Self::_seasonTimeLb, &Self::_seasonTip, &Self::_reward, &Self::_rank, &Self::OnRewardClick, &Self::OnRankClick>(
      type);
}

bool PanelGameLobby_BattleState::BtnTypeData::IsBusy() const {
  return copy && copy->state >= 1 && copy->state != LobbyBattlecopyBean::LeftRoom;
}

int64_t PanelGameLobby_BattleState::BtnTypeData::UntilOpening() const {
  // The copy is read only after `ShowsBattle` has said yes. With a fight at 100 and the server at
  // 40 the result is 60; it may fall below 0 once the start has passed, so `DrawSeason` tests for
  // more than 0.
  if (!ShowsBattle()) return 0;
  const bool isWaiting = copy->state != LobbyBattlecopyBean::Running && copy->state != LobbyBattlecopyBean::Ended;
  return isWaiting ? startFightTime - serverCurTime : 0;
}

PanelGameLobby_BattleState::BtnTypeData::SeasonTime PanelGameLobby_BattleState::BtnTypeData::GetSeasonTime() const {
  static constexpr const char *START = "PanelSeason_After_Start", *END = "PanelSeason_After_End";
  const int64_t toRound = startNextRoundTime - serverCurTime, toFight = startFightTime - serverCurTime;
  // The order of the two starts picks the branch. With the fight at 100 and the round at 200, the
  // server at 80 gives 20 with END, and at 150 it gives 50 with START.
  if (startNextRoundTime > startFightTime) {
    if (toFight < 0 && toRound > 0) return {toRound, START};
    return {toFight, END};
  }
  // With a round time of 0, a fight at 100 and the server at 40 this gives 60 with END. A round
  // time that is set but past gives a negative number, which `Tick` takes as a sign to ask the
  // lobby again. A round at 60 skips this line and gives 20 with START.
  if (toRound < 0 && toFight > 0) return {startNextRoundTime > 0 ? toRound : toFight, END};
  return {toRound > 0 ? toRound : toFight, START};
}

void PanelGameLobby_BattleState::Wake() { PanelGameLobbyReturnBtn::OnTimePassed.Add(this, &Self::DrawTimes); }

void PanelGameLobby_BattleState::UpdateInfo(const Any& data) {
  _data = data.As<std::shared_ptr<BtnTypeData>>();
  Draw();
}

void PanelGameLobby_BattleState::Draw() {
  const bool isBusy = _data->ShowsBattle(), isTraining = _data->IsTraining();
  const int32_t state = isBusy ? _data->copy->state : 0;
  StandFor(GetObject(), state);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_campaign, "card_menu_" + ToLower(_data->type)));
  _icon->shader = _data->isLock ? "QRB/Gray" : "Unlit/Transparent Colored";
  _lbTitle->SetText(Localization::Get("CARD_MENU_TITLE_" + _data->type));
  _stateLabel->SetText(Localization::Get(isTraining ? StateOfTraining(state) : ActionOf(state, _data->IsGangBattle())));
  // What has just ended can't be pressed; the lobby is about to say how it goes on.
  _stateLabel->GetObject().Parent()->SetActive(!_data->isLock && (isBusy || !_data->copy));
  // The alliance's battle stands beside the season's round, and between seasons nobody is called to one.
  const bool isSeasonOver = _data->serverCurTime > 0 && !_data->IsSeasonRunning();
  const std::string name = _data->IsGangBattle() ? "" : _data->battleName;
  Show(_nameLabel,
       isBusy || _data->isLock || isSeasonOver ? name : Localization::Get("CARD_MENU_ABOUT_" + _data->type));
  Show(_lbInstanceID, isBusy && _data->copy->id >= 1 ? Format("ID:{0}", _data->copy->id) : "");
  const bool isRunning = !isTraining && state == LobbyBattlecopyBean::Running;
  _spProcess->GetObject().SetActive(isRunning);
  if (isRunning) _spProcess->SetValue(_data->copy->progress);
  _reward->SetActive(_data->hasReward);
  _rank->SetActive(_data->IsGangBattle());
  DrawTimes();
  // For a training `averageQueueTime` is the time left. When it has run out the lobby is asked for
  // the list; this is checked when the card is drawn in full, not at each tick.
  const bool isDrillOver = isTraining && state == BtnTypeData::TrainingRuns && _data->copy->averageQueueTime <= 0;
  if (isDrillOver) PanelGameLobbyReturnBtn::Instance()->RequestDoingBattleCopy();
}

void PanelGameLobby_BattleState::DrawSeason() {
  // The texts start empty, and `Show` hides a label whose text stays so; nothing is left over from
  // an earlier state.
  std::string round, name, time, tip;
  if (_data->IsGangBattle() && !_data->hasReward) {
    if (_data->curRound > 0) round = Format(Localization::Get("PanelSeason_Name"), _data->curRound);
    if (!round.empty() && !_data->battleName.empty()) round += "--";
    round += _data->battleName;
  }
  // A battle comes before the running season, and that before the words for its end, so at most
  // one of these is drawn.
  if (_data->ShowsBattle()) {
    if (const int64_t left = _data->UntilOpening(); left > 0) {
      tip = Format(Localization::Get("PanelSeason_OpenBattle"),
                   Utility::SecondsToTimeLeftString(static_cast<double>(left)), "");
    }
  } else if (_data->IsSeasonRunning()) {
    const auto [seconds, caption] = _data->GetSeasonTime();
    time = Localization::Get(caption) + " " + Utility::SecondsToTimeLeftString(static_cast<double>(seconds));
  } else if (_data->serverCurTime > 0) {
    const bool isOver = _data->seasonState == BtnTypeData::SeasonIsOver;
    name = Localization::Get(isOver ? "PanelSeason_Already_End" : "PanelSeason_Closing");
    if (!isOver || !_data->hasReward) tip = Localization::Get(isOver ? "PanelSeason_Tip3" : "PanelSeason_Tip2");
  }
  Show(_seasonRound, round);
  Show(_seasonName, name);
  Show(_seasonTimeLb, time);
  Show(_seasonTip, tip);
}

void PanelGameLobby_BattleState::DrawTimes() {
  // `OnTimePassed` is heard from `Wake` on, and may come before `UpdateInfo` has given any data.
  if (!_data) return;
  constexpr Color CALM{0, 0.8f, 0.8f, 1};
  const auto copy = _data->ShowsBattle() ? _data->copy : nullptr;
  const bool isDrilling = _data->IsTraining() && copy && copy->state == BtnTypeData::TrainingRuns;
  const bool isMatched = !_data->IsTraining() && copy && copy->state == LobbyBattlecopyBean::Matched;
  const bool isWaiting = copy && copy->state == LobbyBattlecopyBean::InQueue && !_data->IsGangBattle();
  // A matched battle and a training count down in `averageQueueTime`, a queue counts up in
  // `inQueueTime`. A matched copy with 12 left shows 12 and a second later 11. Other states give
  // 0, which hides the clock; so does the queue of an alliance's battle.
  const int64_t seconds = isMatched || isDrilling ? copy->averageQueueTime : isWaiting ? copy->inQueueTime : 0;
  _leftTimeContainer->SetActive(seconds > 0);
  _myTimeLabel->SetText(Utility::SecondsToTimeLeftString(static_cast<double>(seconds)));
  _myTimeLabel->SetColor(isMatched ? UIManager::ColorRed() : CALM);
  DrawSeason();
}

void PanelGameLobby_BattleState::OnRewardClick() { OpenPopup<PanelGangMatchOver>({.isDimming = false}); }

void PanelGameLobby_BattleState::OnRankClick() {
  // A role without an alliance is led to the box for joining one instead of the ranking.
  if (GameUtils::HaveGang()) {
    OpenPopup<PanelTournamentGangScoreRankInfo>();
  } else {
    OpenPopup<PanelJoinGangMessageBox>({.isDimming = false});
  }
}

}  // namespace kx
