/*
 * Asks for consent to a single trade of the market. Init shows both sides of it and works out the
 * missing crystals; OnBuy runs the callback and closes, OnClose only closes.
 */
#include "store/boxes/PanelFixedBuyBox.hpp"

#include "app/GameUtils.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/market.hpp"
#include "resources/GoodsManager.hpp"
#include "store/boxes/ShowInfo.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelFixedBuyBox) {
  Bind<&Self::_ownGoodPart, &Self::_targetGoodPart, &Self::_exchangeItem, &Self::_exchangeCrystalNum,
       &Self::_exchangeDiamondNum, &Self::OnBuy, &Self::OnClose>(type);
}

void PanelFixedBuyBox::Init(Callback<> callback, const ls::protocol::market::TradingMarketWare& item) {
  _callback = std::move(callback);
  if (const auto* goods = GoodsManager::GetGoods(item.goodsId)) {
    _targetGoodPart->SetData(*goods, item.goodsNumber, false);
  }
  const auto* cost = GoodsManager::GetGoods(item.costId);
  if (cost) _ownGoodPart->SetData(*cost, item.costNumber, false);

  // Just a cost in crystals can be made up with diamonds. At a cost of 120 with 90 owned, 30 are
  // missing and the row appears; with 200 owned the result is -80 and it stays hidden.
  const int32_t missing = cost && cost->id == Good::CRYSTALS ? item.costNumber - GameUtils::CrystalNum() : 0;
  _exchangeItem->SetActive(missing > 0);
  _exchangeCrystalNum->SetText(std::to_string(missing));
  _exchangeDiamondNum->SetText(std::to_string(missing));  // one for one
}

void PanelFixedBuyBox::OnBuy() {
  _callback();
  OnClose();
}

void PanelFixedBuyBox::OnClose() { ClosePopup(this); }

}  // namespace kx
