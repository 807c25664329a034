/*
 * Fills the heading from a card's state, leaves the picture to `CardFace`, and takes the colours
 * from the quality.
 */
#include "tech/CardHeading.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(CardHeading) {
  Bind<&Self::_face, &Self::_lbName, &Self::_lbType, &Self::_lbQualityName, &Self::_spQualityName>(type);
}

// The level comes apart from the state, so a window can show another one than `state.level`.
void CardHeading::Show(const CardState& state, int32_t level) {
  constexpr Color BEHIND_TEXT{0.55f, 0.55f, 0.55f, 1};
  const path::Goods& goods = state.Goods();
  _face->Show(goods, level);
  ShowQualityName(*_lbName, goods);
  _lbType->SetText(state.GetTypeDesc());
  _lbQualityName->SetText(GetQualityName(goods.quality));
  _spQualityName->SetColor(UIManager::GetQualityColorRGB(goods.quality) * BEHIND_TEXT);
}

}  // namespace kx
