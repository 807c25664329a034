/*
 * Shows a menu at the place that was tapped and reports the index of the chosen entry.
 * `ShowCommonPopUpMenu` adds the panel and calls `InitData`, which clones an entry for each text
 * and has `SetBackground` size and place the whole. `OnButtonClick` reports the choice and
 * destroys the menu.
 */
#include "ui/PanelCommonPopupMenu.hpp"

#include "base/numbers.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelCommonPopupMenu) {
  type.Field("_spBg", &Self::_spBg);
  type.Field("_grid", &Self::_grid);
  type.Field("_protoItem", &Self::_protoItem);
  type.Field("_spr_arrow_l", &Self::_spr_arrow_l);
  type.Field("_spr_arrow_r", &Self::_spr_arrow_r);
  type.Handler("OnButtonClick", &Self::OnButtonClick);
  type.Handler("OnHideMenu", &Self::OnHideMenu);
}

Ref<PanelCommonPopupMenu> UIManager::ShowCommonPopUpMenu(Vec3 pos, const std::vector<std::string>& itemIds,
                                                         Callback<int> callback, Pivot pivot) {
  const auto root = AddFlatPanel(Instance()->_anchorLeftBottom, "Panels", "panelCommonPopupMenu");
  root->Get<Panel>()->depth = MENU_DEPTH;
  const auto menu = root->Get<PanelCommonPopupMenu>();
  menu->InitData(pos, itemIds, std::move(callback), pivot);
  return menu;
}

// Meant for a fresh menu: entries are added to those already there, and their numbers start from 0
// again.
void PanelCommonPopupMenu::InitData(Vec3 pos, const std::vector<std::string>& items, Callback<int> onSelCallback,
                                    Pivot pivot) {
  _onSelCallback = std::move(onSelCallback);
  for (size_t i = 0; i < items.size(); ++i) {
    const auto entry = UtilityTools::AddChild(&_grid->GetObject(), _protoItem);
    entry->SetActive(true);
    // The name carries the index to `OnButtonClick`, so it must stay a bare number.
    entry->name = std::to_string(i);
    entry->Below<Label>()->SetText(Localization::Get(items[i]));
  }
  _protoItem->SetActive(false);
  SetBackground(pos, items.size(), pivot);
}

/// Opens towards the middle of the screen, so that all of it is seen, with an arrow at the place that was tapped.
void PanelCommonPopupMenu::SetBackground(Vec3 pos, size_t count, Pivot pivot) {
  // x is 0 for a left pivot, y is 1 for a top one. `Center` stands for "not given", and then the
  // position alone decides.
  const Vec2 side = PartOf(pivot);
  const bool isGiven = pivot != Pivot::Center;
  // A tap at (−200, 150) is left and top, so the menu hangs from its top left corner and opens to
  // the right and downwards. A given left or top pivot brings that about at other places, too.
  const bool isLeft = pos.x <= 0 || (isGiven && side.x == 0);
  const bool isTop = pos.y >= 0 || (isGiven && side.y == 1);

  // Three entries with a cell height of 40.5 give 3 · 40 + 13 = 133.
  _spBg->SetHeight(static_cast<float>(count) * std::trunc(_grid->cellHeight) + 13);
  _spBg->SetPivot(isTop ? (isLeft ? Pivot::TopLeft : Pivot::TopRight)
                        : (isLeft ? Pivot::BottomLeft : Pivot::BottomRight));
  _spBg->GetObject().SetPosition({});
  _grid->Reposition();

  // Measured on the left arrow alone; the right one is placed as if it had the same size.
  const float width = _spr_arrow_l->Width(), height = _spr_arrow_l->Height();
  _spr_arrow_l->GetObject().SetActive(isLeft);
  _spr_arrow_r->GetObject().SetActive(!isLeft);
  const auto& arrow = isLeft ? _spr_arrow_l : _spr_arrow_r;
  // With an arrow of 20 by 30, the left one gets x = 4 − 10 = −6 and the right one 6; y is −19 at
  // a top corner and 19 at a bottom one.
  arrow->GetObject().SetPosition(
      {isLeft ? 4 - width / 2 : width / 2 - 4, isTop ? -(4 + height / 2) : 4 + height / 2, 0});

  GetObject().SetWorldPosition(pos);
  // Read back after the world position is set, because the shift is in local units. It is half an
  // entry, upwards for a menu that opens downwards, which brings the nearest entry level with the
  // tap.
  const Vec3 place = GetObject().Position();
  GetObject().SetPosition(place + Vec3{0, _grid->cellHeight / 2 * (isTop ? 1.0f : -1.0f), 0});
}

void PanelCommonPopupMenu::OnButtonClick(Ref<Object> entry) {
  const auto index = TryParse<int32_t>(entry->name);
  if (!index) return;
  // The callback may already have destroyed the menu, hence the reference taken before it and the
  // test after it.
  const Ref<Object> root = &GetObject();
  if (_onSelCallback) Guard("menu", [&] { _onSelCallback(*index); });
  if (root) root->Destroy();
}

}  // namespace kx
