#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelPart_Good;

/// A chest that opens when the day has brought enough stars.
struct MissionChest {
  int32_t goodId = 0;  ///< what is in it; also the id of the chest
  int32_t StarNum = 0;
  bool HasPicked = false;
};

/// A `MissionChest` in the window of daily missions. A tap opens it, once there are enough stars.
class PanelMissions_Chest : public Component {
  COMPONENT_CLASS(PanelMissions_Chest);

 public:
  void SetData(const MissionChest& chest, int32_t totalStarCount);

 private:
  void OnClick();

  Ref<Button> _chestBtn;
  Ref<PanelPart_Good> _goodPart;
  Ref<Label> _starLabel, _stateLabel;
  int32_t _chestId = 0;
};

}  // namespace kx
