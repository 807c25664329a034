#include "alliance/UIGangFlag.hpp"

namespace kx {

COMPONENT(UIGangFlag) { type.Field("_icon", &Self::_icon); }

void UIGangFlag::UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick) {
  _icon->SetAlpha(bean.HasBadge() ? 1 : 0.35f);
  if (const auto button = GetObject().Get<Button>()) button->SetEnabled(isNeedClick);
}

}  // namespace kx
