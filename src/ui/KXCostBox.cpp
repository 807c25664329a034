/*
 * Shows a box that lists what something costs and asks for a decision. `ShowCostBox` opens the
 * panel and fills it through `Init` in the same call; `CloseDlgInner` later tells the caller which
 * button was pressed and removes the box.
 */
#include "ui/KXCostBox.hpp"

#include "base/format.hpp"
#include "config/production.hpp"
#include "protocol/ls/login.hpp"
#include "ui/FillRows.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(KXCostBox) {
  type.Field("_btClose", &Self::_btClose);
  type.Field("_btn1", &Self::_btn1);
  type.Field("_btn2", &Self::_btn2);
  type.Field("_lbMsg", &Self::_lbMsg);
  type.Field("_lbTitle", &Self::_lbTitle);
  type.Field("_grid", &Self::_grid);
  type.Field("_protoCost", &Self::_protoCost);
  type.Handler("OnButton1", &Self::OnButton1);
  type.Handler("OnButton2", &Self::OnButton2);
  type.Handler("OnButtonClose", &Self::OnButtonClose);
}

void UIManager::ShowCostBox(KXCostBoxDelegate onClose, bool showClose,
                            const std::vector<KXCostBox::BuildingCostItem>& costItems, const std::string& title,
                            const std::string& msg, const std::string& btName1, const std::string& btName2) {
  // The `false` leaves what lies behind undarkened, so the popup below doesn't count as covered.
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
  // An empty name hides the button, so a caller can ask for a single one.
  SetButtonName(_btn1, btName1);
  SetButtonName(_btn2, btName2);
  UIManager::SetDepth(&GetObject(), UIManager::BOX_DEPTH);

  // Two items stand side by side; five make a line of three and one of two. An empty list still
  // gives 1, never 0 per line.
  _grid->perLine = std::clamp(static_cast<int>(costItems.size()), 1, 3);
  FillRows(_grid, _protoCost, costItems, [](const Ref<Object>& item, const BuildingCostItem& cost) {
    item->Find("Icon")->Get<SpriteWidget>()->SetSprite(cost._spriteName);
    item->Find("Value")->Get<Label>()->SetText(cost._costStr);
  });
}

void KXCostBox::CloseDlgInner(int btIndex) {
  // Taken before the callback, which may itself close the box; afterwards no member is touched.
  const Ref<Object> root = &GetObject();
  // The close button's −1 isn't reported, unlike in `KXMessageBox`: the caller hears nothing when
  // the player just closes the box.
  if (btIndex != -1 && _delegate) Guard("cost box", [&] { _delegate(btIndex); });
  UIManager::RemovePopupPanel(root);
}

}  // namespace kx
