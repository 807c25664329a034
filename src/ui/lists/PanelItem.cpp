#include "ui/lists/PanelItem.hpp"

namespace kx {

COMPONENT(PanelItem) {}

}  // namespace kx
