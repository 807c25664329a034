#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace kx::path {

struct BattlefieldDayReward;
struct TBattlefieldDayReward;

/// Ranks that earn the same on a day of a battle: a row of "tbattlefield_day_reward", read.
struct DayRewardBand {
  enum Kind { OneRank, Range, Everybody };
  /// Crystals, gold, experience and two further kinds of goods.
  static constexpr size_t SLOTS = 5;

  /// Those of a battlefield, the best ranks first. A rank belongs to the first one that holds it.
  static std::vector<DayRewardBand> AllOf(const TBattlefieldDayReward& table, int32_t battlefield);

  bool Holds(int32_t rank) const { return kind == Everybody || (first <= rank && rank <= last); }
  /// Goods and counts by slot. A VIP's bonus, in percent, raises the first three and diamonds.
  std::vector<std::pair<int32_t, int32_t>> Rewards(int32_t closePlus) const;

  const BattlefieldDayReward* row = nullptr;
  Kind kind = Everybody;
  int32_t first = 0, last = 0;
};

}  // namespace kx::path
