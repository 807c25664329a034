#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// What the ranks from `_minRank` to `_maxRank` get at the end of a battle.
struct BattleRankRewardInfo {
  /// All ranks beyond it are one bracket.
  static constexpr int32_t LAST_NAMED_RANK = 100;

  int32_t _minRank = 0, _maxRank = 0;
  Map<int32_t, int32_t> _rewards;  ///< counts by goods

  bool IsInRank(int32_t rank) const { return _minRank <= rank && rank <= _maxRank; }
  /// "1", "4-10".
  std::string GetRankNum() const;
  std::string GetTitle() const;
  /// A text for each kind of goods, or one that says "none".
  std::vector<std::string> GetRewards() const;
};

}  // namespace kx
