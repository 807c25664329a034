/*
 * Gives battle effects two checks on their audience: whether a place lies in the camera's view, so
 * unseen effects can be skipped, and how a named sound is loaded and played on its emitter.
 */
#include "battlefield/effects/audience.hpp"

#include "app/device/AudioManager.hpp"
#include "battlefield/actors/zoom.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

bool IsWatched(const Vec3& logicPos) {
  constexpr float MARGIN = 60;  // an aircraft shows this far north of its place
  if (!TerrainCamera::Instance() || IsFarLayer()) return false;
  const Rect seen = TerrainCamera::Instance()->GroundOnScreen();
  // Widens the view on all four sides; a ground x of 100 to 300 becomes 40 to 360.
  return Rect{seen.x - MARGIN, seen.y - MARGIN, seen.width + 2 * MARGIN, seen.height + 2 * MARGIN}.Contains(
      {logicPos.x, logicPos.z});
}

AudioClipPtr LoadBattleSound(const std::string& name) {
  // Without an audio manager nothing is loaded.
  if (name.empty() || !AudioManager::Instance()) return nullptr;
  const Asset asset = ResourceLoader::LoadFromKernelBundle("Audio", name);
  return asset ? asset.Sound() : nullptr;
}

void PlayBattleSound(const AudioClipPtr& clip, Object& emitter) {
  if (const auto audio = AudioManager::Instance()) audio->PlayEffect(clip, &emitter, AudioManager::Once, true);
}

}  // namespace kx
