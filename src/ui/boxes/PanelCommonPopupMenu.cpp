/*
 * Shows a list of localized entries beside a point on the screen and reports the index of the
 * chosen one. ShowCommonPopUpMenu creates the panel, and InitData fills and places it.
 * SetBackground runs again once a title has changed the size. After a choice the menu destroys
 * itself.
 */
#include "ui/boxes/PanelCommonPopupMenu.hpp"

#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelCommonPopupMenu) {
  Bind<&Self::_spBg, &Self::_title, &Self::_grid, &Self::_protoItem, &Self::_spr_arrow_l, &Self::_spr_arrow_r,
       &Self::OnButtonClick, &Self::OnHideMenu>(type);
}

Ref<PanelCommonPopupMenu> UIManager::ShowCommonPopUpMenu(Vec3 pos, const std::vector<std::string>& itemIds,
                                                         Callback<int> callback, Pivot pivot) {
  const auto root = AddFlatPanel(Instance()->_anchorLeftBottom, "Panels", "panelCommonPopupMenu");
  root->Get<Panel>()->depth = MENU_DEPTH;
  const auto menu = root->Get<PanelCommonPopupMenu>();
  menu->InitData(pos, itemIds, std::move(callback), pivot);
  return menu;
}

void PanelCommonPopupMenu::InitData(Vec3 pos, const std::vector<std::string>& items, Callback<int> onSelCallback,
                                    Pivot pivot) {
  _onSelCallback = std::move(onSelCallback);
  FillRows(_grid, _protoItem, items, [](const Ref<Object>& entry, const std::string& key) {
    entry->Below<Label>()->SetText(Localization::Get(key));
  });
  // Pivot and position have to be set before SetBackground, which reads both.
  _pivot = pivot;
  GetObject().SetWorldPosition(pos);
  SetBackground();
}

void PanelCommonPopupMenu::SetTitle(const std::string& title) {
  _title->SetText(title);
  _title->GetObject().SetActive(true);
  SetBackground();
}

void PanelCommonPopupMenu::Mark(int entry) {
  for (const auto& button : _grid->GetObject().AllBelow<Button>()) {
    // A negative entry turns into a huge index and matches no row.
    if (RowOf(&button->GetObject()) == static_cast<size_t>(entry)) button->SetSkin("button.on");
  }
}

/// Opens towards the middle of the screen, so that all of it is seen, with an arrow at the place that was tapped.
void PanelCommonPopupMenu::SetBackground() {
  _spBg->MakeNatural();
  _spBg->Arrange();
  const Vec3 pos = GetObject().WorldPosition();
  const Vec2 side = PartOf(_pivot);
  // The half of the screen decides first, and the pivot can only add to it: at x = 100 a pivot on
  // the left still makes the menu open to the right, while at x = -100 a pivot on the right
  // changes nothing.
  const bool isLeft = pos.x <= 0 || (_pivot != Pivot::Center && side.x == 0);
  const bool isTop = pos.y >= 0 || (_pivot != Pivot::Center && side.y == 1);
  const float up = isTop ? 1 : -1, left = isLeft ? 1 : -1;

  const Vec2 arrow = _spr_arrow_l->Size();
  _spr_arrow_l->GetObject().SetActive(isLeft);
  _spr_arrow_r->GetObject().SetActive(!isLeft);
  (isLeft ? _spr_arrow_l : _spr_arrow_r)->GetObject().SetPosition({left * arrow.x / 2, 0, 0});

  const Vec2 size = _spBg->Size();
  // The background overlaps the arrow by 6 and reaches 8 beyond half a row past the point. With an
  // arrow 20 wide, a cell height of 60 and a size of 200 by 300, opening right and down puts the
  // centre at (114, -112), so the top edge lies 38 above the point.
  _spBg->GetObject().SetPosition({left * (arrow.x - 6 + size.x / 2), up * (_grid->cellHeight / 2 + 8 - size.y / 2), 0});
}

void PanelCommonPopupMenu::OnButtonClick(Ref<Object> entry) {
  const auto index = RowOf(entry);
  if (!index) return;
  // The callback may already have destroyed the menu, so the object is held by a reference that is
  // checked again before Destroy.
  const Ref<Object> root = &GetObject();
  if (_onSelCallback) Guard("menu", [&] { _onSelCallback(static_cast<int>(*index)); });
  if (root) root->Destroy();
}

}  // namespace kx
