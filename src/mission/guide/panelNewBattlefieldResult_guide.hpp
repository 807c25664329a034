#pragma once

#include "app/kx.hpp"

namespace kx {

/// Stands on the window of a battle's result, and has the player led through it in the tutorial.
class panelNewBattlefieldResult_guide : public Component {
  COMPONENT_CLASS(panelNewBattlefieldResult_guide);

 private:
  void Start() override;
};

}  // namespace kx
