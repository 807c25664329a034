#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelPart_Good;

/// A chest that the stars of a day open.
struct MissionChest {
  int32_t goodId = 0;  ///< names the chest, too
  int32_t StarNum = 0;
  bool HasPicked = false;
};

/// Shows one in the window of daily missions. A tap picks it, once there are stars enough.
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
