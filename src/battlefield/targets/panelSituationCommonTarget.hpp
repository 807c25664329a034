#pragma once

#include "battlefield/targets/VictoryVote.hpp"

namespace kx {

/// The situation window's targets on a common battlefield: the time that is left, the goals and the vote on victory.
class panelSituationCommonTarget : public Component {
  COMPONENT_CLASS(panelSituationCommonTarget);

 public:
  void InitData(const VictoryVote::Record& data);

 private:
  void FreshDesc(bool isGangBattle);
  void OnBattleDesClicked();

  Ref<Label> _leftTimeLabel, _battle_des_bottom;
  Ref<Object> _descParent, _descItem;
  Ref<VictoryVote> _vote;
};

}  // namespace kx
