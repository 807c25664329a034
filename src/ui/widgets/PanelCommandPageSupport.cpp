/*
 * Puts mark `index` at `index * _offset` and moves its own object back by half the row: 3 marks 12
 * apart start at -12 and end at 12.
 */
#include "ui/widgets/PanelCommandPageSupport.hpp"

namespace kx {

COMPONENT(PanelCommandPageSupport) { Bind<&Self::_offset>(type); }

void PanelCommandPageSupport::AddChild(int32_t index, const Ref<Object>& go) const {
  go->SetPosition({static_cast<float>(index) * _offset, 0, 0});
}

void PanelCommandPageSupport::SetChildrenCount(int32_t count) {
  GetObject().SetPosition({static_cast<float>(1 - count) * _offset / 2, GetObject().Position().y, 0});
}

}  // namespace kx
