#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "app/session/BattlefieldQueries.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

namespace path {
struct BattlefieldLegacy;
struct Goods;
}  // namespace path

/// Any other value: the battle is over without a placing.
enum class BattleResult : int32_t { Champion = 1, Win = 2, Lose = 3 };

/// How a battle ended for the player, whether its own server tells it or, later, the lobby.
struct BattleResultData {
  struct RecordInfo {
    int32_t _total = 0;  ///< the most during the battle
    int32_t _curr = 0;   ///< at its end
  };
  struct RewardGood {
    const path::Goods* _good = nullptr;
    int32_t _num = 0;
  };
  /// How an alliance stood.
  struct ClientVPointDetail {
    std::string name;  ///< fit to be shown
    protocol::common::GangFlagBean flag;
    int32_t rank = 0, score = 0;

    bool IsValid() const { return !name.empty(); }
  };
  /// In both kinds of income -1 marks a figure that doesn't apply.
  struct ClientPrivateIncomeBean {
    int32_t rankIncome = 0, scoreIncome = 0, totalIncome = 0;
    int32_t vipAddition = 0, gangRankAddition = 0, vipPercent = 0, gangRankPercent = 0;
  };
  struct ClientGangIncomeBean {
    int32_t rankIncome = 0, totalIncome = 0, gangRankAddition = 0, gangRankPercent = 0;
    int32_t cityNumAddition = 0, cityNumPercent = 0, cityNum = 0;
  };

  /// The keys of `_builds`.
  static constexpr int32_t BUILD_KINDS[] = {Kind::CITY, Kind::VILLAGE, Kind::FORTRESS, Kind::RESOURCE_DISTRICT,
                                            Kind::PORT};

  static BattleResultData Of(const ls::protocol::battlefield::NotifyBattlefieldClose::Data& notice);
  static BattleResultData Of(const lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes::Data& detail);
  /// "??" for a reason that the tables don't know.
  static std::string GetCloseCause(const std::string& reasonId, const List<Text>& param);

  BattleMemberType BattleType() const;

  int32_t _id = 0;                                   ///< of this run of the battlefield
  int32_t _battlefieldId = 0;                        ///< in the tables
  const path::BattlefieldLegacy* _battle = nullptr;  ///< null when they don't know it
  BattleResult _result{};
  int32_t _duration = 0;  ///< seconds
  float _progress = 0;
  std::string _closeCause;
  bool _isInLobby = false, _hasReceived = false;

  int32_t _personalPoints = 0, _personalEvaluate = 0;
  int32_t _personalRank = 0;  ///< below 1 for none
  std::vector<RewardGood> _goods;
  ClientPrivateIncomeBean _privateGoldIncome, _privateExpIncome, _privateScoreIncome;

  ClientVPointDetail selfVPointDetail, otherVPointDetail;  ///< the player's alliance, and the champion
  int32_t _gangRank = 0, _gangRankSize = 0;
  int32_t _copperCup = 0, _silverCup = 0, _goldCup = 0;
  ClientGangIncomeBean _gangGoldIncome, _gangExpIncome, _gangScoreIncome;

  int32_t _level = 0, _killCount = 0, _lostCount = 0, _produceCount = 0, _kingArmyCount = 0;
  int32_t _armyCount = 0, _maxArmyCount = 0, _leaderPoint = 0, _maxLeaderPoint = 0;
  OrderedMap<int32_t, RecordInfo> _builds, _resources;  ///< the latter by goods
};

}  // namespace kx
