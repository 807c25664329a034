/*
 * Opens a tip panel at the centre anchor, gives it the depth for boxes and fills it with the name,
 * type and description of the goods. It is then set beside the world position that the caller
 * passed. Closing removes the whole panel object, so each showing starts with a new one.
 */
#include "ui/goods/PanelGoodsTip.hpp"

#include "config/goods.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/StandBeside.hpp"

namespace kx {

COMPONENT(PanelGoodsTip) {
  Bind<&Self::_bg, &Self::_panelGood, &Self::_name, &Self::_type, &Self::_des, &Self::OnClose>(type);
}

void PanelGoodsTip::ShowPanel(const path::Goods& good, const Vec3& worldPosition) {
  const auto panel = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelGoodsTip");
  panel->Get<Panel>()->depth = UIManager::BOX_DEPTH;
  panel->Get<PanelGoodsTip>()->Init(good, worldPosition);
}

void PanelGoodsTip::Init(const path::Goods& good, const Vec3& worldPosition) {
  _name->SetText(UIManager::GetQualityColor(good.quality) + std::string(good.name));
  _type->SetText(Localization::Get("PanelTechAndPolicy_Type") +
                 Localization::Get("TipsType" + std::to_string(good.tipstype)));
  _des->SetText(good.tipsdesc);
  // Without a tip of its own, so that a tap on this icon doesn't open another tip.
  _panelGood->SetData(good, 1, false);
  StandBeside(_bg, worldPosition);
}

void PanelGoodsTip::OnClose() { UIManager::RemoveFlatPanel(&GetObject()); }

}  // namespace kx
