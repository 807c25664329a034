/*
 * Builds the content of a popup from a layout by copying sample objects. Show clears what the
 * previous entry left, then hands the views of the layout in turn to the UpdateView overload for
 * their type. The overloads get a titled frame from AddView, and those for tables and lists fill
 * it through AddLine.
 */
#include "battlefield/logs/PanelLogDetail.hpp"

#include "base/text.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelLogDetail) {
  Bind<&Self::_title, &Self::_views, &Self::_none, &Self::_eventView, &Self::_rewardView, &Self::_tableView,
       &Self::_line, &Self::_cell, &Self::OnCloseDetailClick>(type);
}

Ref<PanelLogDetail> PanelLogDetail::Open() { return OpenPopup<PanelLogDetail>({.panel = "panelLogDetail"}); }

// Without a layout it returns before the title is set, so the label keeps its former text. A
// layout with no views still sets its title, and `_none` shows in both cases.
void PanelLogDetail::Show(const std::optional<LogLayout>& layout) {
  UtilityTools::DestroyChildren(_views);
  _none->SetActive(!layout || layout->views.empty());
  if (!layout) return;
  _title->SetText(layout->title);
  // The type that the variant holds picks the overload, so a new kind of view needs an UpdateView
  // of its own.
  for (const LogLayout::View& view : layout->views) std::visit([this](const auto& each) { UpdateView(each); }, view);
}

Ref<Object> PanelLogDetail::AddView(const Ref<Object>& sample, const std::string& title) const {
  const auto view = UtilityTools::AddChild(_views, sample);
  // Switched on explicitly, so that the sample itself can stay inactive.
  view->SetActive(true);
  view->FindDeep("lbTitle")->Get<Label>()->SetText(title);
  return view;
}

// `skin` is for the row and `style` for its texts. Cells are added in the order given; without
// any, a bare row remains.
void PanelLogDetail::AddLine(const Ref<Object>& view, const std::vector<std::string>& cells, const char* skin,
                             const char* style) const {
  const auto line = UtilityTools::AddChild(view, _line);
  line->SetActive(true);
  line->Get<SpriteWidget>()->SetSkin(skin);
  for (const std::string& text : cells) {
    const auto cell = UtilityTools::AddChild(line, _cell);
    cell->SetActive(true);
    cell->Get<Label>()->SetStyle(style);
    cell->Get<Label>()->SetText(text);
  }
}

void PanelLogDetail::UpdateView(const LogLayout::EventView& event) const {
  std::string text = event.text;
  const bool hasSpaces = Localization::CurLanguage() != Language::cn;
  // Breaks are dropped with nothing in their place, spaces only for `cn`: "a b", a break and "c"
  // become "abc" there and "a bc" elsewhere.
  std::erase_if(text, [&](char each) { return each == '\r' || each == '\n' || (each == ' ' && !hasSpaces); });
  AddView(_eventView, event.title)->Find("lbValue")->Get<Label>()->SetText(text);
}

void PanelLogDetail::UpdateView(const LogLayout::RewardView& reward) const {
  auto known = reward.goods;
  // Must come before the rows are filled: the callback below dereferences GetGoods without a
  // check.
  std::erase_if(known, [](const auto& goods) {
    const bool isUnknown = !GoodsManager::GetGoods(goods.first);
    if (isUnknown) Log::Warning("can't find good by goodid {}", goods.first);
    return isUnknown;
  });
  const auto grid = AddView(_rewardView, reward.title)->Find("grid");
  FillRows<PanelPart_Good>(grid, grid->Child(0), known, [](PanelPart_Good& item, const auto& goods) {
    item.SetData(*GoodsManager::GetGoods(goods.first), 1, true);
    item.GetObject().Find("Count")->Get<Label>()->SetText(goods.second);
  });
}

void PanelLogDetail::UpdateView(const LogLayout::TableView& table) const {
  const auto view = AddView(_tableView, table.title);
  view->FindDeep("lbTitleValue")->Get<Label>()->SetText(table.value);
  // The column names are a line like the others, told apart by skin and style.
  if (!table.columns.empty()) AddLine(view, table.columns, "row.odd", "label");
  for (const auto& row : table.rows) AddLine(view, row, "row", "text");
}

void PanelLogDetail::UpdateView(const LogLayout::MapView& map) const {
  const auto view = AddView(_tableView, {});
  // A list borrows the table's sample, so the heading that it has no title for is hidden.
  view->Find("heading")->SetActive(false);
  for (const auto& row : map.rows) AddLine(view, row, "row", "text");
}

void PanelLogDetail::OnCloseDetailClick() { ClosePopup(this); }

}  // namespace kx
