#include "mission/guide/UIGuide.hpp"

namespace kx {

COMPONENT(UIGuide) {}

}  // namespace kx
