#pragma once

#include "app/kx.hpp"

namespace kx {

/// Tells that the role's VIP level has risen, or what it has paid towards the next one. So far it is empty.
class PanelVipLevelUp : public Component {
  COMPONENT_CLASS(PanelVipLevelUp);

 public:
  void Init(int32_t level, int32_t curExp, bool isLevelUp);

 private:
  int32_t _level = 0, _curExp = 0;
  bool _isLevelUp = false;
};

}  // namespace kx
