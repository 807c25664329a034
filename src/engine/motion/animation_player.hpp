#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core.hpp"
#include "engine/motion/motions.hpp"

namespace engine {

class MeshRenderer;

enum class Wrap { Once, Loop, Hold };  ///< Hold stays at its end

/// Keys for one property of one part: times in seconds, rising, with values that count from how the part rests.
struct AnimationTrack {
  /// A position is added along the part's own axes, a rotation is in degrees about them, a scale is a factor.
  enum Property { Position, Rotation, Scale };

  size_t part = 0;  ///< among the player's parts
  Property property = Position;
  std::vector<std::pair<float, Vec3>> keys;
};

struct AnimationClip {
  std::string name;
  float length = 1;  ///< seconds
  Wrap wrap = Wrap::Once;
  int layer = 0;  ///< a higher one covers the lower ones
  /// Shared by all copies of a model; none for a clip in which all is still.
  std::shared_ptr<const std::vector<AnimationTrack>> tracks;
};

/// Plays clips on the parts of a model, fading from one to the next. What no clip moves any longer goes back to rest.
class AnimationPlayer : public Moving {
  COMPONENT_CLASS(AnimationPlayer);

 public:
  std::vector<AnimationClip> clips;  ///< may be added to and changed, but keep their places
  std::string autoPlay;              ///< the clip that starts whenever the model is switched on
  bool endsObject = false;           ///< the model is destroyed when its clips are over, as effects are
  Ref<MeshRenderer> body;            ///< while it is switched off, clips go on but nothing is moved

  /// Its number for tracks. The part rests as it stands now.
  size_t AddPart(Ref<Object> part);

  enum class Stops { SameLayer, All };
  /// Fades a clip in over what plays; when it is in, the others stop. An unknown name changes nothing.
  void CrossFade(const std::string& clip, float seconds = 0.3f, Stops stops = Stops::SameLayer);
  void Play(const std::string& clip) { CrossFade(clip, 0); }
  void StopAll();
  bool IsPlaying(const std::string& clip) const;
  const AnimationClip* FindClip(const std::string& name) const;

  void Advance(float seconds) override;

 private:
  struct Rest {
    Vec3 position, scale;
    Quaternion rotation;
  };
  struct Playing {
    size_t clip = 0;
    int start = 0;  ///< the later one has the higher number
    float time = 0;
    float weight = 1;
    float gain = 0;  ///< of weight, a second
    Stops stops = Stops::SameLayer;
  };

  void Shown() override;
  void EndCovered();
  void Pose();
  void Pose(size_t part, AnimationTrack::Property property);

  std::vector<Ref<Object>> _parts;
  std::shared_ptr<std::vector<Rest>> _rests;  // one for each part, shared by all copies
  std::vector<Playing> _playing;              // by layer, then in the order of their start
  std::vector<uint8_t> _moved;                // for each part, a bit for each property that is not at rest
  int _starts = 0;
};

}  // namespace engine
