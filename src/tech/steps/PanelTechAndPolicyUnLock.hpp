#pragma once

#include "tech/CardHeading.hpp"

namespace kx {

/// Shows the card that the player has just unlocked or raised.
class PanelTechAndPolicyUnLock : public Component {
  COMPONENT_CLASS(PanelTechAndPolicyUnLock);

 public:
  void SetData(const CardState& reached);

 private:
  void OnClose();

  Ref<CardHeading> _heading;
  Ref<Label> _lbTitle, _lbDes;
};

}  // namespace kx
