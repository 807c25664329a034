#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class CountPicker;

/// Lets the player divide a troop: on the left those who stay, on the right the new troop. Whoever opens it sends the
/// request.
class PanelSplitArmy : public Component {
  COMPONENT_CLASS(PanelSplitArmy);

 public:
  /// `troopId` is the weapon type. `callback` gets the size of the new troop.
  void Init(int32_t troopId, int32_t troopNum, const std::string& troopName1, Callback<int32_t> callback,
            int32_t woundNum);

  void OnSeparateArmyBtnClick();
  void Close();

 private:
  void UpdateSeparateInfo();
  void ShowSide(const Object& side, int32_t count, int32_t wounded) const;

  Ref<Object> _left, _right;
  Ref<CountPicker> _count;  ///< the size of the new troop
  int32_t _armyId = -1;
  int32_t _armyCountTotal = 0, _woundNum = 0;
  Callback<int32_t> _onSeparateCallBack;
};

}  // namespace kx
