#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

/// The flag of an alliance. So far there are none, and it shows an empty shield.
class UIGangFlag : public Component {
  COMPONENT_CLASS(UIGangFlag);

 public:
  /// With `isNeedClick` a press leads to the role's own alliance.
  void UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick);

 private:
  Ref<Widget> _icon;
};

}  // namespace kx
