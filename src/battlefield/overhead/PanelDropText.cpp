#include "battlefield/overhead/PanelDropText.hpp"

#include "app/pools/PoolManager.hpp"

namespace kx {

COMPONENT(PanelDropText) {}

void PanelDropText::Init(const Lines& drops, const Vec3&) {
  _drops = drops;
  PoolManager::Instance()->Recycle(POOL, &GetObject());
}

}  // namespace kx
