#pragma once

#include "battlefield/command/PickInfo.hpp"
#include "city/construction/BuildingLevelSheet.hpp"
#include "ui/Request.hpp"

namespace kx {

/// Tells what a building's next level brings and costs, and orders it. Its template is "panelUpgradeBuilding".
class PanelUpgradeCommonBuilding : public BuildingLevelSheet {
  COMPONENT_CLASS(PanelUpgradeCommonBuilding);

 public:
  /// `onOrdered` is called when the upgrade has been ordered.
  void Init(const PickInfo& info, Callback<> onOrdered = {});

 private:
  using LevelUpInfoRes = ls::protocol::army::CommonBuildLevelUpInfoRes;

  void OnWorkDone(const SharedRecord&);
  void RequestInfo(const RequestOptions& options);
  void OnCommonBuildLevelUpInfoRes(const LevelUpInfoRes::Data& reply);
  void CommitUpgrade();
  void OnCancel();

  PickInfo _pickInfo;
  int32_t _targetLevel = 0;
  Callback<> _onOrdered;
};

}  // namespace kx
