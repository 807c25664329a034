#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/common.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// Supplies the troops around a centre or a ship. It has no template yet.
class PanelSupply : public Component {
 public:
  /// A ship has the level -1. `onCmdEnd` is called when it closes or has sent supplies, `onAirDrop` when the player
  /// wants them dropped elsewhere, with whether allies get a share.
  void Init(const MapObjId& id, int32_t centerBuildingLevel, Callback<> onCmdEnd, Callback<bool> onAirDrop) {
    _id = id;
    _centerBuildingLevel = centerBuildingLevel;
    _onCmdEnd = std::move(onCmdEnd);
    _onStartAirDrop = std::move(onAirDrop);
  }

  void OnAirDrop() {
    if (!_onStartAirDrop) return;
    _onStartAirDrop(_hasAllies);
    ClosePopup(this);
  }

 private:
  MapObjId _id;
  int32_t _centerBuildingLevel = -1;
  bool _hasAllies = false;
  Callback<> _onCmdEnd;
  Callback<bool> _onStartAirDrop;
};

}  // namespace kx
