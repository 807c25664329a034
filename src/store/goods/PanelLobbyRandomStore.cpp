/*
 * Shows the goods that the lobby has drawn, sells them through the detail window and asks for the
 * next list when the time is over. A reply fills the page and starts the countdown, whose end
 * empties the page and asks again. _tryRefreshTime keeps this circle from running on without a new
 * list: RefreshPanel raises it, and a reply with time left or the outcome of a purchase sets it
 * back.
 */
#include "store/goods/PanelLobbyRandomStore.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "resources/Localization.hpp"
#include "store/goods/PanelGameStoreItemDetail.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

using namespace lobby::protocol::shop;

COMPONENT(PanelLobbyRandomStore) { Bind<&Self::_scrollView, &Self::_nothing, &Self::_time, &Self::OnInfo>(type); }

void PanelLobbyRandomStore::Gone() {
  if (UIManager::Instance()) ClosePopup(_panelGameStoreItemDetail);
}

void PanelLobbyRandomStore::RefreshPanel(bool isMasked) {
  // Raised before it is compared, so with MOST_TRIES at 3 the third call still asks and the fourth
  // leaves the page as it is.
  if (++_tryRefreshTime > MOST_TRIES) return;
  ClosePopup(_panelGameStoreItemDetail);
  _scrollView->GetObject().SetActive(false);  // the next one of what was bought is dearer
  Request<LobbyRandomShopListReq, LobbyRandomShopListRep>(this, {}, {.isMasked = isMasked, .isRepeated = true})
      .Then(&Self::OnLobbyRandomShopListRep);
}

void PanelLobbyRandomStore::OnLobbyRandomShopListRep(const LobbyRandomShopListRep::Data& reply) {
  if (reply.refreshTime > 0) _tryRefreshTime = 0;  // otherwise the lobby is about to draw
  ShowWares(reply.commodityList);
  // At least one second, so that a list already due still reaches OnTimeOver. The formatter is
  // given milliseconds, hence the division.
  Countdown::Start(_time, static_cast<double>(std::max<int64_t>(reply.refreshTime, 1)), {this, &Self::OnTimeOver},
                   [](int64_t left) { return UtilityTools::TimeParseToHmOrMs(left / 1000); });
}

void PanelLobbyRandomStore::ShowWares(const List<RandomShopCommodityBean>& commodities) {
  if (_panelGameStoreItemDetail) _panelGameStoreItemDetail->OnClose();
  _wares.clear();
  for (const RandomShopCommodityBean& commodity : commodities) {
    // Commodities without their table rows are passed over, so a card's index counts in _wares and
    // not in the reply.
    if (const auto ware = ShelfWare::Of(commodity)) _wares.push_back(*ware);
  }
  std::ranges::stable_sort(_wares, {}, [](const ShelfWare& ware) { return ware.shelf.order; });
  _nothing->SetActive(_wares.empty());
  _scrollView->GetObject().SetActive(true);
  const auto fill = [this](Ref<Object> card, int index) {
    card->Get<StoreCard>()->Show(index, OfferOf(_wares[static_cast<size_t>(index)]));
  };
  _scrollView->Init({}, {}, static_cast<int>(_wares.size()), StoreCard::ON_A_PAGE, fill, 0);
}

void PanelLobbyRandomStore::OnTimeOver() {
  constexpr double RETRY_SECONDS = 3;
  ShowWares({});  // a purchase names only the shelf, which holds something else now
  // After the last try the page stays empty and no further countdown is started.
  if (_tryRefreshTime >= MOST_TRIES) return;
  if (!UIManager::IsWaiting()) {  // a purchase on its way would get what the lobby draws for the new list
    UIManager::ShowErrorMessage(Localization::Get("Lobby_Random_Store_Tip5"), true);
    RefreshPanel(true);
  }
  // Comes back after three seconds, also when a purchase under way has kept it from asking now.
  // The label stands at zero meanwhile.
  Countdown::Start(_time, RETRY_SECONDS, {this, &Self::OnTimeOver},
                   [](int64_t) { return UtilityTools::TimeParseToHmOrMs(0); });
}

void PanelLobbyRandomStore::OnInfo(Ref<Object> inside) {
  // A copy, because ShowWares clears _wares while the window's callback may still need the ware.
  const ShelfWare ware = _wares.at(StoreCard::IndexOf(inside));
  // Wares that are sold out keep their card, but open no window.
  if (ware.Left() == 0) return UIManager::ShowErrorMessage(Localization::Get("Lobby_Random_Store_Tip4"), false);
  _panelGameStoreItemDetail = OpenPopup<PanelGameStoreItemDetail>();
  _panelGameStoreItemDetail->Init({this, [this, ware](int32_t num) { CallBack_BuyGoods(ware, num); }}, ware);
}

void PanelLobbyRandomStore::CallBack_BuyGoods(const ShelfWare& ware, int32_t num) {
  const Currency currency(ware.offer.costType);
  // Reckoned before the order is sent, from the buyCount that the player saw, because each unit
  // bought raises the price of the next.
  const int64_t spend = ware.Total(num), balanceAfter = currency.Balance() - spend;
  Request<LobbyBuyRandomShopItemReq, LobbyBuyRandomShopItemRep>(this, {.itemId = ware.shelf.id, .purchaseCnt = num})
      .Then([=, this](const LobbyBuyRandomShopItemRep::Data& reply) {
        if (_panelGameStoreItemDetail) _panelGameStoreItemDetail->OnClose();
        if (reply.purchaseList.IsEmpty()) return Log::Info("d.purchaseList.Count=0");
        ShowPurchase(reply.purchaseList[0], currency, balanceAfter);
        // Must come before RefreshPanel, which would otherwise do nothing once the tries are used
        // up, and leave the old prices on show.
        _tryRefreshTime = 0;
        RefreshPanel(false);  // what he has received lies above, with its button
        Monitor::LobbyRandomStorePurchase(ware.offer.goodsId, ware.buyCount + num, ware.shelf.isSale,
                                          ware.offer.goodsCount, ware.shelf.id, ware.shelf.showType,
                                          static_cast<int32_t>(spend));
        // The count is at least 1, as the detail window passes on nothing smaller, so this never
        // divides by zero.
        Monitor::Purchase(ware.offer.goodsId, num, static_cast<double>(spend / num));
      })
      .Else([this, balanceAfter](int32_t code) {
        // A refusal for want of money changes nothing on the shelf. Without an answer the order
        // may have gone through, so the list is fetched again.
        if (code != NO_ANSWER && balanceAfter < 0) return;  // he only lacks the money
        _tryRefreshTime = 0;
        RefreshPanel(true);
      });
}

}  // namespace kx
