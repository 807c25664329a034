#pragma once

#include <string>
#include <vector>

#include "battlefield/situation/panelSituation.hpp"
#include "battlefield/targets/BattleRankRewardInfo.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The situation window's rewards: what each rank earns, and what the player would get if the battle ended now.
class panelSituationCommonReward : public Component {
  COMPONENT_CLASS(panelSituationCommonReward);

 public:
  void InitRanks(const std::vector<BattleRankRewardInfo>& tempInfos);
  /// `goods` are the keys of `rewards` in the order in which they are shown.
  void InitMyDatas(int32_t myrank, const std::string& myjifen, const std::vector<int32_t>& goods,
                   const Map<int32_t, int32_t>& rewards, panelSituation::BattleFieldType battleType);

 private:
  void FreshMyRank();
  void OnRankDesClicked();
  void OnMyRewardDesClicked();

  std::vector<BattleRankRewardInfo> _infos;
  int32_t _myRank = 0;
  panelSituation::BattleFieldType _battleType{};

  Ref<Object> _itemParent, _myGrid, _item, _myItem, _notInRankObj, _noRanks;
  Ref<Label> _myRankNum, _myJiFenNum, _myDesc;
};

}  // namespace kx
