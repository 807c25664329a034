#include "app/session/PlayerManager.hpp"

namespace kx {

COMPONENT(PlayerManager) {}

}  // namespace kx
