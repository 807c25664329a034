#pragma once

#include "battlefield/result/BattleResultData.hpp"
#include "engine/ui.hpp"

/// The pages of a battle's result that are all figures.
namespace kx {

/// A line of the player's income: for his rank, for his score, in all, for his VIP level, for his alliance's rank.
class PanelNewBattlefieldResult_PersonalIncome : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_PersonalIncome);

 public:
  void SetData(const BattleResultData::ClientPrivateIncomeBean& income);

 private:
  Ref<Label> _rank, _score, _total, _vip, _gangRank;
};

/// A line of the alliance's income: for its rank, for its cities, and how many those are.
class PanelNewBattlefieldResult_GangIncome : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_GangIncome);

 public:
  void SetData(const BattleResultData::ClientGangIncomeBean& income);

 private:
  Ref<Label> _rank, _cityAddition, _cityNum;
};

/// What the incomes are made of.
class PanelNewBattlefieldResult_Page2 : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page2);

 public:
  void SetData(const BattleResultData& data);

 private:
  Ref<PanelNewBattlefieldResult_PersonalIncome> _personalGoldIncome2, _personalScoreIncome2;
  Ref<PanelNewBattlefieldResult_GangIncome> _gangScoreIncome;
  Ref<Label> _vipTitle;
};

/// The player's statistics.
class PanelNewBattlefieldResult_Page5 : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page5);

 public:
  void SetData(const BattleResultData& data);

 private:
  void RefreshBuildData(const BattleResultData& data);
  void RefreshPersonalData(const BattleResultData& data);

  Ref<Label> _killCountLabel, _lostCountLabel, _produceCountLabel, _kingArmyCountLabel, _levelLabel, _armyCountLabel,
      _leaderLabel, _rankLabel;
  Ref<Object> _builds;  ///< a line for each of `BUILD_KINDS`
  Ref<Grid> _resources;
  Ref<Object> _go_item_personalInfo, _noResources;
};

}  // namespace kx
