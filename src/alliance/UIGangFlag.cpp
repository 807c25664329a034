/*
 * Passes a flag's data on to the flag widget below this object, and does nothing while there is
 * none.
 */
#include "alliance/UIGangFlag.hpp"

#include "alliance/widgets/PanelGangFlag.hpp"

namespace kx {

COMPONENT(UIGangFlag) {}

Ref<PanelGangFlag> UIGangFlag::GangFlag() const { return GetObject().Below<PanelGangFlag>(true); }

void UIGangFlag::UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick) {
  if (const auto flag = GangFlag()) flag->UpdateView(bean, isNeedClick);
}

}  // namespace kx
