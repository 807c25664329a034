/*
 * Blends animation clips and writes the outcome to the parts of a model. CrossFade puts a clip
 * into _playing, which is kept by layer and then by start, and wakes the player. Advance moves
 * times and weights on, drops what is over or covered, and has Pose lay the remaining clips over
 * each other in that order. Values count from the rests that AddPart recorded, so parts must be
 * added before tracks that name them are played. _playing refers to clips by index, which is why
 * clips must keep their places.
 */
#include "engine/motion/animation_player.hpp"

#include <algorithm>

#include "engine/core/type.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace engine {
namespace {

Vec3 ValueAt(const std::vector<std::pair<float, Vec3>>& keys, float time) {
  const auto after = std::find_if(keys.begin(), keys.end(), [&](auto& key) { return key.first > time; });
  // Before the first key its value holds, after the last key that one's. An empty list must not
  // get here; Pose skips such tracks.
  if (after == keys.begin()) return after->second;
  const auto& before = *std::prev(after);
  if (after == keys.end()) return before.second;
  // The divisor is above 0, as before lies at or before time and after lies beyond it. Keys at 0
  // and 2 with time 0.5 give a quarter of the way.
  return Lerp(before.second, after->second, (time - before.first) / (after->first - before.first));
}

}  // namespace

COMPONENT(AnimationPlayer) {
  type.Carry(&Self::clips);
  type.Carry(&Self::autoPlay);
  type.Carry(&Self::endsObject);
  type.Carry(&Self::body);
  type.Carry(&Self::_parts);
  type.Carry(&Self::_rests);
}

size_t AnimationPlayer::AddPart(Ref<Object> part) {
  if (const auto known = std::ranges::find(_parts, part); known != _parts.end()) return known - _parts.begin();
  // The list is shared with other copies of the model, so it is replaced by a longer one instead
  // of being changed under them.
  _rests = std::make_shared<std::vector<Rest>>(_rests ? *_rests : std::vector<Rest>());
  _rests->push_back({part->Position(), part->Scale(), part->Rotation()});
  _parts.push_back(part);
  return _parts.size() - 1;
}

const AnimationClip* AnimationPlayer::FindClip(const std::string& name) const {
  const auto found = std::ranges::find(clips, name, &AnimationClip::name);
  return found == clips.end() ? nullptr : &*found;
}

bool AnimationPlayer::IsPlaying(const std::string& clip) const {
  return std::ranges::any_of(_playing, [&](auto& playing) { return clips[playing.clip].name == clip; });
}

void AnimationPlayer::Shown() {
  Moving::Shown();
  if (!autoPlay.empty()) Play(autoPlay);
}

void AnimationPlayer::CrossFade(const std::string& name, float seconds, Stops stops) {
  const AnimationClip* clip = FindClip(name);
  if (!clip) return;
  const size_t index = clip - clips.data();
  // A clip that already plays starts afresh, from time 0 and with a new fade.
  std::erase_if(_playing, [&](auto& playing) { return playing.clip == index; });
  const auto above = std::ranges::find_if(_playing, [&](auto& other) { return clips[other.clip].layer > clip->layer; });
  // Goes before the first clip of a higher layer, and so behind those of its own. A fade of 0.5
  // seconds gains 2 of weight a second; without a fade the weight is 1 at once.
  _playing.insert(above, {index, ++_starts, 0, seconds > 0 ? 0.0f : 1.0f, seconds > 0 ? 1 / seconds : 0, stops});
  SetResting(false);
  // Poses the parts right away, not just at the next step.
  Advance(0);
}

void AnimationPlayer::StopAll() {
  _playing.clear();
  SetResting(true);
  // Advance does nothing while resting, so the way back to rest has to be posed here.
  Pose();
}

void AnimationPlayer::Advance(float seconds) {
  // Until a first clip starts, the parts are left as they stand.
  if (_starts == 0) SetResting(true);
  if (IsResting()) return;
  for (Playing& playing : _playing) {
    const AnimationClip& clip = clips[playing.clip];
    playing.time += seconds;
    if (clip.wrap == Wrap::Loop && clip.length > 0) playing.time = std::fmod(playing.time, clip.length);
    playing.weight = std::min(playing.weight + playing.gain * seconds, 1.0f);
  }
  // Comes before finished clips are dropped, so that one which gets fully in and ends within the
  // same step still stops the older ones.
  if (_playing.size() > 1) EndCovered();
  std::erase_if(_playing, [&](auto& playing) {
    return clips[playing.clip].wrap == Wrap::Once && playing.time >= clips[playing.clip].length;
  });
  if (_playing.empty() && endsObject) return GetObject().Destroy();
  const bool isStill = std::ranges::all_of(_playing, [&](auto& playing) {
    const AnimationClip& clip = clips[playing.clip];
    return playing.weight >= 1 && (clip.wrap == Wrap::Loop ? !clip.tracks : playing.time >= clip.length);
  });
  // An empty list counts as still too, so the pose below brings the parts back to rest one last
  // time.
  if (isStill) SetResting(true);  // until another clip starts
  // The last pose is made even with the body switched off, because no later step would catch up on
  // it.
  if (isStill || !body || body->IsEnabled()) Pose();
}

// A clip that is fully in ends the older ones that it stops.
void AnimationPlayer::EndCovered() {
  constexpr float ENDED = -1;  // as a time; such a one still ends those that it covers
  for (Playing& old : _playing) {
    const auto covers = [&](const Playing& playing) {
      // Comparing starts also keeps a clip from covering itself. Stops::All reaches higher layers
      // as well.
      return playing.weight >= 1 && playing.start > old.start &&
             (playing.stops == Stops::All || clips[playing.clip].layer == clips[old.clip].layer);
    };
    if (std::ranges::any_of(_playing, covers)) old.time = ENDED;
  }
  std::erase_if(_playing, [](const Playing& playing) { return playing.time == ENDED; });
}

void AnimationPlayer::Pose() {
  // The low bits tell what was moved the last time, the high ones what is moved now.
  constexpr int NOW = 4;
  _moved.resize(_parts.size());
  for (const Playing& playing : _playing) {
    const auto& tracks = clips[playing.clip].tracks;
    if (!tracks) continue;
    // at throws when a track names a part that was never added.
    for (const AnimationTrack& track : *tracks) _moved.at(track.part) |= 1 << (NOW + track.property);
  }
  for (size_t part = 0; part < _parts.size(); ++part) {
    // With position moved last time (1) and rotation now (2 << 4), _moved is 33 and both are due.
    // Position finds no track and returns to rest, and 2 is left for the next time.
    const int due = _moved[part] | _moved[part] >> NOW;
    _moved[part] >>= NOW;
    for (const auto property : {AnimationTrack::Position, AnimationTrack::Rotation, AnimationTrack::Scale}) {
      if (due & 1 << property && _parts[part]) Pose(part, property);
    }
  }
}

void AnimationPlayer::Pose(size_t part, AnimationTrack::Property property) {
  // What leaves the rest unchanged: a factor of 1, or an offset or angle of 0.
  Vec3 value = property == AnimationTrack::Scale ? Vec3{1, 1, 1} : Vec3{};
  for (const Playing& playing : _playing) {
    const auto& tracks = clips[playing.clip].tracks;
    if (!tracks) continue;
    for (const AnimationTrack& track : *tracks) {
      if (track.part != part || track.property != property || track.keys.empty()) continue;
      // Later clips lie over earlier ones: 10 at full weight, then 20 at 0.25, gives 12.5. A lone
      // clip that fades in starts from the rest.
      value = Lerp(value, ValueAt(track.keys, playing.time), playing.weight);
    }
  }
  const Rest& rest = (*_rests)[part];
  switch (property) {
    case AnimationTrack::Position:
      return _parts[part]->SetPosition(rest.position + rest.rotation * value);
    case AnimationTrack::Rotation:
      return _parts[part]->SetRotation(rest.rotation * Quaternion::Euler(value));
    case AnimationTrack::Scale:
      return _parts[part]->SetScale(Scale(rest.scale, value));
  }
}

}  // namespace engine
