#include "city/PanelTransportAdd.hpp"

namespace kx {

COMPONENT(PanelTransportAdd) {}

}  // namespace kx
