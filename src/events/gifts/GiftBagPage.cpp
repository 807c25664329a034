/*
 * Fills one page with a gift bag: its goods, sale dates, purchases left, price and remaining time.
 * Show may run again on the same page after a refresh, so it sets each part anew. It keeps a copy
 * of the item, which Item() hands to the store when a button on the page is tapped.
 */
#include "events/gifts/GiftBagPage.hpp"

#include "app/GameUtils.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "config/store.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/gifts/gift_bags.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

/// Empty for a bag whose row names no dates.
std::string SaleDatesOf(const path::LobbyGiftbag& bag) {
  const std::string &start = bag.limitTimeStartTime.Stored(), &end = bag.limitTimeEndTime.Stored();
  if (!TryParseDate(start) || !TryParseDate(end)) return {};
  // The time of day is cut off at the first space: "2000-01-02 10:00:00" becomes "2000-01-02". A
  // date without a space stays whole, since find then yields npos.
  return Format(Localization::Get("PanelEvents_GiftStore_ActivityTime"), start.substr(0, start.find(' ')),
                end.substr(0, end.find(' ')));
}

std::vector<ShowInfo> ShownGoodsOf(const path::LobbyGiftbag& bag) {
  constexpr size_t SLOTS = 5;
  std::vector<ShowInfo> goods = ContentsOf(bag);
  // Other entries go before the cut to five, so they take no slot: of seven entries with two that
  // aren't goods, all five goods are shown. The min keeps resize from adding empty ones.
  std::erase_if(goods, [](const ShowInfo& entry) { return entry.type != InfoType::Goods; });
  goods.resize(std::min(goods.size(), SLOTS));
  return goods;
}

}  // namespace

COMPONENT(GiftBagPage) {
  Bind<&Self::_icon, &Self::_name, &Self::_time, &Self::_desc, &Self::_timesLeft, &Self::_bargain, &Self::_endTime,
       &Self::_price, &Self::_gifts, &Self::_gift, &Self::_buy>(type);
}

void GiftBagPage::Show(const GemItemBean& item, const path::LobbyGiftbag& bag, const LobbyGiftInfo* timing) {
  _item = item;
  StandFor(GetObject(), item.itemId);
  _name->SetText(item.name);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_store, item.icon.Stored()));
  _time->SetText(SaleDatesOf(bag));
  _desc->SetText(bag.content1);
  // With a limit of 3 and 1 bought, 2 are left. At 0 or below, the price gives way to the "bought"
  // text and the button is disabled.
  const int32_t left = bag.limitSingleCount - item.buyCount;
  _timesLeft->SetText(Format(Localization::Get("PanelEvents_GiftStore_TimesLeft"), left, bag.limitSingleCount));
  _bargain->GetObject().Parent()->SetActive(!bag.content2.IsEmpty());
  _bargain->SetText(bag.content2);
  PanelPart_Reward::Fill(_gifts, _gift, ShownGoodsOf(bag));
  _price->SetText(left > 0 ? PayManager::PriceText(item) : Localization::Get("PayStore_Bought"));
  GameUtils::SetButtonState(_buy, left > 0);
  ShowEndTime(bag, timing);
}

void GiftBagPage::ShowEndTime(const path::LobbyGiftbag& bag, const LobbyGiftInfo* timing) {
  // Stopped before the early returns, or a countdown from an earlier Show would go on writing over
  // the label.
  Countdown::Stop(_endTime);
  if (bag.isLimitTime < 1) return _endTime->SetText("");
  if (timing && timing->IsForeverLibao()) return _endTime->SetText(Localization::Get("GiftBag_Display1"));
  // The bag's own timing takes precedence; a missing or negative one falls back on the end time of
  // the row.
  const int64_t left = timing && timing->GetLeftTime() >= 0 ? timing->GetLeftTime() : GameUtils::GetGiftLimiteTime(bag);
  // Milliseconds become whole seconds, less one: 90500 gives 90, and the countdown starts at 89.
  Countdown::Start(_endTime, static_cast<double>(left / 1000 - 1), {}, [](int64_t milliseconds) {
    return Format(Localization::Get("PanelEvents_GiftStore_EndTime"), UtilityTools::SetTimeText(milliseconds / 1000));
  });
}

}  // namespace kx
