#include "battlefield/panels/ResourceGrowLoader.hpp"

#include "battlefield/session/FrameUpdateManager.hpp"

namespace kx {

COMPONENT(ResourceGrowLoader) {}

void ResourceGrowLoader::Frame() {
  FrameUpdateManager& stages = FrameUpdateManager::Instance();
  if (!stages.GetLevelState(UpdaterLevel::level3)) stages.SetState(UpdaterLevel::level4, false);
}

}  // namespace kx
