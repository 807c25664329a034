#include "store/pay/PayManager.hpp"

namespace kx {

COMPONENT(PayManager) {}

}  // namespace kx
