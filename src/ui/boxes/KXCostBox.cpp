/*
 * Turns the cost of a building into rows of icon and text and shows them before the player pays.
 * GetCostListByCost makes the rows, ShowCostBox opens the panel, and Init fills it. A shortfall is
 * carried only by the colour prefix of the cost text, which also decides whether the first button
 * is dimmed. Either button tells the delegate its index, and then the box is removed.
 */
#include "ui/boxes/KXCostBox.hpp"

#include "app/Utility.hpp"
#include "base/format.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "protocol/ls/login.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(KXCostBox) {
  type.Extends<BoxWithButtons>();
  Bind<&Self::_grid, &Self::_protoCost>(type);
}

Ref<KXCostBox> UIManager::ShowCostBox(KXCostBoxDelegate onClose, bool showClose,
                                      const std::vector<KXCostBox::BuildingCostItem>& costItems,
                                      const std::string& title, const std::string& msg, const std::string& btName1,
                                      const std::string& btName2) {
  const auto box = AddPopupPanel(Instance()->_anchorCenter, "Panels", "panelCostBox", false)->Get<KXCostBox>();
  box->Init(std::move(onClose), showClose, costItems, title, msg, btName1, btName2);
  return box;
}

void KXCostBox::Init(KXCostBoxDelegate onClose, bool showClose, const std::vector<BuildingCostItem>& costItems,
                     const std::string& title, const std::string& msg, const std::string& btName1,
                     const std::string& btName2) {
  _delegate = std::move(onClose);
  ShowClose(showClose);
  Fill(title, msg, btName1, btName2);
  if (std::ranges::any_of(costItems, &BuildingCostItem::IsShort)) DimFirstButton();

  // Up to three items share one line, and five make lines of three and two. The lower bound keeps
  // perLine at 1 for an empty list.
  _grid->perLine = std::clamp(static_cast<int>(costItems.size()), 1, 3);
  FillRows(_grid, _protoCost, costItems, [](const Ref<Object>& item, const BuildingCostItem& cost) {
    item->Find("Icon")->Get<SpriteWidget>()->SetSprite(cost._spriteName);
    item->Find("Value")->Get<Label>()->SetText(cost._costStr);
  });
}

std::vector<KXCostBox::BuildingCostItem> KXCostBox::GetCostListByCost(const path::BuildingCost& cost, float percent,
                                                                      const ls::protocol::login::CityInfo* cityInfo) {
  std::vector<BuildingCostItem> items;
  // Adds a row for something the city keeps in stock. The price already includes percent: a cost
  // of 300 at 0.5 is compared as 150, so a stock of 100 puts SHORT before the text. Without a city
  // the stock is unknown and nothing is marked.
  const auto add = [&](const std::string& sprite, int32_t resource, float price) {
    const auto* stock = cityInfo ? cityInfo->resMap.Find(resource) : nullptr;
    const bool isShort = stock && static_cast<float>(stock->num) < price;
    const path::Goods* goods = GoodsManager::GetGoods(resource);
    items.push_back({sprite, (isShort ? BuildingCostItem::SHORT : "") + ToText(price), goods ? goods->name.Get() : ""});
  };
  if (cost.costTime > 0) {
    // Time has no stock to compare with, so this row cannot dim the button.
    items.push_back({"gTime_s", Utility::SecondsToTimeLeftString(static_cast<double>(cost.costTime) * percent)});
  }
  if (cost.costPeople > 0) add("gPeople_s", Good::PEOPLE, cost.costPeople * percent);
  if (cost.costMoney > 0) add("gMoney_s", Good::MONEY, cost.costMoney * percent);

  // Collected by id, so that a good named in several slots gets a single row. An id of 0 means an
  // unused slot.
  OrderedMap<int32_t, int32_t> goods;
  for (const auto& [id, count] : {std::pair{cost.resIdKey1, cost.numValue1},
                                  {cost.resIdKey2, cost.numValue2},
                                  {cost.resIdKey3, cost.numValue3},
                                  {cost.resIdKey4, cost.numValue4},
                                  {cost.resIdKey5, cost.numValue5}}) {
    if (id != 0) goods.Set(id, count);
  }
  for (const auto& [id, count] : goods) {
    const path::Goods* row = GoodsManager::GetGoods(id);
    // An id without a row in the goods table is left out, as there is no icon to show for it.
    if (row) add(row->icon.Get() + "_s", id, static_cast<float>(count) * percent);
  }
  return items;
}

void KXCostBox::CloseDlgInner(int btIndex) {
  // Taken before the delegate runs, because the callback may itself remove the box; after it, only
  // this reference is used and no member.
  const Ref<Object> root = &GetObject();
  if (btIndex != -1 && _delegate) Guard("cost box", [&] { _delegate(btIndex); });
  UIManager::RemovePopupPanel(root);
}

}  // namespace kx
