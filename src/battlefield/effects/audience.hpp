#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/audio/clip.hpp"

// What the player sees and hears of a fight.
namespace kx {

/// Whether the place is on the screen or just beside it, in a zoom layer that shows models.
bool IsWatched(const Vec3& logicPos);

/// None for an empty or unknown name.
AudioClipPtr LoadBattleSound(const std::string& name);
/// Once, beside whatever the emitter plays already.
void PlayBattleSound(const AudioClipPtr& clip, Object& emitter);
inline void PlayBattleSound(const std::string& name, Object& emitter) {
  PlayBattleSound(LoadBattleSound(name), emitter);
}

}  // namespace kx
