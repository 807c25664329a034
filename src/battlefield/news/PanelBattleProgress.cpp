/*
 * Shows the state that GameManager, the mission manager and server messages supply, keeping none
 * of the race itself. Start subscribes first, then draws what is already known and asks the server
 * for the rest; from then on events and replies redraw their own part. UpdatePanel also places the
 * stage box, since it depends on both the race and the stage data, whichever arrives last. The
 * vote button follows the server's state number through ShowVoteButton.
 */
#include "battlefield/news/PanelBattleProgress.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/news/ProgressSide.hpp"
#include "battlefield/session/GameManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/battlefield.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

/// Where the brackets around a short name open and close.
std::optional<std::pair<size_t, size_t>> FindShortName(const std::string& name) {
  // The first opening and the last closing bracket count, so "Iron Guard(IG)" gives 10 and 13. A
  // name that starts with a bracket is refused, as nothing would be left in front of it. With no
  // opening bracket, `open` is npos, the largest value, and `close < open` catches that.
  const size_t open = name.find('('), close = name.rfind(')');
  if (open == 0 || close == std::string::npos || close < open) return {};
  return std::pair(open, close);
}

/// Whether it is the leading alliance that declares victory here.
bool IsFirstVoteType() {
  // A battlefield without a config entry counts as not being of this type.
  const auto& battlefields = ResourceLoader::ConfigSets().GetConfig<path::TBattlefield>();
  const auto* battlefield = battlefields.Get(GameLobbyManager::CurrentBattlefield());
  return battlefield && battlefield->voteType == 1;
}

}  // namespace

COMPONENT(PanelBattleProgress) {
  Bind<&Self::_progress, &Self::_owner, &Self::_enemy, &Self::_lbl_leftTime_d, &Self::_lbl_leftTime_h,
       &Self::_lbl_leftTime_unit_d, &Self::_lbl_leftTime_unit_h, &Self::_go_stageBox, &Self::_go_stageBoxBg,
       &Self::_stageRoom, &Self::_spr_tip, &Self::_voteBtn, &Self::_lbl_stageNeedVPoint, &Self::_newbieObj,
       &Self::_newbieFinishObj, &Self::_newbieNotFinishObj, &Self::_fastBattleObj, &Self::_newbiePercentLabel,
       &Self::_fastBattlePlayerNumLabel, &Self::_fastBattleGangNumLabel, &Self::isMainUI>(type);
  Bind<&Self::ShowVotePanel, &Self::OnNewbieTaskClicked, &Self::OnProgressClick>(type);
}

std::string PanelBattleProgress::RemoveShortName(const std::string& name) {
  const auto brackets = FindShortName(name);
  // Text behind the closing bracket is kept and joined to the front. If the bracket is the last
  // character, the second substr starts at the very end, which is allowed and gives an empty
  // string.
  return brackets ? name.substr(0, brackets->first) + name.substr(brackets->second + 1) : name;
}

std::string PanelBattleProgress::GetShortName(const std::string& name) {
  const auto brackets = FindShortName(name);
  return brackets ? name.substr(brackets->first + 1, brackets->second - brackets->first - 1) : name;
}

void PanelBattleProgress::Start() {
  // Listeners come before the requests below, so that no answer finds the panel without a handler.
  // The updates after it show data that came before the panel did, for which no event will fire
  // again.
  AddListener();
  UpdatePanel();
  UpdateNewbieButton();
  UpdateFastButton(CommonInfoManager::LeftPlayerNum(), CommonInfoManager::LeftGangNum());
  Tell<ls::protocol::battlefield::CheckMyVoteBoxStateReq>({});
  if (!GameManager::Instance()->StagePrizeMap.IsEmpty())
    GameManager::Instance()->RequestSingleBattleCheckCampStagePrize();
  Run(AddGuide());
}

void PanelBattleProgress::AddListener() {
  GameManager::Instance()->OnSynBattlefieldProgressData.Add(this, &Self::UpdatePanel);
  GameManager::Instance()->OnSynCheckStageData.Add(this, &Self::UpdatePanel_StageBox);
  // The mission manager may be absent; the count can then still come by LogicNoobMissionNumRep,
  // but ShowNewbieCount hides the button.
  if (const auto missions = BattleMissionManager::Instance())
    missions->OnMissionChanged.Add(this, &Self::UpdateNewbieButton);
  SocketWorker::AddProtListener<LogicDipHaveNew>(this, &Self::OnLogicDipHaveNew);
  SocketWorker::AddProtListener<LogicNoobMissionNumRep>(this, &Self::OnNewbieMissonChange);
  SocketWorker::AddProtListener<UpdateBattlefieldSimpleInfo>(this, &Self::OnUpdateBattlefieldSimpleInfo);
  SocketWorker::AddProtListener<CheckMyVoteBoxStateRep>(this, &Self::OnCheckMyVoteBoxStateRep);
  SocketWorker::AddProtListener<DeclareWinVoteRep>(this, &Self::OnDeclareWinVoteRep);
  SocketWorker::AddProtListener<NotifyCanDeclareWin>(this, &Self::OnNotifyCanDeclareWin);
  SocketWorker::AddProtListener<SynGangRelationship>(this, &Self::OnSynGangRelationship);
}

Task PanelBattleProgress::AddGuide() {
  // The guide waits until no popup is open and the first login is over, checking both together.
  co_await Until([] { return !UIManager::Popuping() && !PlayerManager::Instance()->IsFirstLogin; });
  LobbyGuideManager::AddSituationGuide1(&GetObject());
}

// The race.

void PanelBattleProgress::UpdatePanel() {
  const auto& race = GameManager::Instance()->BattlefieldProgressData;
  // Before the first race data the strip is left as it is; OnSynBattlefieldProgressData calls this
  // again.
  if (!race) return;
  _progress->SetActive(true);
  ShowLeftTime(race->leftTime);
  _owner->Show({NameOf(race->ownerName, race->ownerId, "BATTLE_FIELD_RESULT_CAMP_SELF"), race->ownerId,
                race->ownerBadge, race->ownerRank, race->ownerWinPoint},
               race->needWinPoint, isMainUI);
  _enemy->Show({NameOf(race->enemyName, race->enemyId, "BATTLE_FIELD_RESULT_CAMP_OTHER"), race->enemyId,
                race->enemyBadge, race->enemyRank, race->enemyWinPoint},
               race->needWinPoint, isMainUI);
  UpdatePanel_StageBox();
}

void PanelBattleProgress::ShowLeftTime(int64_t milliseconds) {
  // Two units are shown, days and hours or else hours and minutes. 93,600,000 ms are 26 hours and
  // show as 01 and 02 with the units for days and hours; 5,400,000 ms show as 01 and 30 with hours
  // and minutes. Parts of a minute are dropped, and a negative time shows as zero.
  const int64_t minutes = std::max<int64_t>(milliseconds, 0) / 60'000, hours = minutes / 60, days = hours / 24;
  _lbl_leftTime_d->SetText(fmt::format("{:02}", days > 0 ? days : hours));
  _lbl_leftTime_h->SetText(fmt::format("{:02}", days > 0 ? hours % 24 : minutes % 60));
  _lbl_leftTime_unit_d->SetText(ToUpper(Localization::Get(days > 0 ? "CN_TIME_D" : "CN_TIME_H")));
  _lbl_leftTime_unit_h->SetText(ToUpper(Localization::Get(days > 0 ? "CN_TIME_H" : "CN_TIME_M")));
}

std::string PanelBattleProgress::NameOf(const Text& name, int64_t side, std::string_view prefix) const {
  // Which side is ours is spelled out only in a personal battle and outside the main UI.
  const bool hasPrefix = !isMainUI && GameLobbyManager::IsInPersonalBattle();
  // Camps may be named by keys, also where they stand for a missing alliance; alliances are named by players.
  const std::string shown = MapObjId::isPlayerGang(side) ? name.Verbatim() : NameToShow(name);
  return (hasPrefix ? Localization::Get(prefix) + ":" : "") + RemoveShortName(shown);
}

// Marks the next stage on the owner's bar at the points it needs. It needs the prizes, the stage
// data and the race, and does nothing until all three are there.
void PanelBattleProgress::UpdatePanel_StageBox() {
  const GameManager& manager = *GameManager::Instance();
  const auto& stages = manager.CheckStageData();
  if (manager.StagePrizeMap.IsEmpty() || !stages || !manager.BattlefieldProgressData) return;
  const auto last = static_cast<int32_t>(manager.StagePrizeMap.Size());
  // With five stages and two reached, the third is marked; once all are reached, the last stays
  // marked. A prize is waiting while fewer have been taken than stages reached: one taken of two
  // reached is enough.
  const int32_t marked = stages->serverCurStage < last ? stages->serverCurStage + 1 : last;
  const bool isWaiting = std::cmp_less(stages->gainedStagePrizes.Size(), stages->serverCurStage);
  _go_stageBox->SetActive(true);
  _go_stageBoxBg->SetActive(isWaiting);
  const auto* prize = manager.StagePrizeMap.Find(marked);
  if (!prize) {
    return Log::Error("battle id={} can't find stage prize when stage={}", GameLobbyManager::CurrentBattlefield(),
                      marked);
  }
  _lbl_stageNeedVPoint->SetText(std::to_string(prize->needVPoint));
  // The layout is settled before the bar is measured, because the box is placed by the bar's
  // position and width.
  World::Current().Service<Screen>().Settle();
  const Widget& bar = *_owner->Bar()->GetObject().Get<Widget>();
  const float share = ShareOf(prize->needVPoint, manager.BattlefieldProgressData->needWinPoint);
  Vec3 place = _go_stageBox->WorldPosition();
  // The share is measured along the bar in its own coordinates and then turned into world ones:
  // 0.3 of a bar that starts at -200 and is 400 wide is -80. Only x is replaced, so the box keeps
  // its height.
  place.x = bar.GetObject().ToWorld({bar.Box().x + share * bar.Width(), 0, 0}).x;
  _go_stageBox->SetWorldPosition(place);
  // The last stage is not shown as a goal, so the box disappears there unless a prize is still
  // waiting.
  _go_stageBox->SetActive(isWaiting || marked != last);
  _stageRoom->SetActive(_go_stageBox->IsActiveSelf());
}

// The buttons beside it.

void PanelBattleProgress::ShowVoteButton(int32_t state) {
  // A number outside the enum leaves the button as it was. "champion" is for declaring; "other"
  // serves both voting and having voted, and its effect shows only while a vote is open to the
  // player. Newbie battlefields have no vote button.
  if (state < Nothing || state > HasVoted) return;
  _voteBtn->SetActive(state != Nothing && !GameLobbyManager::IsNewbieBattlefield());
  _voteBtn->Find("champion")->SetActive(state == MayDeclare);
  _voteBtn->Find("other")->SetActive(state != MayDeclare);
  _voteBtn->Find("other/effect")->SetActive(state == MayVote);
}

void PanelBattleProgress::OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply) {
  // Only a successful vote changes the button, and one that is hidden is not brought back by the
  // reply.
  if (reply.retCode == 0 && _voteBtn->IsActiveSelf()) ShowVoteButton(HasVoted);
}

void PanelBattleProgress::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& news) {
  constexpr int32_t MAY_DECLARE = 1, VOTE_RUNS = 2;
  // The right to declare needs the matching notice, a battlefield of the first vote type, and the
  // player's own alliance in the notice. If one of these fails, a notice of type 1 hides the
  // button for this player.
  const bool isOurTurn = news.notifyType == MAY_DECLARE && IsFirstVoteType() &&
                         news.gangId == PlayerManager::Instance()->MainPlayer()._ganId;
  ShowVoteButton(isOurTurn ? MayDeclare : news.notifyType == VOTE_RUNS ? MayVote : Nothing);
}

/// Who joins the leading alliance may declare its victory, and who leaves it may not.
void PanelBattleProgress::OnSynGangRelationship(const SynGangRelationship::Data&) {
  Tell<ls::protocol::battlefield::CheckMyVoteBoxStateReq>({});
}

void PanelBattleProgress::UpdateNewbieButton() {
  if (const auto missions = BattleMissionManager::Instance()) ShowNewbieCount(missions->GetNewbieAllfinishedNum());
}

void PanelBattleProgress::ShowNewbieCount(int32_t finished) {
  const auto missions = BattleMissionManager::Instance();
  // The total is zero without a mission manager or outside a newbie battlefield, and zero hides
  // the button. With 3 of 5 finished, "3/5" is put into the localized text.
  const int32_t total = missions && GameLobbyManager::IsNewbieBattlefield() ? missions->GetNewbieAllNum() : 0;
  _newbieObj->SetActive(total > 0);
  if (total == 0) return;
  _newbieNotFinishObj->SetActive(finished < total);
  _newbieFinishObj->SetActive(finished >= total);
  _newbiePercentLabel->SetText(
      Format(Localization::Get("panelSituation_newbiepercent"), Format("{0}/{1}", finished, total)));
}

void PanelBattleProgress::UpdateFastButton(int32_t playerNum, int32_t gangNum) {
  // A count below 1 shows as "--", so zero and a number not yet known look the same.
  const auto spell = [](int32_t count) { return count >= 1 ? std::to_string(count) : "--"; };
  _fastBattleObj->SetActive(GameLobbyManager::IsFastBattlefield());
  _fastBattlePlayerNumLabel->SetText(Localization::Get("FastBattlePlayer") + spell(playerNum));
  _fastBattleGangNumLabel->SetText(Localization::Get("FastBattleGang") + spell(gangNum));
}

void PanelBattleProgress::ShowVotePanel() { SitutationManager::ShowPanel(); }

void PanelBattleProgress::OnNewbieTaskClicked() {
  // The teaching battle ignores this click.
  if (!GameLobbyManager::IsTeachBattle) SitutationManager::ShowPanel();
}

void PanelBattleProgress::OnProgressClick() { PanelWarNews::Open()->JumpToTab(PanelWarNews::PanelWarNewsSituation); }

}  // namespace kx
