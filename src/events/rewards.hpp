#pragma once

#include <vector>

#include "base/text.hpp"
#include "net/text.hpp"
#include "store/boxes/ShowInfo.hpp"

namespace kx {

/// Goods as tables write them: "13,200|8086,1". Entries of another form are skipped, and what is no number reads 0.
inline std::vector<ShowInfo> ParseRewards(const kxio::Text& text, std::string_view between = "|") {
  std::vector<ShowInfo> rewards;
  for (const auto& entry : base::ParseRows<int32_t>(text.Stored(), between, ",", 0)) {
    if (entry.size() == 2) rewards.push_back({entry[0], entry[1]});
  }
  return rewards;
}

}  // namespace kx
