/*
 * Declares the popup that is filled once, through `InitData`, from a drill's item and the server's
 * reward; the item is only read during that call and isn't kept.
 */
#pragma once

#include "officer/training/panelMilitaryTrainingItem.hpp"

namespace kx {

/// What a drill has brought.
class panelMilitaryTrainingGetReward : public Component {
  COMPONENT_CLASS(panelMilitaryTrainingGetReward);

 public:
  void InitData(const panelMilitaryTrainingItem& drill,
                const lobby::protocol::drill::LobbyDrillRewardRes::Data& reward);

 private:
  void OnCancel();

  Ref<Label> m_Battle_Name, m_Officer_Num, m_Officer_Strength, m_Exp_Value, m_Gold_Num, m_Special_Name;
  Ref<TextureWidget> m_Battle_Icon, m_Special_Icon;
  Ref<Object> m_Special_Obj;
};

}  // namespace kx
