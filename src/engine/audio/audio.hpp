#pragma once

#include <memory>
#include <vector>

#include "engine/audio/clip.hpp"
#include "engine/core.hpp"

namespace engine {

class AudioSource;

/// Plays what sources have to play. Without a window or a sound device, and while the window is minimised, nothing is
/// heard, but everything takes its time all the same.
class Audio {
 public:
  explicit Audio(World& world);
  ~Audio();

  float listenerVolume = 1;  ///< of all sources that don't ignore it
  Ref<Object> listener;      ///< whose distance counts; without one all sources are near

  /// Opens the sound device; a program with a window needs not ask for it. Tells whether there is one.
  bool Open();

  // For sources.
  void Play(Ref<AudioSource> source, const AudioClipPtr& clip, bool isLooping, bool isOwnClip);
  void Stop(Ref<AudioSource> source);
  /// What a source plays now, the oldest first.
  std::vector<AudioClipPtr> PlayingOn(Ref<const AudioSource> source) const;

 private:
  struct Device;
  struct Voice {
    Ref<AudioSource> source;
    AudioClipPtr clip;
    double end = 0;  ///< game time
    bool isLooping = false;
    bool isOwnClip = false;  ///< that of the source; there is only one of these
    int channel = 0;
  };

  void Update();
  template <class Condition>
  void StopWhere(const Condition& condition);

  World& _world;
  std::vector<Voice> _voices;
  std::unique_ptr<Device> _device;
  bool _wasOpened = false;
};

}  // namespace engine
