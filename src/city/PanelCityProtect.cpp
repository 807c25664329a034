/*
 * Shows how long a city stays protected, lists the goods that can protect it and sends the
 * player's choice to the server. A request names the city, and its ProtectSystemInfoRep replaces
 * _data, from which the city and the rows are drawn. Using or buying a truce expects the same kind
 * of reply as the plain request for information. Taps are resolved by row number against
 * _data.itemList, so the rows must keep the order of that list.
 */
#include "city/PanelCityProtect.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/goods.hpp"
#include "config/store.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

/// Keeps a row's button off until its cool-down is over.
static void CoolDownProtectItem(const Ref<Object>& row, const ls::protocol::view::ProtectItemInfo& item) {
  const auto time = row->FindDeep("time")->Get<Label>();
  // `maxCd` is copied, because `item` is only a reference and the countdown calls this long after
  // the row was filled.
  const auto show = [row, time, maxCd = item.maxCd](int64_t milliseconds) {
    // The division drops the fraction: 1500 ms shows as 1 second, while 999 ms already counts as
    // 0, which hides the time and turns the button on.
    const auto seconds = static_cast<int32_t>(milliseconds / 1000);
    time->SetAlpha(seconds > 0 ? 1 : 0);
    row->FindDeep("mask")->Get<SpriteWidget>()->fillAmount = ShareOf(seconds, maxCd);
    row->FindDeep("btn")->Get<Button>()->SetEnabled(seconds == 0);
    return UtilityTools::TimeParseToHmOrMs(seconds);
  };
  Countdown::Start(time, item.curCd, {}, show);
}

COMPONENT(PanelCityProtect) {
  Bind<&Self::_lbl_leftTime, &Self::_lbl_cityName, &Self::_lbl_cityLv, &Self::_tex_cityIcon, &Self::_item, &Self::OnBuy,
       &Self::Close>(type);
}

void PanelCityProtect::Init(const MapObjId& cityId, Callback<> action) {
  _cityId = cityId;
  _onAction = std::move(action);
  // The listener is in place before the first request goes out, so that its reply finds a handler.
  SocketWorker::AddProtListener<ProtectSystemInfoRep>(this, &Self::OnProtectSystemInfoRep);
  OnTopAgain.Add(this, &Self::RequestInfo);  // the store sells truces, too
  RequestInfo();
}

void PanelCityProtect::RequestInfo() {
  Request<ls::protocol::view::ProtectSystemInfoReq, ProtectSystemInfoRep>(
      this, {GameLobbyManager::EnterBattleData.id, _cityId})
      .Else([this](int32_t) { Close(); });  // the city is lost
}

void PanelCityProtect::OnProtectSystemInfoRep(const ProtectSystemInfoRep::Data& reply) {
  // This comes first, because ShowCity and GetFreeNumByGoodsId read _data and would otherwise show
  // the previous reply.
  _data = reply;
  _lbl_leftTime->SetText(reply.remainTime != 0 ? UtilityTools::TimeParseToHmOrMs(reply.remainTime)
                                               : Localization::Get("CityProtect_UnProtect"));
  ShowCity();
  FillRows(_item->Parent(), _item, reply.itemList,
           [this](const Ref<Object>& row, const ProtectItemInfo& item) { SetItemData(row, item); });
}

void PanelCityProtect::ShowCity() {
  const CityInfo* city = PlayerManager::Instance()->MainPlayer().TryGetCityInfo(_data.id);
  // Without the city's record the header stays as it is, but the list of goods is still filled.
  if (!city) return;
  _tex_cityIcon->GetObject().SetActive(true);
  _tex_cityIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(city->type)));
  _lbl_cityName->SetText(NameToShow(city->name));
  _lbl_cityLv->SetText(Format("Lv.{0}", city->level));
}

void PanelCityProtect::SetItemData(const Ref<Object>& row, const ProtectItemInfo& item) {
  // Goods without a configuration keep the row's old icon, name and text; the count, button and
  // cool-down are set all the same.
  if (const path::Goods* goods = GoodsManager::GetGoods(item.goodsId)) {
    row->FindDeep("icon")->Get<PanelPart_Good>()->SetData(*goods, 1, false);
    row->FindDeep("name")->Get<Label>()->SetText(UIManager::GetQualityColor(goods->quality) + goods->name.Get());
    row->FindDeep("des")->Get<Label>()->SetText(goods->explain);
  }
  row->FindDeep("num")->Get<Label>()->SetText(ToText(item.num));
  const int32_t free = GetFreeNumByGoodsId(item.goodsId);
  const Ref<Object> button = row->FindDeep("btn");
  // Free truces come before owned ones: 2 free and 3 owned offers the 2 free, 0 free and 3 owned
  // offers a use, and 0 of both offers to buy and use.
  button->Get<Button>()->SetSkin(free > 0 || item.num > 0 ? "button.primary" : "button");
  button->Find("Label")->Get<Label>()->SetText(
      free > 0 ? Format(Localization::Get("City_Protect_Free"), free)
               : Localization::Get(item.num > 0 ? "BAGGAGE_DETAIL_USE" : "City_Protect_BuyUse"));
  CoolDownProtectItem(row, item);
}

int32_t PanelCityProtect::GetFreeNumByGoodsId(int32_t goodId) const {
  const int32_t* free = _data.freeNumMap.Find(goodId);
  return free ? *free : 0;
}

void PanelCityProtect::OnBuy(Ref<Object> go) {
  const ProtectItemInfo& item = _data.itemList[*RowOf(go)];
  // Copied out of the list, since the purchase box may be answered after a new reply has replaced
  // _data.
  const int32_t goodsId = item.goodsId;
  // A free or owned truce is used at once, without the cost box and with the buying flag off.
  if (item.num > 0 || GetFreeNumByGoodsId(goodsId) > 0) return RequestBuyProtect(goodsId, false);
  const auto* offer = ResourceLoader::ConfigSets().GetConfig<path::TLobbyShop>().Get(goodsId);
  if (!offer) return UIManager::ShowErrorMessage(Localization::Get("City_Protect_NotSold"));
  const auto buy = [this, goodsId, price = offer->originalPrice] {
    Monitor::Purchase(goodsId, 1, price);
    RequestBuyProtect(goodsId, true);
  };
  UIManager::ShowDiamondCostBox(Localization::Get("City_Protect_Tip"), offer->originalPrice, {this, buy});
}

void PanelCityProtect::RequestBuyProtect(int32_t goodsId, bool isNeedBuy) {
  Request<ls::protocol::view::ProtectSystemBuyReq, ProtectSystemInfoRep>(
      this, {GameLobbyManager::EnterBattleData.id, _cityId, isNeedBuy, goodsId})
      .Then([](const ProtectSystemInfoRep::Data&) { AudioManager::Play("menu_pay"); })
      .Else([this](int32_t) { RequestInfo(); });
  // Free uses are reported under the goods' name with a suffix, which keeps them apart from owned
  // and bought ones, reported by id.
  if (GetFreeNumByGoodsId(goodsId) == 0) return Monitor::Use(goodsId, 1);
  if (const auto* goods = GoodsManager::GetGoods(goodsId))
    Monitor::Use(goods->name.Get() + Localization::Get("tdFree"), 1);
}

void PanelCityProtect::Close() {
  // Copied before the popup closes, because the member may go away together with the panel.
  const auto action = _onAction;
  ClosePopup(this);
  GameUtils::SynPlayerGem(false);
  action();
}

}  // namespace kx
