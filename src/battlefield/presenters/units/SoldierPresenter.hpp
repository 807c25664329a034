#pragma once

#include "battlefield/presenters/PresenterPipeline.hpp"

namespace kx {

class TroopsPresenter;

/// Animates what stands in one place of a formation: a man, a squad or a gun. Its state is that of the formation.
class SoldierPresenter : public Component, public PresenterPipeline {
  COMPONENT_CLASS(SoldierPresenter);

 public:
  SoldierPresenter()
      : PresenterPipeline(*this, {.aimsAlongBarrel = true, .hasUpSet = false, .soundsWithVolley = true}) {}

  /// It stays with the first formation that it is given.
  void Init(TroopsPresenter& troopsPresenter);
  void Reset();
  void PlayIdle() { _clips.Idle(); }
  void PlayMoving() { StartMoving(); }
  void ExitMoving();
  /// Begins anew at every call.
  void PlayShooting(const Vec3& logicTarget) { StartFire(logicTarget); }
  void PlayShooting(const Ref<Actor>& target) { StartFire(target); }
  /// Hides the formation at the end of its fall.
  void PlayDying() { Restart(_death, ProcessDying()); }
  void Check() const;

  bool HasDeadClip() const { return _clips.HasDeadClip(); }
  float DeadAniLength() const { return _clips.DeadLength(); }
  const Quaternion& TransformRot() const { return GetObject().WorldRotation(); }
  void SetTransformRot(const Quaternion& rotation) { GetObject().SetWorldRotation(rotation); }

 private:
  int32_t State() const override;
  Task ProcessDying();

  TroopsPresenter* _troopsPresenter = nullptr;  ///< above it, and so never gone before it
  Task _death;
};

}  // namespace kx
