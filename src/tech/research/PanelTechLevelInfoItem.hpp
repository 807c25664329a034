#pragma once

#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"
#include "tech/research/TechnologyManager.hpp"

namespace kx {

/// One level of a technology: what it brings, and what its study takes.
class PanelTechLevelInfoItem : public Component {
  COMPONENT_CLASS(PanelTechLevelInfoItem);

 public:
  void SetData(const TechInfo& row, int32_t seconds);
  /// Tells of another level, while year, price and time stay those of the study.
  void ShowLevel(const TechInfo& row);
  /// Marks the year and the costs that the player falls short of.
  void SetLabelsColor(const TechInfo& row, const ls::protocol::army::CheckStudyTechRes::Data& means);

 private:
  Ref<Label> _lbName, _lbTech2Name, _lbPoint, _lbDifficulty, _lbYear, _lbInfo, _lbDesc;
  Ref<Label> _lbCostPeople, _lbCostTime, _lbCostMoney, _lbCostResource;
  Ref<TextureWidget> _spCostResource;
};

}  // namespace kx
