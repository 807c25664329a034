#pragma once

#include "battlefield/targets/VictoryVote.hpp"

namespace kx {

/// The situation window's targets in a fast battle: the time that is left, how the player stands among those who are
/// still in it, the vote on victory, and the way to give up.
class panelSituationFastTarget : public Component {
  COMPONENT_CLASS(panelSituationFastTarget);

 public:
  void InitData(const VictoryVote::Record& data);

 private:
  void OnBattleDesClicked();
  void OnTouXiangClicked();

  Ref<Label> _leftTimeLabel, _gangRank, _gerenRank, _gerenJifen;
  Ref<VictoryVote> _vote;
};

}  // namespace kx
