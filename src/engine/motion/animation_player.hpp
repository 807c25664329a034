#pragma once

#include <string>
#include <vector>

#include "engine/core.hpp"
#include "engine/motion/motions.hpp"

namespace engine {

enum class Wrap { Once, Loop, Hold };  ///< Hold stays at its end

/// Keys for one property of one object below the player: times in seconds, rising, with values.
struct AnimationTrack {
  enum Property { Position, Rotation, Scale };  ///< rotation in degrees about each axis

  std::string path;
  Property property = Position;
  std::vector<std::pair<float, Vec3>> keys;
};

struct AnimationClip {
  std::string name;
  float length = 1;  ///< seconds
  Wrap wrap = Wrap::Once;
  int layer = 0;  ///< a higher one covers the lower ones
  std::vector<AnimationTrack> tracks;
};

/// Plays clips on the parts of a model, fading from one to the next.
class AnimationPlayer : public Moving {
  COMPONENT_CLASS(AnimationPlayer);

 public:
  std::vector<AnimationClip> clips;  ///< the first is the model's usual one

  enum class Stops { SameLayer, All };
  /// Fades a clip in over what plays; when it is in, the others stop. An unknown name changes nothing.
  void CrossFade(const std::string& clip, float seconds = 0.3f, Stops stops = Stops::SameLayer);
  void Play(const std::string& clip) { CrossFade(clip, 0); }
  void StopAll() { _playing.clear(); }
  bool IsPlaying(const std::string& clip) const;
  const AnimationClip* FindClip(const std::string& name) const;

  void Advance(float seconds) override;

 private:
  struct Playing {
    AnimationClip clip;
    int start = 0;  ///< the later one has the higher number
    float time = 0;
    float weight = 1;
    float gain = 0;  ///< of weight, a second
    Stops stops = Stops::SameLayer;
  };

  void EndCovered();
  void Pose(const Playing& playing);

  int _starts = 0;
  std::vector<Playing> _playing;  // by layer, then in the order of their start
};

}  // namespace engine
