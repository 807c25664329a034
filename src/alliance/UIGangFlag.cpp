#include "alliance/UIGangFlag.hpp"

namespace kx {

COMPONENT(UIGangFlag) { Bind<&Self::_icon>(type); }

void UIGangFlag::UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick) {
  _icon->SetAlpha(bean.HasBadge() ? 1 : 0.35f);
  if (const auto button = GetObject().Get<Button>()) button->SetEnabled(isNeedClick);
}

}  // namespace kx
