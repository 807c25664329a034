/*
 * Shows one kind of goods from the bag and uses or sells a chosen count of it. OnUse and OnSell
 * get the count from the box, and a success adds the gain to the role's balances and then takes
 * the count off `_itemNum` in UpdatePanel. The bag behind isn't changed here: it is asked to
 * refresh when this window closes.
 */
#include "store/baggage/PanelBagItem.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelCountInputBox.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/goods/GoodsFacts.hpp"
#include "store/wallet.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

using namespace lobby::protocol::officer;

namespace {

void AddToRole(const LobbyExchangeGoodsRep::Data& gain) {
  // Gold and diamonds are added in 64 bits: 2000000000 and 500000000 together would overflow an
  // int32.
  Currency::Gold().SetBalance(int64_t{GameUtils::MonyNum()} + gain.money);
  Currency::Diamonds().SetBalance(int64_t{GameUtils::GemNum()} + gain.diamond);
  GameUtils::SetCrystalNum(GameUtils::CrystalNum() + gain.crystal);
  GameLobbyManager::RoleData.curXp += gain.exp;
}

}  // namespace

COMPONENT(PanelBagItem) {
  Bind<&Self::_good, &Self::_facts, &Self::_panelBox, &Self::_lbPriceUnit, &Self::_lbPriceTotal, &Self::_lbLobbyMoney,
       &Self::_price, &Self::_cannotSell, &Self::OnCancel>(type);
}

void PanelBagItem::SetData(const PanelBaggage::Item& bean, const Ref<PanelBaggage>& panelBaggage) {
  _panelBaggage = panelBaggage;
  _goods = *GoodsManager::GetGoods(bean.itemId);
  _itemNum = bean.itemNum;
  _facts->Show(_goods);
  // A price of 0 marks goods that can't be sold; the notice then stands in place of the price.
  const bool canSell = _goods.price > 0;
  _price->SetActive(canSell);
  _cannotSell->SetActive(!canSell);
  _lbPriceUnit->SetText(std::to_string(_goods.price));
  ShowStock();
  const bool canUse = _goods.canUse == 1;
  _panelBox->GetObject().Find("Stepper")->SetActive(canUse || canSell);  // what others use up has no count to choose
  GameUtils::SetButtonState(_panelBox->GetObject().Find("BottomRight/btn_1"), canUse);
  GameUtils::SetButtonState(_panelBox->GetObject().Find("BottomRight/btn_2"), canSell);
}

void PanelBagItem::ShowStock() {
  _good->SetData(_goods, _itemNum, false);
  _lbLobbyMoney->SetText(std::to_string(GameUtils::MonyNum()));
  // Set up again with each new stock, as the box would otherwise go on with the count from before
  // the last use or sale.
  _panelBox->Init({this, &Self::OnUse}, "BAGGAGE_DETAIL_USE", {this, &Self::OnSell}, "BAGGAGE_DETAIL_SELL", _itemNum, 1,
                  {this, &Self::OnChange});
}

// Multiplied in 64 bits, since a large stock at a high price can exceed an int32: 50000 at 100000
// make 5000000000.
void PanelBagItem::OnChange(int32_t number) { _lbPriceTotal->SetText(std::to_string(int64_t{number} * _goods.price)); }

void PanelBagItem::OnUse(int32_t count) {
  Request<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>(this, {.goodId = _goods.id, .goodNum = count})
      .Then([this, count](const LobbyExchangeGoodsRep::Data& gain) {
        AddToRole(gain);  // now: by the time that he confirms, the lobby may have told the sums
        _lbLobbyMoney->SetText(std::to_string(GameUtils::MonyNum()));
        // The count is taken off only after the result has been confirmed, because UpdatePanel
        // closes this window when the last one is gone.
        PanelGoodsResultShow::ShowSinglePageGetGoods(PanelGoodsResultShow::EntriesOf(gain),
                                                     {this, [this, count] { UpdatePanel(count); }});
      })
      .Else(&Self::OnFailure);
  Monitor::Use(_goods.id, count);
}

void PanelBagItem::OnSell(int32_t count) {
  constexpr int32_t PRECIOUS = 4;  // the quality from which he is asked
  // Quality 3 is sold at once; quality 4 waits for the confirmation, and without it nothing is
  // sent.
  if (_goods.quality < PRECIOUS) return Sell(count);
  UIManager::Confirm(Format(Localization::Get("BAGGAGE_DETAIL_SELL_TIP"), _goods.name.Get()),
                     {this, [this, count] { Sell(count); }});
}

void PanelBagItem::Sell(int32_t count) {
  Request<LobbySoldGoodsReq, LobbySoldGoodsRep>(this, {.goodId = _goods.id, .goodNum = count})
      .Then([this, count](const LobbySoldGoodsRep::Data& sale) {
        // A negative amount counts as 0, so a sale can't lower the balance.
        AddToRole({.money = std::max(sale.money, 0)});
        PanelGoodsResultShow::ShowSinglePageGetGoods({{Good::GOLD, sale.money}});
        UpdatePanel(count);
      })
      .Else(&Self::OnFailure);
}

/// Nobody knows how many are left: the bag is asked anew.
void PanelBagItem::OnFailure(int32_t) { UpdatePanel(_itemNum); }

void PanelBagItem::UpdatePanel(int32_t count) {
  _shouldRefresh = true;
  // With 10 in stock and 3 used, 7 stay and the window goes on. OnFailure passes the whole stock,
  // which leaves 0 and so closes the window and refreshes the bag.
  _itemNum -= count;
  if (_itemNum < 1) return OnCancel();
  ShowStock();
}

void PanelBagItem::OnCancel() {
  // After a mere look nothing has changed, and the lobby isn't asked again.
  if (_shouldRefresh && _panelBaggage) _panelBaggage->RefreshPanel();
  ClosePopup(this);
}

}  // namespace kx
