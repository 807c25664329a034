/*
 * Keeps the level, the experience and the kind of message for the window.
 */
#include "store/PanelVipLevelUp.hpp"

namespace kx {

COMPONENT(PanelVipLevelUp) {}

void PanelVipLevelUp::Init(int32_t level, int32_t curExp, bool isLevelUp) {
  _level = level;
  _curExp = curExp;
  _isLevelUp = isLevelUp;
}

}  // namespace kx
