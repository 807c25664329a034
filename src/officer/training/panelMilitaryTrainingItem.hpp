#pragma once

#include "app/kx.hpp"
#include "config/officer.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/drill.hpp"

namespace kx {

/// One drill: its officers, its time, its rewards, and the button that starts it or collects the rewards.
class panelMilitaryTrainingItem : public Component {
  COMPONENT_CLASS(panelMilitaryTrainingItem);

 public:
  using DrillInfo = lobby::protocol::drill::DrillInfo;

  /// Null when the table has no such drill.
  static const path::MilitaryTraining* RowOfDrill(int32_t drillId);
  static TexturePtr PictureOf(const path::MilitaryTraining& row);
  /// "1h30m", "5m0s", "59s", "0".
  static std::string TimeText(int64_t seconds);

  /// The drill must have a row.
  void InitData(const DrillInfo& drill);
  void SetAllOfficerData(const List<lobby::protocol::drill::DrillOfficer>& officers);
  void StartTraining();

  const DrillInfo& Drill() const { return _drill; }
  const path::MilitaryTraining& Row() const { return *m_stData; }
  int32_t Strength() const;

 private:
  void SetTrainBtnStatus(int32_t state);
  void EndTraining();
  /// The bonus that the officers may add to a reward, as the text that follows it.
  std::string GetFormulaResult(float reward) const;

  Ref<Label> m_TrainName, m_level, m_Time, m_Reward_1, m_Reward_2, m_Reward_3, m_Strength, m_Officer_Num, m_BtnLabel;
  Ref<TextureWidget> m_train_icon, m_Reward_icon_3;
  Ref<SpriteWidget> m_Background;
  Ref<Button> m_Btn_Obj;
  Ref<Object> m_Slots, m_OfficerItem, m_Bottom_Obj, m_DoneMark, m_Underway;

  DrillInfo _drill;
  const path::MilitaryTraining* m_stData = nullptr;
  int64_t m_time = 0;  ///< seconds that were left when `InitData` was called
};

}  // namespace kx
