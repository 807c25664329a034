#include "battlefield/overhead/PanelDrop.hpp"

namespace kx {

COMPONENT(PanelDrop) {}

void PanelDrop::Init(const OrderedMap<int32_t, int32_t>&, const Vec3&) { GetObject().Destroy(); }

}  // namespace kx
