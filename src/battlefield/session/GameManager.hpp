#pragma once

#include <optional>

#include "app/kx.hpp"
#include "config/rewards.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/prizepool.hpp"

namespace kx {

/// Holds what several panels of a battle show: the ranks, the time left and the prizes of the camp's stages. It also
/// turns the server's notices of drops and policies into something to see.
class GameManager : public SceneSingleton<GameManager> {
  COMPONENT_CLASS(GameManager);

 public:
  using LogicRankRep = ls::protocol::battlearrange::LogicRankRep;
  using VictoryProgress = ls::protocol::battlearrange::BattlefieldVictoryProgressRes;
  using VictoryConditions = ls::protocol::battlearrange::BattlefiledVictoryConditionsRes;
  using CheckStageRep = ls::protocol::prizepool::SingleBattleCheckCampStagePrizeRep;
  using StagePrizes = OrderedMap<int32_t, path::BattlefieldCampStagePrize>;  ///< by stage

  /// All zero until the server has answered. The time left counts down in steps of half a minute.
  const LogicRankRep::Data& RankData() const { return _rankData; }
  /// The battle's end to the second, on the server's clock.
  int64_t EndTime() const { return _endTime; }
  void RequestLogicRank();
  void SetRankData(int32_t myRank, int32_t gangRank);
  Event<> OnSynLogicRankData;

  const std::optional<CheckStageRep::Data>& CheckStageData() const { return _singleBattleCheckCampStagePrizeData; }
  void RequestSingleBattleCheckCampStagePrize();
  Event<> OnSynCheckStageData;

  StagePrizes StagePrizeMap;  ///< of this battlefield
  int32_t CurStage = 0;
  static StagePrizes GetStagePrizeMap(int32_t battlefieldId);
  /// The first stage that these victory points don't reach.
  int32_t GetCurStage(int32_t winPoint) const;

  // None until the server has told them: the race by itself, the conditions when somebody asks.
  std::optional<VictoryProgress::Data> BattlefieldProgressData;
  std::optional<VictoryConditions::Data> BattlefieldVcData;
  Event<> OnSynBattlefieldProgressData, OnSynBattlefieldVcData;

 private:
  using SynCityList = client::protocol::SynCityList;
  using PolicyShowEffectRes = client::protocol::PolicyShowEffectRes;
  using NotifyCanDeclareWin = ls::protocol::battlefield::NotifyCanDeclareWin;
  using LogicSendArmyDropRep = ls::protocol::prizepool::LogicSendArmyDropRep;

  void Wake() override;
  void Start() override;
  void OnSynCityList(const SynCityList::Data&);
  void OnLogicRankRep(const LogicRankRep::Data& ranks);
  void OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& news);
  void OnVictoryProgress(const VictoryProgress::Data& race);
  void OnVictoryConditions(const VictoryConditions::Data& conditions);
  void OnCheckStageRep(const CheckStageRep::Data& stages);
  void OnLogicSendArmyDropRep(const LogicSendArmyDropRep::Data& drop);
  void OnRecvShowAddBuffEff(const PolicyShowEffectRes::Data& effect);
  void SetTimeLeft(int64_t milliseconds);
  Task CountDown();

  LogicRankRep::Data _rankData;
  int64_t _endTime = 0;
  std::optional<CheckStageRep::Data> _singleBattleCheckCampStagePrizeData;
  bool _first = true;  ///< no list of cities has come yet
  Task _countdown;
};

}  // namespace kx
