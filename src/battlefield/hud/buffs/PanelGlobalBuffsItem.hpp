#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

namespace path {
struct Buff;
}

/// One buff of the role, with what is left of its time.
class PanelGlobalBuffsItem : public Component {
  COMPONENT_CLASS(PanelGlobalBuffsItem);

 public:
  using Action = Callback<PanelGlobalBuffsItem&>;

  /// `releaseAction` is called when the buff is over, which may be at once; `showInfoAction` on a tap.
  void InitData(const PNBuff& buff, const path::Buff& row, Action releaseAction, Action showInfoAction);
  void ToogleShowSelectedBG(bool flag) { _spSelectedBG->SetActive(flag); }
  void StopIt() { StopTasks(); }
  int32_t BuffId() const { return _buffId; }

 private:
  Task ValidateTime(int32_t seconds);
  void OnItemClick() { _showInfoAction(*this); }

  Ref<SpriteWidget> _spIcon;
  Ref<Object> _objGangFlag, _spSelectedBG;
  Ref<Label> _lbTime, _lbLevel;
  Action _releaseAction, _showInfoAction;
  int32_t _buffId = 0;
};

}  // namespace kx
