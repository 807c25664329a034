#include "ui/PanelItem.hpp"

namespace kx {

COMPONENT(PanelItem) {}

}  // namespace kx
