#pragma once

#include "app/kx.hpp"

namespace kx {

class PanelBattleMissions;

/// The missions of one kind in the battle's window, under their heading.
class PanelBattleMissions_SubPanel : public Component {
  COMPONENT_CLASS(PanelBattleMissions_SubPanel);

 public:
  void RefreshMissionList(const PanelBattleMissions& parent);

 private:
  int32_t _type = 0;  ///< a `PanelBattleMissions::Tab`
  Ref<Object> _tip;   ///< something here can be submitted
  Ref<Object> _emptyTip, _item, _itemParnt;
};

}  // namespace kx
