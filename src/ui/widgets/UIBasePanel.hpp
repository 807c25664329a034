#pragma once

#include "app/kx.hpp"

namespace kx {

/// Remembers which tab of a panel the player used last, for each role and battle.
class UIBasePanel : public Component {
  COMPONENT_CLASS(UIBasePanel);

 public:
  void SetLastTabIndex(int lastTabIndex);
  int GetLastTabIndex() const;
};

}  // namespace kx
