#pragma once

#include "engine/audio/clip.hpp"
#include "engine/core.hpp"

namespace engine {

/// Where sounds come from. What it plays ends with it.
class AudioSource : public Component {
  COMPONENT_CLASS(AudioSource);

 public:
  AudioClipPtr clip;  ///< what `Play` plays
  float volume = 1;
  bool isMuted = false;
  bool isLooping = false;
  bool ignoresListenerVolume = false;

  // How far away it can be heard.
  float spatialBlend = 0;   ///< 0 everywhere alike, 1 by its distance from the listener
  float minDistance = 1;    ///< as loud as can be up to there
  float maxDistance = 500;  ///< silent from there on, and evenly softer in between

  /// Its clip from the beginning, in place of what `Play` began before.
  void Play();
  /// Beside everything else that it plays.
  void PlayOneShot(const AudioClipPtr& sound);
  /// Ends all of it.
  void Stop();
  bool IsPlaying() const;

  /// What reaches the listener now, from 0 to 1.
  float Loudness() const;

 private:
  void Gone() override { Stop(); }
};

}  // namespace engine
