#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws a ship. It turns its side to the target and fires broadsides, and takes its heading again when it sails on.
class ShipPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(ShipPresenter);

 public:
  ShipPresenter() : AnimatedPresenter({.followsHeight = true}) {}

  void PlayMoving() override;

  // A ship on guard looks like any other.
  void EnterGuarding() {}
  void LeaveGuarding() {}
  void SetGuardingCenterPos(const Vec3& guardingCenterPos) { _guardingCenterPos = guardingCenterPos; }

 private:
  bool Turn(const ShootingParams& sp, const Vec3& tp) override;
  Task AdjustBodyForward(const ShootingParams& sp, Vec3 tp);
  Task RevertBodyForward();

  Vec3 _guardingCenterPos;
};

}  // namespace kx
