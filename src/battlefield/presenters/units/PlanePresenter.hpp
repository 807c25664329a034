#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

class PlaneFly;

/// Draws an aircraft. The `PlaneFly` beside it flies it, and says when it is lined up to fire.
class PlanePresenter : public AnimatedPresenter {
  COMPONENT_CLASS(PlanePresenter);

 public:
  PlanePresenter() : AnimatedPresenter({.waitsForMuzzle = false}) {}

  void Init(const Ref<Actor>& actor) override;
  void PlayIdle() override;
  void PlayShooting(const Vec3& logicTarget) override;
  void PlayShooting(const Ref<Actor>& target) override;

  void EnterGuarding();
  void LeaveGuarding() {}  ///< its next order leads it away

  /// One burst or one stick of bombs, while it attacks.
  void ShootObj(const Ref<Actor>& target);
  void ShootLogicPos(const Vec3& logicTargetPos);

 private:
  void Wake() override;
  void Launch(const ShootingParams& sp, const Object& muzzle, const Vec3& logicTarget) override;

  Ref<PlaneFly> _planeFly;
};

}  // namespace kx
