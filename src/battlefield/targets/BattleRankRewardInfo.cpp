/*
 * Turns a bracket of ranks and its rewards into text for the rows that show them.
 */
#include "battlefield/targets/BattleRankRewardInfo.hpp"

#include "base/format.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"

namespace kx {

std::string BattleRankRewardInfo::GetRankNum() const {
  // 4 to 10 gives "4-10" and 1 to 1 gives "1". A bracket that starts beyond 100 gives its lower
  // bound alone, such as "101".
  const bool isRange = _minRank <= LAST_NAMED_RANK && _maxRank != _minRank;
  return isRange ? Format("{0}-{1}", _minRank, _maxRank) : std::to_string(_minRank);
}

std::string BattleRankRewardInfo::GetTitle() const {
  const char* key = _minRank > LAST_NAMED_RANK ? "panelSituation_ranknum1" : "panelSituation_ranknum";
  return Format(Localization::Get(key), GetRankNum());
}

std::vector<std::string> BattleRankRewardInfo::GetRewards() const {
  std::vector<std::string> texts;
  for (const auto& [id, count] : _rewards) {
    // Goods without a configuration are skipped; if none remain, the fallback text keeps the list
    // from being empty.
    if (const path::Goods* goods = GoodsManager::GetGoods(id)) texts.push_back(Format("{0}X{1}", goods->name, count));
  }
  if (texts.empty()) texts.push_back(Localization::Get("WU"));
  return texts;
}

}  // namespace kx
