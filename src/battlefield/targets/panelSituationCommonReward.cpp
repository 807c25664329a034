/*
 * Lists the brackets of ranks and marks the player's own. The brackets and the player's data
 * arrive through separate calls, in either order, and both end in `FreshMyRank`, which joins them
 * and fills the rows again. Ranks beyond the last named one are treated as a single rank
 * throughout.
 */
#include "battlefield/targets/panelSituationCommonReward.hpp"

#include "app/session/BattlefieldQueries.hpp"
#include "base/format.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/situation_rows.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(panelSituationCommonReward) {
  Bind<&Self::_itemParent, &Self::_myGrid, &Self::_item, &Self::_myItem, &Self::_notInRankObj, &Self::_noRanks,
       &Self::_myRankNum, &Self::_myJiFenNum, &Self::_myDesc, &Self::OnRankDesClicked, &Self::OnMyRewardDesClicked>(
      type);
}

/// Stands for all ranks that have no bracket of their own.
constexpr int32_t RANK_OF_THE_REST = BattleRankRewardInfo::LAST_NAMED_RANK + 1;

void panelSituationCommonReward::InitRanks(const std::vector<BattleRankRewardInfo>& tempInfos) {
  _infos = tempInfos;
  // Of the brackets beyond 100, the one that starts at 101 stays and stands for the rest; one from
  // 201 on is dropped.
  std::erase_if(_infos, [](const BattleRankRewardInfo& info) { return info._minRank > RANK_OF_THE_REST; });
  _noRanks->SetActive(_infos.empty());
  FreshMyRank();
}

void panelSituationCommonReward::InitMyDatas(int32_t myrank, const std::string& myjifen,
                                             const std::vector<int32_t>& goods, const Map<int32_t, int32_t>& rewards,
                                             panelSituation::BattleFieldType battleType) {
  _battleType = battleType;
  // Rank 350 becomes 101 and so finds the bracket of the rest, while the label below still shows
  // 350.
  _myRank = std::min(myrank, RANK_OF_THE_REST);
  // Entries with a count of 0 don't count as earnings. If there is nothing else, the note shows
  // and the list is empty.
  const bool earns = std::ranges::any_of(rewards, [](const auto& reward) { return reward.second > 0; });
  _notInRankObj->SetActive(!earns);
  panelSituationRewardItem::Fill(_myGrid, _myItem, earns ? goods : std::vector<int32_t>(), rewards);
  _myRankNum->SetText(myrank < 1 ? "--" : std::to_string(myrank));
  _myJiFenNum->SetText(myjifen);
  FreshMyRank();
}

void panelSituationCommonReward::FreshMyRank() {
  const auto found = std::ranges::find_if(_infos, [this](const auto& info) { return info.IsInRank(_myRank); });
  // Points into `_infos`, which must not change until the rows are filled. Comparing addresses
  // marks one row at most, even if brackets overlap.
  const BattleRankRewardInfo* mine = found == _infos.end() ? nullptr : &*found;
  const char* key = _myRank == RANK_OF_THE_REST ? "panelSituation_jieduanreward1" : "panelSituation_jieduanreward";
  // A rank outside all brackets, such as 0 when they start at 1, clears the text and marks no row.
  _myDesc->SetText(mine ? Format(Localization::Get(key), mine->GetRankNum()) : "");
  size_t index = 0;
  FillRows<panelSituationRankItem>(_itemParent, _item, _infos,
                                   [&](auto& row, const auto& info) { row.InitData(info, index++, &info == mine); });
}

void panelSituationCommonReward::OnRankDesClicked() {
  using enum SituationInfoType;
  // The fast battle is tested first, so it wins over a battle of alliances. Until `InitMyDatas`
  // has run, the type is its default.
  NewbieBattlefieldManager::OnHelp(_battleType == panelSituation::BattleFieldType::Fast ? FastReward
                                   : BattlefieldQueries::IsInGangBattle()               ? CommonRankGang
                                                                                        : CommonRank);
}

void panelSituationCommonReward::OnMyRewardDesClicked() {
  NewbieBattlefieldManager::OnHelp(SituationInfoType::CommonMyReward);
}

}  // namespace kx
