#pragma once

#include "app/Callback.hpp"
#include "city/construction/BuildingLevelSheet.hpp"

namespace kx {

/// Asks before a building is begun that was chosen in the window of internal affairs.
class PanelBuildBuilding : public BuildingLevelSheet {
  COMPONENT_CLASS(PanelBuildBuilding);

 public:
  /// `place` is that of its centre. Exactly one of the two actions is called.
  void Init(const ls::protocol::army::CreateUnitInfo& info, const Vector2D& place, const Stocks& held, Callback<> func,
            Callback<> closeFunc, const MapObjId& centre = {});

 private:
  void CommitUpgrade() { Close(_sureFunc); }
  void OnCancel() { Close(_closeFunc); }
  void Close(Callback<> action);

  Callback<> _sureFunc, _closeFunc;
};

}  // namespace kx
