#include "battlefield/presenters/AnimatedPresenter.hpp"

#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/presenters/nested_field.hpp"

namespace kx {

COMPONENT(AnimatedPresenter) {
  type.Extends<BasePresenter>();
  BindOptional<&Self::_animation, &Self::_trajectoryRoot>(type);
  BindNested<&Self::_moving, &MovingParams::_trails, &MovingParams::_audioClip>(type);
  BindNested<&Self::_dying, &DyingParams::_corpse, &DyingParams::_audioClip>(type);
  using Set = ShootingParams;
  BindNested<&Self::_shooting, &Set::_cannons, &Set::_muzzles, &Set::_shooting, &Set::_isBomb>(type);
  BindNested<&Self::_shootingUp, &Set::_cannons, &Set::_muzzles, &Set::_shooting, &Set::_isBomb>(type);
}

void AnimatedPresenter::Reset() {
  StopTasks();
  ShowModel(true);
  PlayIdle();
}

void AnimatedPresenter::PlayDying() {
  _currentState = MapObjState::DEAD;
  ShowModel(false);
  PresenterTools::CreateCorpse(GetObject().Parent(), _dying._corpse, _colorHelper.TintColor());
}

void AnimatedPresenter::Check() {
  PresenterTools::CheckShootingParams(_shooting, GetObject().name);
  PresenterTools::CheckShootingParams(_shootingUp, GetObject().name);
}

}  // namespace kx
