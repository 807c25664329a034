#pragma once

#include "battlefield/behaviours/AimingBehaviour.hpp"

namespace kx {

/// Turns the guns of a fixed defence. It tells the presenter only of new targets, since that goes on firing by itself.
class BhTurretAttack : public AimingBehaviour {
 private:
  void CheckAttackState() override;
  void Frame() override;

  // What was last shot at.
  Ref<BasePresenter> _shooter;
  Ref<Actor> _curTarget;
  Vec3 _curTargetLogicPos;
};

}  // namespace kx
