/*
 * Runs an endless loop of shots against one target. `ShootVector` keeps the rhythm and starts each
 * shot as a task of its own, and `ProcessOneShoot` plays the animation and the sound, then
 * launches copies of the shell from each muzzle, volley by volley. Both stop once the target is
 * gone.
 */
#include "battlefield/skirmish/SimTroop.hpp"

#include "base/random.hpp"
#include "battlefield/effects/audience.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/skirmish/SimBullet.hpp"
#include "engine/audio/source.hpp"

namespace kx {

COMPONENT(SimTroop) {
  Bind<&Self::_targetInSea, &Self::_muzzles, &Self::_bullet, &Self::_audioClip, &Self::_muzzleDelay, &Self::_repeat,
       &Self::_repeatInterval, &Self::_loopTime>(type);
  BindOptional<&Self::_target, &Self::_animation, &Self::_muzzleFire>(type);
}

Task SimTroop::ShootVector() {
  // A random first wait keeps troops with the same loop time from firing in step.
  co_await Seconds(Random::Main().Between(0, _loopTime));
  while (_target) {
    // Not awaited, so the next shot starts `_loopTime` after this one, however long its volleys
    // take.
    Run(ProcessOneShoot(_targetInSea));
    co_await Seconds(_loopTime);
  }
}

Task SimTroop::ProcessOneShoot(bool targetInSea) {
  _clips.Shoot();
  PlaySound(LoadBattleSound(_audioClip), GetObject());
  co_await Seconds(_muzzleDelay);
  // The target is tested again after each wait, since it may vanish in between and its position is
  // read below.
  for (int32_t volley = 0; volley < _repeat && _target; ++volley) {
    for (const Ref<Object>& muzzle : _muzzles) {
      PresenterTools::AddChild(muzzle, _muzzleFire);
      const Ref<Object> shell = Object::Copy(_bullet);
      PresenterTools::CoincideTransform(*shell, *muzzle, false);
      shell->Get<SimBullet>()->Fly(muzzle->WorldPosition(), _target->WorldPosition(), targetInSea);
    }
    co_await Seconds(_repeatInterval);
  }
}

Task SimTroop::AdjustTrajectory() {
  const Quaternion from = GetObject().WorldRotation();
  // Needs a target, which it reads without a test.
  const Quaternion to = Quaternion::Look(_target->WorldPosition() - GetObject().WorldPosition());
  for (float progress = 0; progress < 1;) {
    progress += World::Current().FrameTime();
    // The last frame usually carries `progress` past 1; the clamp makes the turn end exactly on
    // the target.
    GetObject().SetWorldRotation(Slerp(from, to, std::min(progress, 1.0f)));
    co_await NextFrame();
  }
}

void SimTroop::PlaySound(const AudioClipPtr& clip, Object& emitter) {
  if (clip) emitter.GetOrAdd<AudioSource>()->PlayOneShot(clip);
}

}  // namespace kx
