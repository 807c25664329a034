#pragma once

#include "battlefield/presenters/PresenterPipeline.hpp"
#include "battlefield/presenters/StatefulPresenter.hpp"
#include "battlefield/presenters/units/Quarry.hpp"

namespace kx {

/// The presenter of a single model with clips, guns and a corpse.
class AnimatedPresenter : public StatefulPresenter, public PresenterPipeline {
  COMPONENT_CLASS(AnimatedPresenter);

 public:
  explicit AnimatedPresenter(const Manner& manner = {}) : PresenterPipeline(*this, manner) {}

  void Reset() override;
  void PlayIdle() override;
  void PlayMoving() override;
  /// The fire goes on undisturbed for the same actor, and for a place near the last one.
  void PlayShooting(const Vec3& logicTarget) override;
  void PlayShooting(const Ref<Actor>& target) override;
  void PlayDying() override;
  void Check() override;

 protected:
  void Wake() override;
  int32_t State() const override { return CurrentState(); }
  /// Tells whether it has to begin anew.
  bool EnterAttack(bool isNewQuarry);

  Quarry _quarry;

 private:
  Task ProcessDying();

  Task _death;
};

}  // namespace kx
