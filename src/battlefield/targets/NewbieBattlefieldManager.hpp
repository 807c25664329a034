#pragma once

#include <vector>

#include "app/Callback.hpp"
#include "battlefield/targets/BattleRankRewardInfo.hpp"
#include "battlefield/targets/SituationInfoType.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

/// Serves the situation window: keeps what each rank earns on the battlefield, and opens the help on its rules.
class NewbieBattlefieldManager : public KeptSingleton<NewbieBattlefieldManager> {
  COMPONENT_CLASS(NewbieBattlefieldManager);

 public:
  static void OnHelp(SituationInfoType type);

  /// Whether the brackets that it holds are those of another battlefield. Those for newcomers have none.
  bool NeedFreshCurrentBattleRewards() const;
  /// `func` is called once the brackets are there. It takes the place of one that still waits.
  void SendCheckBattlefieldRankReward(Callback<> func);
  /// The best ranks first.
  const std::vector<BattleRankRewardInfo>& GetCurrentBattleRewards() const { return _battleRewards; }
  void SetCurrentBattleRewards(std::vector<BattleRankRewardInfo> rewards);

 private:
  using CheckBattlefieldRankRewardRep = ls::protocol::battlefield::CheckBattlefieldRankRewardRep;

  void Wake() override;
  void OnCheckBattlefieldRankReward(const CheckBattlefieldRankRewardRep::Data& reply);

  int32_t _preBattleId = -1;  ///< the battlefield that the brackets are of
  std::vector<BattleRankRewardInfo> _battleRewards;
  Callback<> _CheckBattlefieldRankReward;
};

}  // namespace kx
