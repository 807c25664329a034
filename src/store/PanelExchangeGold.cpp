#include "store/PanelExchangeGold.hpp"

namespace kx {

COMPONENT(PanelExchangeGold) {}

}  // namespace kx
