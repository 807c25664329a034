/*
 * Lets a component play sounds by handing each request, with itself as the source, to the audio
 * service of the current world. It keeps no playing state of its own, so `IsPlaying` asks the
 * service as well. `Loudness` is worked out afresh from the fields at each call.
 */
#include "engine/audio/source.hpp"

#include <algorithm>

#include "engine/audio/audio.hpp"

namespace engine {
namespace {

Audio& GetAudio() { return World::Current().Service<Audio>(); }

}  // namespace

COMPONENT(AudioSource) {
  Bind<&Self::volume, &Self::isMuted, &Self::isLooping, &Self::ignoresListenerVolume, &Self::spatialBlend,
       &Self::minDistance, &Self::maxDistance>(type);
  type.Carry(&Self::clip);
}

void AudioSource::Play() { GetAudio().Play(this, clip, isLooping, true); }
void AudioSource::PlayOneShot(const AudioClipPtr& sound) { GetAudio().Play(this, sound, false, false); }
void AudioSource::Stop() { GetAudio().Stop(this); }
bool AudioSource::IsPlaying() const { return !GetAudio().PlayingOn(this).empty(); }

float AudioSource::Loudness() const {
  if (isMuted) return 0;
  const Audio& audio = GetAudio();
  float loudness = volume * (ignoresListenerVolume ? 1 : audio.listenerVolume);
  if (spatialBlend > 0 && audio.listener) {
    const float distance = (GetObject().WorldPosition() - audio.listener->WorldPosition()).Length();
    // With distances 1 and 500, a source 250.5 away gets 1 - 249.5 / 499 = 0.5; a `spatialBlend`
    // of 0.5 then softens that to a factor of 0.75. The lower bound on the divisor avoids dividing
    // by zero when both distances are equal.
    const float near =
        1 - std::clamp((distance - minDistance) / std::max(maxDistance - minDistance, 1e-3f), 0.0f, 1.0f);
    loudness *= Lerp(1.0f, near, spatialBlend);
  }
  return std::clamp(loudness, 0.0f, 1.0f);
}

}  // namespace engine
