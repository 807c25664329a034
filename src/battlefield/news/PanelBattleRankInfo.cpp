/*
 * Shows the player's and the alliance's ranks, the time left and the alliance flag, all read from
 * GameManager and the lobby's role data. Start draws once and again whenever OnSynLogicRankData
 * fires. The buttons lead to the ranking, the alliance and the map, and none of them reacts in the
 * teaching battle.
 */
#include "battlefield/news/PanelBattleRankInfo.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/UIGangFlag.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/session/GameManager.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "engine/motion/tween.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelBattleRankInfo) {
  Bind<&Self::_lbl_personalRank, &Self::_lbl_gangRank, &Self::_lbl_time, &Self::_lbl_gang, &Self::_go_gangFlag,
       &Self::OnBtnMyRank, &Self::OnBtnGangRank, &Self::OnBtnMap>(type);
}

void PanelBattleRankInfo::Start() {
  GameManager::Instance()->OnSynLogicRankData.Add(this, &Self::UpdatePanel);
  UpdatePanel();
}

void PanelBattleRankInfo::UpdatePanel() {
  constexpr int64_t HOUR = 3'600'000;
  const auto& ranks = GameManager::Instance()->RankData();
  // A rank of 0 means no rank yet.
  const auto spell = [](int32_t rank) { return rank == 0 ? "--" : std::to_string(rank); };
  _lbl_personalRank->SetText(spell(ranks.roleRank));
  _lbl_gangRank->SetText(spell(ranks.gangRank));
  _lbl_time->SetText(ranks.startTime == 0 ? "--" : UtilityTools::TimeParseToDHOrHM(ranks.leftTime));
  // With more than an hour left, the label's colour tween is stopped after a delay and the text
  // turns white. At an hour or less no stop is scheduled here.
  if (ranks.leftTime > HOUR) CallLater(&Self::TimeStopTween, 3);

  const bool hasGang = GameUtils::HaveGang();
  _lbl_gang->SetKey(hasGang ? "PanelBattleProgress_GangRank" : "PanelBattleProgress_JoinGang");
  _lbl_gang->SetColor({1, 1, 1, 1});
  // The colour tween runs only for a player without an alliance, whose label invites to join one.
  _lbl_gang->GetObject().Get<TweenColor>()->SetEnabled(!hasGang);
  PanelJoinGangMessageBox::CalmPrompt(_lbl_gang);
  ShowGangFlag();
}

void PanelBattleRankInfo::ShowGangFlag() {
  const bool hasGang = GameUtils::HaveGang();
  // Without an alliance an empty flag is passed, so the one shown before does not stay.
  _go_gangFlag->UpdateView(
      hasGang ? GameLobbyManager::RoleData.honorInfo.gangFlagBean : protocol::common::GangFlagBean(), true);
}

void PanelBattleRankInfo::TimeStopTween() {
  _lbl_time->GetObject().Get<TweenColor>()->SetEnabled(false);
  _lbl_time->SetColor({1, 1, 1, 1});
}

void PanelBattleRankInfo::OnBtnMyRank() {
  if (GameLobbyManager::IsTeachBattle) return;
  PanelWarNews::Open()->JumpToTab(PanelWarNews::PanelWarNews_Rank_Commander);
  Monitor::ClickZhanKuang();
}

void PanelBattleRankInfo::OnBtnGangRank() {
  if (GameLobbyManager::IsTeachBattle) return;
  ShowGangFlag();
  // A player without an alliance gets the prompt to join and leaves here, so the click is not
  // reported to Monitor.
  if (!GameUtils::HaveGang()) return PanelJoinGangMessageBox::Open();
  PanelManageGang::Open();
  Monitor::ClickZhanKuang();
}

void PanelBattleRankInfo::OnBtnMap() {
  if (!GameLobbyManager::IsTeachBattle) SitutationManager::ShowPanel();
}

}  // namespace kx
