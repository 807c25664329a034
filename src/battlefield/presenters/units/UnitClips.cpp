/*
 * Sorts a model's clips into roles and plays them in two ways. FadeTo, for idling and moving, lets
 * one clip replace the rest, while BlendIn, for shooting and dying, doesn't ask for the others to
 * stop. BlendIn also clears _playsAlone, so that the next Idle or Move takes effect.
 */
#include "battlefield/presenters/units/UnitClips.hpp"

#include <utility>

namespace kx {

void UnitClips::Collect(const Ref<AnimationPlayer>& player) {
  _player = player;
  if (!player) return;
  for (AnimationClip& clip : player->clips) {
    const auto takeAs = [&clip](std::string_view word, std::string& role, int layer, Wrap wrap) {
      if (clip.name.find(word) == std::string::npos) return false;
      role = clip.name;
      clip.layer = layer;
      clip.wrap = wrap;
      return true;
    };
    // The first word found decides, so "move_shoot" is a moving clip. If two clips match the same
    // word, the later one takes the role.
    takeAs("move", _clipMove, 0, Wrap::Loop) || takeAs("shoot", _clipShoot, 1, Wrap::Once) ||
        takeAs("dead", _clipDead, 1, Wrap::Hold) || takeAs("idle", _clipIdle, 0, Wrap::Loop);
  }
  if (!_clipIdle.empty()) Idle();
}

void UnitClips::Shoot() {
  if (_clipIdle.empty()) Stop();
  if (_player && !_player->IsPlaying(_clipIdle)) BlendIn(_clipIdle);
  BlendIn(_clipShoot);
}

void UnitClips::Stop() {
  _playsAlone = nullptr;
  if (_player) _player->StopAll();
}

void UnitClips::FadeTo(const std::string& clip) {
  // Comparing addresses is enough, because the callers pass members of this object.
  if (!_player || std::exchange(_playsAlone, &clip) == &clip) return;
  if (clip.empty()) return _player->StopAll();
  _player->CrossFade(clip, FADE_SECONDS, AnimationPlayer::Stops::All);
}

void UnitClips::BlendIn(const std::string& clip) {
  if (clip.empty()) return;
  _playsAlone = nullptr;
  _player->CrossFade(clip, FADE_SECONDS);
}

}  // namespace kx
