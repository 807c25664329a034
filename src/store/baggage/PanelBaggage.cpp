/*
 * Shows the goods of the bag by label, in pages. An answer of the lobby is kept in `_bag`, which
 * gives the tabs; LoadData then picks the goods of one label into `_listBagBeansThis`. Taps are
 * resolved by row number against these two, so they have to stay as they were when the rows were
 * filled.
 */
#include "store/baggage/PanelBaggage.hpp"

#include <algorithm>
#include <set>

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/baggage/PanelBagItem.hpp"
#include "store/boxes/ShowInfo.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/UIPageScroll.hpp"

namespace kx {

using namespace lobby::protocol::officer;

namespace {

constexpr int32_t ALL_LABELS = 0, LAST_LABEL_WITHOUT_TAB = 4;
constexpr int COUNT_PER_PAGE = 18;

}  // namespace

COMPONENT(PanelBaggage) {
  Bind<&Self::_pages, &Self::_gridLabel, &Self::_protoLabel, &Self::_nothing, &Self::OnLabelClick, &Self::OnClick>(
      type);
}

std::vector<int32_t> PanelBaggage::TabsOf(const Contents& bag) {
  // The set sorts the labels and drops duplicates: 6, 2, 5, 6 become 0, 5, 6. Label 0 comes first,
  // as the others are above 4.
  std::set<int32_t> labels = {ALL_LABELS};
  for (const int32_t label : bag.labelList) {
    if (label > LAST_LABEL_WITHOUT_TAB) labels.insert(label);
  }
  return {labels.begin(), labels.end()};
}

std::vector<PanelBaggage::Item> PanelBaggage::ItemsOf(const Contents& bag, int32_t label) {
  std::vector<Item> items;
  for (const Item& item : bag.itemList) {
    const auto* goods = GoodsManager::GetGoods(item.itemId);
    // Goods that the table doesn't know are dropped here, and the sorting below, LoadData and
    // PanelBagItem rely on that when they use the table's row without a check.
    if (!goods || goods->id == Good::GOLD || goods->id == Good::DIAMONDS) continue;
    // Contribution appears under the tab of all goods, but not under its own label.
    if (label == ALL_LABELS || (goods->labelId == label && goods->id != Good::CONTRIBUTION)) items.push_back(item);
  }
  // Stable, so goods of equal `pri` keep the order in which the lobby sent them.
  std::ranges::stable_sort(items, {}, [](const Item& item) { return GoodsManager::GetGoods(item.itemId)->pri; });
  return items;
}

void PanelBaggage::RefreshPanel() {
  Request<LobbyBagListReq, LobbyBagListRep>(this, {}, {.isRepeated = true}).Then(&Self::OnLobbyBagListRep);
}

void PanelBaggage::OnLobbyBagListRep(const Contents& bag) {
  _bag = bag;
  const auto labels = TabsOf(bag);
  _gridLabel->SetActive(true);
  FillRows(_gridLabel, _protoLabel, labels, [](const Ref<Object>& tab, int32_t label) {
    tab->Find("Label")->Get<Label>()->SetText(Localization::Get(Format("BAGGAGE_LABEL_{0}", label)));
    // Every refresh goes back to the first tab, to match the LoadData below.
    tab->Get<Toggle>()->Set(label == ALL_LABELS);
  });
  LoadData(ALL_LABELS);
}

// The labels are worked out again from the same `_bag`, so the rows still match: row 2 of 0, 5, 6
// is label 6.
void PanelBaggage::OnLabelClick(Ref<Object> tab) { LoadData(TabsOf(_bag).at(RowOf(tab).value())); }

void PanelBaggage::LoadData(int32_t label) {
  _listBagBeansThis = ItemsOf(_bag, label);
  _nothing->SetActive(_listBagBeansThis.empty());
  const auto fill = [this](Ref<Object> cell, int index) {
    const Item& item = _listBagBeansThis[static_cast<size_t>(index)];
    // The number counts through the whole list and not within the page: the third cell of the
    // second page is 20, which is what OnClick looks up.
    NumberRow(cell, static_cast<size_t>(index));
    cell->Below<PanelPart_Good>(true)->SetData(*GoodsManager::GetGoods(item.itemId), item.itemNum, false);
  };
  _pages->Init({}, {}, static_cast<int>(_listBagBeansThis.size()), COUNT_PER_PAGE, fill, 0);
}

void PanelBaggage::OnClick(Ref<Object> cell) {
  OpenPopup<PanelBagItem>({.panel = "panelBagItemDetail"})->SetData(_listBagBeansThis.at(RowOf(cell).value()), this);
}

}  // namespace kx
