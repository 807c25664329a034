/*
 * Fills one row of the sale page. SetData keeps the offer, shows its goods and starts a countdown
 * to the sale's end, which swaps the running display for the ended one; OnView later opens the
 * card from the kept offer.
 */
#include "tech/sale/SaleActivetyItem.hpp"

#include "app/GameUtils.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(SaleActivetyItem) {
  Bind<&Self::_face, &Self::_name, &Self::_about, &Self::_saleTime, &Self::_salePercent, &Self::_freeObj,
       &Self::_saleObj, &Self::_notSaleObj, &Self::OnView>(type);
}

void SaleActivetyItem::SetData(const SaleInfo& info) {
  _info = info;
  const path::Goods* goods = GoodsManager::GetTGoods().Get(info._goodId);
  if (!goods) return;
  const FreeLimitInfo* free = TechAndPolicyManager::GetFreelimitInfoById(info._id);
  // Without a free-limit entry the face gets level 0.
  _face->Show(*goods, free ? free->_level : 0);
  _freeObj->SetActive(free != nullptr);
  ShowQualityName(*_name, *goods);
  _about->SetText(goods->explain);
  _salePercent->SetText(Localization::Get("Activity_sale_percent") + GameUtils::GetSaleJiaobiaoStr(info._salePercent));
  // Set before the countdown starts, so that its end has the last word.
  ShowRunning(true);
  Countdown::Until(_saleTime, info._endTime, {this, [this] { ShowRunning(false); }});
}

void SaleActivetyItem::ShowRunning(bool isRunning) {
  _saleObj->SetActive(isRunning);
  _notSaleObj->SetActive(!isRunning);
}

void SaleActivetyItem::OnView() { PanelTechAndPolicy::OpenUI(_info._saleType, {}, _info._id); }

}  // namespace kx
