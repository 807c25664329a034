#include "engine/motion/animation_player.hpp"

#include <algorithm>

#include "engine/core/type.hpp"

namespace engine {
namespace {

/// The keys around a time, and how far it is from the one to the other.
struct Between {
  const Vec3 &from, &to;
  float part;
};

Between Around(const std::vector<std::pair<float, Vec3>>& keys, float time) {
  const auto after = std::find_if(keys.begin(), keys.end(), [&](auto& key) { return key.first > time; });
  if (after == keys.begin()) return {after->second, after->second, 0};
  const auto& before = *std::prev(after);
  if (after == keys.end()) return {before.second, before.second, 0};
  return {before.second, after->second, (time - before.first) / (after->first - before.first)};
}

}  // namespace

COMPONENT(AnimationPlayer) { type.Carry(&Self::clips); }

const AnimationClip* AnimationPlayer::FindClip(const std::string& name) const {
  const auto found = std::find_if(clips.begin(), clips.end(), [&](auto& clip) { return clip.name == name; });
  return found == clips.end() ? nullptr : &*found;
}

bool AnimationPlayer::IsPlaying(const std::string& clip) const {
  return std::any_of(_playing.begin(), _playing.end(), [&](auto& playing) { return playing.clip.name == clip; });
}

void AnimationPlayer::CrossFade(const std::string& name, float seconds, Stops stops) {
  const AnimationClip* clip = FindClip(name);
  if (!clip) return;
  std::erase_if(_playing, [&](auto& playing) { return playing.clip.name == name; });
  Playing next{*clip, ++_starts, 0, seconds > 0 ? 0.0f : 1.0f, seconds > 0 ? 1 / seconds : 0, stops};
  const auto above =
      std::find_if(_playing.begin(), _playing.end(), [&](auto& p) { return p.clip.layer > clip->layer; });
  _playing.insert(above, std::move(next));
  Advance(0);
}

void AnimationPlayer::Advance(float seconds) {
  for (Playing& playing : _playing) {
    playing.time += seconds;
    if (playing.clip.wrap == Wrap::Loop && playing.clip.length > 0) {
      playing.time = std::fmod(playing.time, playing.clip.length);
    }
    playing.weight = std::min(playing.weight + playing.gain * seconds, 1.0f);
  }
  EndCovered();
  for (const Playing& playing : _playing) Pose(playing);
  std::erase_if(_playing, [](auto& p) { return p.clip.wrap == Wrap::Once && p.time >= p.clip.length; });
}

// A clip that is fully in ends the older ones that it stops.
void AnimationPlayer::EndCovered() {
  std::vector<int> covered;
  for (const Playing& old : _playing) {
    const bool isCovered = std::any_of(_playing.begin(), _playing.end(), [&](auto& playing) {
      return playing.weight >= 1 && playing.start > old.start &&
             (playing.stops == Stops::All || playing.clip.layer == old.clip.layer);
    });
    if (isCovered) covered.push_back(old.start);
  }
  std::erase_if(_playing, [&](auto& p) { return std::find(covered.begin(), covered.end(), p.start) != covered.end(); });
}

void AnimationPlayer::Pose(const Playing& playing) {
  const float time = std::min(playing.time, playing.clip.length), weight = playing.weight;
  for (const AnimationTrack& track : playing.clip.tracks) {
    const auto part = GetObject().Find(track.path);
    if (!part || track.keys.empty()) continue;
    const Between keys = Around(track.keys, time);
    switch (track.property) {
      case AnimationTrack::Position:
        part->SetPosition(Lerp(part->Position(), Lerp(keys.from, keys.to, keys.part), weight));
        break;
      case AnimationTrack::Scale:
        part->SetScale(Lerp(part->Scale(), Lerp(keys.from, keys.to, keys.part), weight));
        break;
      case AnimationTrack::Rotation: {
        const Quaternion turned = Slerp(Quaternion::Euler(keys.from), Quaternion::Euler(keys.to), keys.part);
        part->SetRotation(Slerp(part->Rotation(), turned, weight));
        break;
      }
    }
  }
}

}  // namespace engine
