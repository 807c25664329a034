/*
 * Shows one item of a reward, with its name in the colour of its quality and the goods and their
 * number in the nested part.
 */
#include "battlefield/result/PanelBattlefieldResult_Good.hpp"

#include "config/goods.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelBattlefieldResult_Good) { Bind<&Self::_nameLabel, &Self::_goodPart>(type); }

void PanelBattlefieldResult_Good::SetData(const path::Goods& good, int num) {
  _nameLabel->SetColor(UIManager::GetQualityColorRGB(good.quality));
  _nameLabel->SetText(good.name);
  _goodPart->SetData(good, num, false);
}

}  // namespace kx
