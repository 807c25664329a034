#include "app/PlayerManager.hpp"

namespace kx {

COMPONENT(PlayerManager) {}

}  // namespace kx
