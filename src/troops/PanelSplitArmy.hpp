#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets the player divide a troop: on the left those who stay, on the right the new troop. Whoever opens it sends the
/// request.
class PanelSplitArmy : public Component {
  COMPONENT_CLASS(PanelSplitArmy);

 public:
  /// `troopId` is the weapon type. `callback` gets how many are to be split off.
  void Init(int32_t troopId, int32_t troopNum, const std::string& troopName1, Callback<int32_t> callback,
            int32_t woundNum);

  void OnSliderDrag();
  void OnInputSubmit();
  void OnClickSubBtn() { SetCount(_armyCountR - 1); }
  void OnClickAddBtn() { SetCount(_armyCountR + 1); }
  void OnPressSubBtn(Ref<Object>, bool isPressing) { Press(isPressing, -1); }
  void OnPressAddBtn(Ref<Object>, bool isPressing) { Press(isPressing, 1); }
  void OnSeparateArmyBtnClick();
  void Close();

 private:
  void SetCount(int32_t count);
  void ShowCount(int32_t count);
  void ShowSide(const Object& side, int32_t count, int32_t wounded) const;
  void Press(bool isPressing, int32_t step);
  Task PressingBtns(int32_t step);

  Ref<Object> _left, _right;
  Ref<Slider> _sliderChangeNum;
  Ref<TextInput> _input;

  int32_t _armyId = -1;
  int32_t _armyCountTotal = 0, _armyCountR = 0, _woundNum = 0;
  Callback<int32_t> _onSeparateCallBack;
};

}  // namespace kx
