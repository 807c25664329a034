#pragma once

#include "battlefield/behaviours/AimingBehaviour.hpp"

namespace kx {

/// Turns a troop or a ship to its target, and lets it fire once it faces it.
class BhAttack : public AimingBehaviour {
 private:
  void CheckAttackState() override;
  void Frame() override;
  bool HasLostTargetInView() const;
  void Aim();

  std::optional<Quaternion> _aim;  ///< what it still has to turn to
};

}  // namespace kx
