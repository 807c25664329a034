/*
 * Shows one ware with its facts and a count box, and reckons the total and the most that can be
 * bought. Both Init methods put their ware into one variant, which must happen before OnFocus,
 * since the price, currency and limit are read from there. OnFocus sets up the count box, which
 * reports to OnChange and OnBuy.
 */
#include "store/goods/PanelGameStoreItemDetail.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "store/boxes/PanelCountInputBox.hpp"
#include "store/goods/GoodsFacts.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelGameStoreItemDetail) {
  Bind<&Self::_card, &Self::_facts, &Self::_panelBox, &Self::_lbl_balance, &Self::_lbl_total, &Self::_currencies,
       &Self::OnClose>(type);
}

void PanelGameStoreItemDetail::Init(Callback<int32_t> callback, const ShopItemBean& item) {
  _callback = std::move(callback);
  _ware = item;
  // The remaining time is in seconds and the clock in milliseconds, so 90 becomes 90000. Kept as a
  // moment, it stays right however often OnChange draws the card.
  _saleEnd = GameLobbyManager::ServerTime() + int64_t{item.remainTime} * 1000;
  if (const auto* row = GoodsManager::GetGoods(item.goodsId)) {
    // A copy, because the line's own description must not get into the table's row.
    path::Goods goods = *row;
    if (!item.describetion.IsEmpty()) goods.description = item.describetion;
    _facts->Show(goods);
  }
  OnFocus();
}

void PanelGameStoreItemDetail::Init(Callback<int32_t> callback, const ShelfWare& item) {
  _callback = std::move(callback);
  _ware = item;
  // ShelfWare::Of yields no ware whose goods lack a row.
  _facts->Show(*GoodsManager::GetGoods(item.offer.goodsId));
  OnFocus();
}

Currency PanelGameStoreItemDetail::CurrencyOfWare() const {
  const auto* line = std::get_if<ShopItemBean>(&_ware);
  return Currency(line ? line->costType : std::get<ShelfWare>(_ware).offer.costType);
}

int32_t PanelGameStoreItemDetail::MostFor(int32_t balance) const {
  if (const auto* line = std::get_if<ShopItemBean>(&_ware)) return line->MostFor(balance);
  const auto& ware = std::get<ShelfWare>(_ware);
  const int64_t price = ware.Total(1);
  // A price of 0 cannot be divided by, so only the number left limits it. Otherwise a balance of
  // 1000 at a price of 300 allows 3.
  return price > 0 ? std::min(ware.Left(), static_cast<int32_t>(balance / price)) : ware.Left();
}

// The player may have bought diamonds or gold meanwhile, without closing this window.
void PanelGameStoreItemDetail::Frame() {
  // Before Init there is no callback, nor a ware to reckon with.
  if (_callback && CurrencyOfWare().Balance() != _balance) OnFocus();
}

void PanelGameStoreItemDetail::OnFocus() {
  const Currency currency = CurrencyOfWare();
  _balance = currency.Balance();
  _lbl_balance->SetText(std::to_string(_balance));
  for (const auto& sprite : _currencies) sprite->SetSprite(currency.Icon());
  _panelBox->GetObject().Find("BottomRight/btn_1/mark")->SetActive(currency.IsDiamond());
  _panelBox->Init({this, &Self::OnBuy}, "GameStore_BuyBox_Buy", {}, {}, MostFor(_balance), 1, {this, &Self::OnChange});
}

void PanelGameStoreItemDetail::OnChange(int32_t number) {
  const auto* line = std::get_if<ShopItemBean>(&_ware);
  // The price of a shelf ware depends on the chosen number, so the card is drawn anew on each
  // change.
  StoreOffer offer = line ? OfferOf(*line) : OfferOf(std::get<ShelfWare>(_ware), number);
  offer.mark = offer.highlight = "";  // these advertise it on its shelf
  _card->Show(0, offer);
  if (line && line->isLimitTime == 1) _card->ShowTimeLeft(_saleEnd);
  // Widened before multiplying: 3000 units at 1000000 would not fit 32 bits.
  const int64_t total = line ? int64_t{number} * line->Price() : std::get<ShelfWare>(_ware).Total(number);
  _lbl_total->SetText((_balance < total ? "[ff0000]" : "") + std::to_string(total));
}

void PanelGameStoreItemDetail::OnBuy(int32_t count) {
  if (count >= 1) _callback(count);
}

void PanelGameStoreItemDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
