/*
 * Turns the day reward rows of one battlefield into bands of ranks sorted by first rank, and works
 * out what a band pays with a percentage on top.
 */
#include "config/DayRewardBand.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/rewards.hpp"

namespace kx::path {

std::vector<DayRewardBand> DayRewardBand::AllOf(const TBattlefieldDayReward& table, int32_t battlefield) {
  std::vector<DayRewardBand> bands;
  for (const BattlefieldDayReward& row : table) {
    const std::string& text = row.rank.Stored();
    const std::vector<int32_t> ranks = base::ParseNumbers(text, "#,");
    if (row.id != battlefield || ranks.empty()) continue;
    // "5#" is rank 5 alone, "4,10" covers ranks 4 to 10, and a lone "0" stands for everybody.
    const Kind kind = text.find('#') != text.npos ? OneRank : ranks.size() > 1 ? Range : Everybody;
    // The band points into the table, which has to outlive it.
    bands.push_back({&row, kind, ranks[0], kind == Range ? ranks[1] : ranks[0]});
  }
  std::ranges::stable_sort(bands, {}, &DayRewardBand::first);
  return bands;
}

std::vector<std::pair<int32_t, int32_t>> DayRewardBand::Rewards(int32_t closePlus) const {
  // Multiplied in 64 bits and rounded towards zero: 55 with 10 percent on top gives 60.
  const auto raised = [&](int32_t count) { return static_cast<int32_t>(count * (100 + int64_t{closePlus}) / 100); };
  std::vector<std::pair<int32_t, int32_t>> rewards = {{Good::CRYSTALS, raised(row->crystal)},
                                                      {Good::GOLD, raised(row->gold)},
                                                      {Good::BATTLE_EXPERIENCE, raised(row->exp)}};
  for (const std::vector<int32_t>& pair : base::ParseRows(row->goods.Stored(), ";", ",")) {
    // Incomplete pairs are skipped, and goods beyond SLOTS entries, the three above included, are
    // dropped.
    if (pair.size() < 2 || rewards.size() == SLOTS) continue;
    rewards.emplace_back(pair[0], pair[0] == Good::DIAMONDS ? raised(pair[1]) : pair[1]);
  }
  return rewards;
}

}  // namespace kx::path
