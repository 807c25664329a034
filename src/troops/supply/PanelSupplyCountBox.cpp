/*
 * Fills a popup from an offer, recomputes price and duration whenever the picked count changes,
 * and hands the choice to a callback. The offer is kept because the price, the time and the final
 * order are derived from it later. Opening must come before any click, since that is what sets the
 * callback.
 */
#include "troops/supply/PanelSupplyCountBox.hpp"

#include "app/GameUtils.hpp"
#include "troops/CountPicker.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelSupplyCountBox) {
  Bind<&Self::_count, &Self::_lblSupplyName, &Self::_lblSuppleNum, &Self::_lblMoney, &Self::_lblTime,
       &Self::_texSupplyIcon, &Self::_btnProduce, &Self::OnClickProduce, &Self::OnClickClose>(type);
}

void PanelSupplyCountBox::OpenSupplyCountBox(const Offer& offer, Callback<int32_t, int32_t> callBack) {
  _offer = offer;
  _callBack = std::move(callBack);
  _lblSupplyName->SetText(NameOfGoods(offer.supplyId));
  _lblSuppleNum->SetText(ToText(offer.supplyNum));
  _texSupplyIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_goods, IconNameOfGoods(offer.supplyId)));
  // The product is taken in 64 bits so a rich player can't overflow it; after the cap by `limit`
  // it fits 32 bits again. With 50 per unit, 3 units of money and a limit of 1000, `most` is 150.
  const int64_t most = std::min<int64_t>(int64_t{offer.moneyPerCost} * offer.ownMoney, offer.limit);
  _count->onChange.Add(this, &Self::UpdateConsumeInfo);
  _count->Offer({.count = 0, .most = static_cast<int32_t>(most), .scale = offer.limit});
}

void PanelSupplyCountBox::UpdateConsumeInfo() {
  const int32_t count = _count->Count();
  // Rounds up to whole units of money: at 100 per unit, 100 pieces cost 1 and 101 cost 2. Zero
  // needs its own case, as (0 - 1) / 100 + 1 would give 1.
  const int32_t price = count > 0 ? (count - 1) / _offer.moneyPerCost + 1 : 0;
  _lblMoney->SetText(NeedText(price, _offer.ownMoney));
  // Minutes become seconds here: 30 pieces at 0.5 minutes give 900.
  _lblTime->SetText(UtilityTools::TimeParseToHmOrMs(std::llrint(_offer.timePerCost * static_cast<float>(count) * 60)));
  _btnProduce->SetEnabled(count > 0);
}

void PanelSupplyCountBox::OnClickProduce() {
  _callBack(_offer.supplyId, _count->Count());
  GameUtils::SynPlayerGem();
  OnClickClose();
}

void PanelSupplyCountBox::OnClickClose() { ClosePopup(this); }

}  // namespace kx
