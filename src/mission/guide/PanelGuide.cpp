#include "mission/guide/PanelGuide.hpp"

namespace kx {

COMPONENT(PanelGuide) {}

}  // namespace kx
