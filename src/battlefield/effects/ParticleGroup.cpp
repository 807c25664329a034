/*
 * Counts the time since it began, plays each emitter once when its delay has passed, and ends the
 * effect after its duration. With a duration of 5 and a longest particle life of 3, the object
 * goes after about 8 seconds.
 */
#include "battlefield/effects/ParticleGroup.hpp"

#include <algorithm>

namespace kx {

COMPONENT(ParticleGroup) { Bind<&Self::_duration, &Self::_emmiters, &Self::_delays>(type); }

void ParticleGroup::Frame() {
  _timePassed += World::Current().FrameTime();
  const bool hadAllPlayed = std::ranges::count(_played, false) == 0;
  StartDue();
  // An endless group only disables this component once all have started; its emitters play on.
  if (_duration < 0) return SetEnabled(!hadAllPlayed);
  if (_timePassed > _duration) StopAll();
}

void ParticleGroup::StartDue() {
  for (size_t i = 0; i < _played.size(); ++i) {
    if (_played[i] || (i < _delays.size() && _delays[i] > _timePassed)) continue;
    _played[i] = true;
    if (_emmiters[i]) _emmiters[i]->Play();
  }
}

void ParticleGroup::StopAll() {
  float longestLife = 0;
  for (const Ref<ParticleSystem>& emitter : _emmiters) {
    if (!emitter) continue;
    emitter->Stop();
    longestLife = std::max(longestLife, emitter->lifetime);
  }
  // Without this, Frame would call StopAll again until the object is gone.
  SetEnabled(false);
  GetObject().DestroyAfter(longestLife);
}

}  // namespace kx
