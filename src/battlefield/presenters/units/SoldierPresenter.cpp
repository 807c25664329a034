/*
 * Runs the animation pipeline for one place of a formation, whose state it reads instead of
 * keeping its own. `Init` must come first, because `State` needs the formation.
 */
#include "battlefield/presenters/units/SoldierPresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/presenters/units/TroopsPresenter.hpp"

namespace kx {

COMPONENT(SoldierPresenter) { BindPipeline(type); }

void SoldierPresenter::Init(TroopsPresenter& troopsPresenter) {
  // Setting up happens once; when `Init` is called again, it only resets.
  if (!_troopsPresenter) {
    _troopsPresenter = &troopsPresenter;
    _animation = GetObject().Below<AnimationPlayer>(true);
    SetUpPipeline();
  }
  Reset();
}

int32_t SoldierPresenter::State() const { return _troopsPresenter->CurrentState(); }

void SoldierPresenter::Reset() {
  // Stops a fall that is still running, which would otherwise hide the formation later.
  StopTasks();
  RestModel();
  PlayIdle();
}

void SoldierPresenter::ExitMoving() {
  PlayIdle();
  StopTrails();
}

Task SoldierPresenter::ProcessDying() {
  const float seconds = StartDying();
  // Without a length to wait for, the formation is hidden at once.
  if (seconds > 0) co_await Seconds(seconds);
  _troopsPresenter->ShowModel(false);
}

void SoldierPresenter::Check() const { PresenterTools::CheckShootingParams(_shooting, GetObject().name); }

}  // namespace kx
