/*
 * Caches the reward brackets of the current battlefield. A caller asks
 * `NeedFreshCurrentBattleRewards` first and sends the request if needed; the reply is converted,
 * sorted and stored together with the battlefield's id, and then the waiting callback runs.
 */
#include "battlefield/targets/NewbieBattlefieldManager.hpp"

#include "battlefield/situation/panelSituation_info.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(NewbieBattlefieldManager) {}

void NewbieBattlefieldManager::Wake() {
  SocketWorker::AddProtListener<CheckBattlefieldRankRewardRep>(this, &Self::OnCheckBattlefieldRankReward);
}

void NewbieBattlefieldManager::OnHelp(SituationInfoType type) { OpenPopup<panelSituation_info>()->Init(type); }

bool NewbieBattlefieldManager::NeedFreshCurrentBattleRewards() const {
  return _preBattleId != GameLobbyManager::CurrentBattlefield() && !GameLobbyManager::IsNewbieBattlefield();
}

void NewbieBattlefieldManager::SendCheckBattlefieldRankReward(Callback<> func) {
  _CheckBattlefieldRankReward = std::move(func);
  // A failure runs the callback too, so the caller isn't left waiting; the brackets are then still
  // the former ones.
  Request<ls::protocol::battlefield::CheckBattlefieldRankRewardReq, CheckBattlefieldRankRewardRep>(this, {}).Else(
      [this](int32_t) { std::exchange(_CheckBattlefieldRankReward, {})(); });
}

void NewbieBattlefieldManager::OnCheckBattlefieldRankReward(const CheckBattlefieldRankRewardRep::Data& reply) {
  std::vector<BattleRankRewardInfo> rewards;
  for (const auto& bracket : reply.rewardList) rewards.push_back({bracket.min, bracket.max, bracket.rewardMap});
  SetCurrentBattleRewards(std::move(rewards));
  // The member is emptied before the call, so the callback can send a new request without its own
  // callback being lost.
  std::exchange(_CheckBattlefieldRankReward, {})();
}

void NewbieBattlefieldManager::SetCurrentBattleRewards(std::vector<BattleRankRewardInfo> rewards) {
  _battleRewards = std::move(rewards);
  // An empty list doesn't record the battlefield, so a list that was needed before still counts as
  // needed. An id of 0 isn't recorded either.
  if (_battleRewards.empty()) return;
  std::ranges::stable_sort(_battleRewards, {}, &BattleRankRewardInfo::_minRank);
  if (const int32_t battlefield = GameLobbyManager::CurrentBattlefield()) _preBattleId = battlefield;
}

}  // namespace kx
