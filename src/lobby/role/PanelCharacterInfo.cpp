#include "lobby/role/PanelCharacterInfo.hpp"

namespace kx {

COMPONENT(PanelCharacterInfo) {}

}  // namespace kx
