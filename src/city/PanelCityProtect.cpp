#include "city/PanelCityProtect.hpp"

namespace kx {

COMPONENT(PanelCityProtect) {}

}  // namespace kx
