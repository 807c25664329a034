#include "ui/KXCostBox.hpp"

#include "base/format.hpp"
#include "config/production.hpp"
#include "protocol/ls/login.hpp"
#include "ui/UIManager.hpp"
#include "ui/UtilityTools.hpp"

namespace kx {

COMPONENT(KXCostBox) {
  type.Field("_btClose", &Self::_btClose);
  type.Field("_btn1", &Self::_btn1);
  type.Field("_btn2", &Self::_btn2);
  type.Field("_lbMsg", &Self::_lbMsg);
  type.Field("_lbTitle", &Self::_lbTitle);
  type.Field("_panelSub", &Self::_panelSub);
  type.Field("_grid", &Self::_grid);
  type.Field("_protoCost", &Self::_protoCost);
  type.Handler("OnButton1", &Self::OnButton1);
  type.Handler("OnButton2", &Self::OnButton2);
  type.Handler("OnButtonClose", &Self::OnButtonClose);
}

void UIManager::ShowCostBox(KXCostBoxDelegate onClose, bool showClose,
                            const std::vector<KXCostBox::BuildingCostItem>& costItems, const std::string& title,
                            const std::string& msg, const std::string& btName1, const std::string& btName2) {
  AddPopupPanel(Instance()->_anchorCenter, "Panels", "panelCostBox", false)
      ->Get<KXCostBox>()
      ->Init(std::move(onClose), showClose, costItems, title, msg, btName1, btName2);
}

void KXCostBox::Init(KXCostBoxDelegate onClose, bool showClose, const std::vector<BuildingCostItem>& costItems,
                     const std::string& title, const std::string& msg, const std::string& btName1,
                     const std::string& btName2) {
  _delegate = std::move(onClose);
  _lbTitle->SetText(title);
  _lbMsg->SetText(msg);
  _btClose->SetActive(showClose);
  SetButtonName(_btn1, btName1);
  SetButtonName(_btn2, btName2);
  GetObject().Get<Panel>()->depth = UIManager::BOX_DEPTH;

  _protoCost->SetActive(true);
  for (const BuildingCostItem& cost : costItems) {
    const auto item = UtilityTools::AddChild(&_grid->GetObject(), _protoCost);
    item->Below<SpriteWidget>()->SetSprite(cost._spriteName);
    item->Below<Label>()->SetText(cost._costStr);
  }
  _protoCost->SetActive(false);
  _grid->Reposition();
}

void KXCostBox::Start() { _panelSub->depth = GetObject().Get<Panel>()->depth + 1; }

void KXCostBox::CloseDlgInner(int btIndex) {
  const Ref<Object> root = &GetObject();
  if (btIndex != -1 && _delegate) Guard("cost box", [&] { _delegate(btIndex); });
  UIManager::RemovePopupPanel(root);
}

}  // namespace kx
