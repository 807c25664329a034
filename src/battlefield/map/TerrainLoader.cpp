#include "battlefield/map/TerrainLoader.hpp"

#include "battlefield/session/FrameUpdateManager.hpp"

namespace kx {

COMPONENT(TerrainLoader) {}

void TerrainLoader::Frame() {
  _isIdle = true;
  FrameUpdateManager::Instance().SetState(UpdaterLevel::level1, false);
}

}  // namespace kx
