#pragma once

#include "battlefield/behaviours/AimingBehaviour.hpp"

namespace kx {

/// Aims and fires artillery while it bombards, also at what is out of view.
class BhCannonade : public AimingBehaviour {
 private:
  void CheckAttackState() override;
  void Frame() override;
};

}  // namespace kx
