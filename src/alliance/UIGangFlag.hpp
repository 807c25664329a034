#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

class PanelGangFlag;

/// The place of an alliance's flag on a screen. The flag fills it.
///
///     <GangFlag field="_badge" size="52"/>
///
///     _badge->UpdateView(bean.gangFlagBean, false);
class UIGangFlag : public Component {
  COMPONENT_CLASS(UIGangFlag);

 public:
  /// With `isNeedClick` a press leads to the role's own alliance.
  void UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick);
  Ref<PanelGangFlag> GangFlag() const;
};

}  // namespace kx
