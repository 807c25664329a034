/*
 * Lists the lobby's shop lines as cards and sells them through a count box or a detail window.
 * RefreshPanel closes both windows, hides the cards and asks for the list, which
 * OnLobbyShopListRep sorts and shows. Either window ends in CallBack_BuyGoods, which orders from
 * the lobby and, once goods have come, fetches the list again rather than counting down what is
 * left by itself.
 */
#include "store/goods/PanelGoodsStore.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "store/boxes/PanelGameStoreBuyBox.hpp"
#include "store/goods/PanelGameStoreItemDetail.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/time/server_day.hpp"

namespace kx {

using namespace lobby::protocol::shop;

COMPONENT(PanelGoodsStore) { Bind<&Self::_scrollView, &Self::_nothing, &Self::OnBuyGoods, &Self::OnInfo>(type); }

void PanelGoodsStore::Start() {
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RefreshPanel(true);
}

/// Some lines are sold anew each day.
void PanelGoodsStore::BeginNextDay() {
  // Sets itself up again, with the time to the next day reckoned anew on each run.
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RefreshPanel(false);
}

void PanelGoodsStore::Gone() {
  // The UI manager may be gone before this page, and the popup is then left alone.
  if (UIManager::Instance()) ClosePopup(_panelGameStoreItemDetail);
}

/// What is open may be sold at other terms by now.
void PanelGoodsStore::RefreshPanel(bool isMasked) {
  ClosePopup(_buyBox);
  ClosePopup(_panelGameStoreItemDetail);
  _scrollView->GetObject().SetActive(false);  // nothing is sold until the lobby has told what is left
  Request<LobbyShopListReq, LobbyShopListRep>(this, {}, {.isMasked = isMasked, .isRepeated = true})
      .Then(&Self::OnLobbyShopListRep);
}

void PanelGoodsStore::OnLobbyShopListRep(const LobbyShopListRep::Data& reply) {
  if (_panelGameStoreItemDetail) _panelGameStoreItemDetail->OnClose();
  _lines.assign(reply.shopItemList.begin(), reply.shopItemList.end());
  // Lines of equal pri stay in the lobby's order.
  std::ranges::stable_sort(_lines, {}, &ShopItemBean::pri);
  _nothing->SetActive(_lines.empty());
  _scrollView->GetObject().SetActive(true);
  // Reads _lines whenever a card is filled, so a change of _lines needs another Init of the list.
  const auto fill = [this](Ref<Object> card, int index) {
    card->Get<StoreCard>()->Show(index, OfferOf(_lines[static_cast<size_t>(index)]));
  };
  _scrollView->Init({}, {}, static_cast<int>(_lines.size()), StoreCard::ON_A_PAGE, fill, 0);
}

void PanelGoodsStore::OnBuyGoods(Ref<Object> button) {
  // A copy, since the callback below keeps the line while a new reply may replace _lines.
  const ShopItemBean line = _lines.at(StoreCard::IndexOf(button));
  const Currency currency(line.costType);
  _buyBox = OpenPopup<PanelGameStoreBuyBox>();
  _buyBox->Init({this, [this, line](int32_t num) { CallBack_BuyGoods(line, num); }}, currency.Balance(), line.Price(),
                line.MostFor(currency.Balance()));
  _buyBox->SetWare(line.goodsId, currency.Icon());
}

void PanelGoodsStore::OnInfo(Ref<Object> card) {
  const ShopItemBean line = _lines.at(StoreCard::IndexOf(card));
  _panelGameStoreItemDetail = OpenPopup<PanelGameStoreItemDetail>();
  _panelGameStoreItemDetail->Init({this, [this, line](int32_t num) { CallBack_BuyGoods(line, num); }}, line);
}

void PanelGoodsStore::CallBack_BuyGoods(const ShopItemBean& line, int32_t num) {
  const Currency currency(line.costType);
  // Reckoned as the order is sent and handed to both outcomes: 500 less 3 times 120 leaves 140. It
  // can be negative, as nothing here holds back an order that costs too much.
  const int64_t balanceAfter = currency.Balance() - int64_t{num} * line.Price();
  Request<LobbyPurchaseItemReq, LobbyPurchaseItemRep>(this, {.itemId = line.itemId, .purchaseCnt = num})
      .Then([=, this](const LobbyPurchaseItemRep::Data& reply) {
        if (_panelGameStoreItemDetail) _panelGameStoreItemDetail->OnClose();
        if (reply.purchaseList.IsEmpty()) return Log::Info("d.purchaseList.Count=0");
        ShowPurchase(reply.purchaseList[0], currency, balanceAfter);
        RefreshPanel(false);  // what he has received lies above, with its button
        Monitor::Purchase(line.goodsId, num, line.Price());
      })
      .Else([this, balanceAfter](int32_t code) {
        // Without an answer the order may still have gone through, so the list is fetched even if
        // the balance seemed too small.
        if (code != NO_ANSWER && balanceAfter < 0) return;  // he only lacks the money
        RefreshPanel(true);
      });
}

}  // namespace kx
