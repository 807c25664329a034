/*
 * Runs a market's window, where wares are bought and a new set can be drawn early for goods or
 * diamonds. The market's replies reach OnTradingMarketInfoRes, which replaces _data and redraws
 * the wares, the countdown and the stocks. A purchase goes from OnItemClick through the buy box to
 * RequestBuyGoods, which books the result into _data itself. An early draw first asks for the
 * price, may show a cost box, and then goes through RequestRefresh. Where what is shown may be
 * stale, the paths fall back on RequestMarket to fetch it again.
 */
#include "store/battle/PanelTradeRandomStore.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/device/AudioManager.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/kinds.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/battle/PanelDailyReward.hpp"
#include "store/battle/PanelTradeRandomStore_Item.hpp"
#include "store/boxes/PanelFixedBuyBox.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

using namespace ls::protocol::market;

COMPONENT(PanelTradeRandomStore) {
  Bind<&Self::_pageView, &Self::_diamondLabel, &Self::_moneyLabel, &Self::_peopleLabel, &Self::_steelLabel,
       &Self::_oilLabel, &Self::_rubberLabel, &Self::_rareMetalLabel, &Self::_greenDiamondLabel, &Self::_refreshGoods,
       &Self::_nextRefreshTimeLabel, &Self::_lbRefreshNum, &Self::_ldItemNum, &Self::_vipBonus, &Self::_ldItemIcon,
       &Self::OnRefreshBtnClick, &Self::OnChargeBtnClick, &Self::OnClose>(type);
}

void PanelTradeRandomStore::Init(const MapObjId& mapObjId, Callback<> onCloseAction) {
  _mapObjId = mapObjId;
  _onCloseAction = std::move(onCloseAction);
}

void PanelTradeRandomStore::Start() {
  // Without an id from Init, the market is the object selected on the map, and with nothing
  // selected the window closes at once. The requests below read _mapObjId unchecked, so it must be
  // set before them.
  if (!_mapObjId) {
    const PickInfo* selected = Selector::Instance()->ActiveSelection();
    if (!selected) return OnClose();
    _mapObjId = selected->_id;
  }
  SocketWorker::AddProtListener<TradingMarketInfoRes>(this, &Self::OnTradingMarketInfoRes);
  PlayerManager::Instance()->MainPlayer().OnDiamondChanged.Add(this, &Self::OnDiamondChanged);
  PlayerManager::Instance()->OnSynMainPlayer.Add(this, &Self::OnGreenDiampndChanged);
  OnTopAgain.Add(this, &Self::RequestMarket);
  RequestMarket();
}

/// Diamonds stand in only for what he lacks, so nothing is sold until the server has told what he has.
void PanelTradeRandomStore::RequestMarket() {
  Request<TradingMarketInfoReq, TradingMarketInfoRes>(this, {*_mapObjId}).Else([this](int32_t) { OnClose(); });
}

void PanelTradeRandomStore::SendInfoReq() {
  Request<TradingMarketInfoReq, TradingMarketInfoRes>(this, {*_mapObjId}, {.isMasked = false, .isRepeated = true})
      .Else([this](int32_t) { OnClose(); });  // the building is lost
}

// What is shown.

void PanelTradeRandomStore::OnTradingMarketInfoRes(const Market& market) {
  // Reads and clears the flag in one step, so the sound belongs to one refresh and later replies
  // stay silent.
  if (std::exchange(_isRefresh, false)) AudioManager::Play("action_success");
  // Has to be read before _data is replaced; 0 stands for no wares yet.
  const int32_t firstBefore = _data ? FirstWare() : 0;
  _data = market;
  _data->wares = market.wares.Copy();  // other listeners have the same list
  _refreshGoods->SetActive(true);
  RefreshContent();
  if (FirstWare() != firstBefore) _pageView->ResetPage();  // who looks at the same ones, or buys, stays on his page
  RefreshTime();
  RefreshResource();
}

void PanelTradeRandomStore::RefreshContent() {
  constexpr int WARES_A_PAGE = 6;
  const auto fill = [this](Ref<Object> card, int index) {
    card->Get<PanelTradeRandomStore_Item>()->SetData(_data->wares[static_cast<size_t>(index)]);
  };
  _pageView->Init({}, {}, static_cast<int>(_data->wares.size()), WARES_A_PAGE, fill, 0);
}

void PanelTradeRandomStore::RefreshTime() {
  const bool isVip = GameLobbyManager::RoleData.vipLevel > 0 && !GameLobbyManager::IsHideVip();
  const int32_t bonus = isVip ? VipPrivileges().tradeRefreshPlusNum : 0;
  _vipBonus->Show(bonus);
  _vipBonus->GetObject().SetActive(isVip);  // also with a bonus of 0
  _lbRefreshNum->SetText(
      Format(isVip ? "{0}/[66CC00]{1}[-]" : "{0}/{1}", _data->refreshNum, _data->refreshMaxNum + bonus));
  _ldItemIcon->SetTexture(GoodsManager::GetGoodsTexture(_data->goodsId));
  // maxNum is the amount the player owns, as in OnRefreshPrice, so the cost turns red when it is
  // higher.
  _ldItemNum->SetText(fmt::format("{}x{}", _data->costNum > _data->maxNum ? "[ff0000]" : "", _data->costNum));

  // IsDrawNear compares this moment with the same real-time clock, so it doesn't depend on the
  // label's countdown.
  _nextDraw = Clock::RealTime() + static_cast<double>(_data->nextRefreshTime) / 1000;
  // It shows 0 for a second, in which the server draws.
  const int64_t seconds = std::max<int64_t>(0, _data->nextRefreshTime / 1000);
  // With 5,400 ms to go, the countdown runs for 6 seconds and its text for 5, then holds 0 through
  // the last one, so SendInfoReq goes out 0.6 seconds after the draw is due. A time that is 0 or
  // negative still gives one second, which keeps overdue draws from causing requests without a
  // pause.
  Countdown::Start(
      _nextRefreshTimeLabel, static_cast<double>(seconds + 1), {this, &Self::SendInfoReq}, [](int64_t left) {
        return Utility::SecondsToTimeLeftString(static_cast<double>(std::max<int64_t>(0, left / 1000 - 1)));
      });
}

void PanelTradeRandomStore::RefreshResource() {
  const std::pair<Ref<Label>, int32_t> stocks[] = {{_diamondLabel, _data->diamond},
                                                   {_moneyLabel, _data->militaryExpenditure},
                                                   {_peopleLabel, _data->people},
                                                   {_steelLabel, _data->steel},
                                                   {_oilLabel, _data->oil},
                                                   {_rubberLabel, _data->rubber},
                                                   {_rareMetalLabel, _data->rareMineral}};
  for (const auto& [label, amount] : stocks) label->SetText(UIManager::ChangeNumToFormatText(amount));
  OnGreenDiampndChanged();
}

void PanelTradeRandomStore::OnDiamondChanged(int32_t curDiamond) {
  // Before the first reply there is no stock to correct, and that reply brings its own count.
  if (!_data) return;
  _data->diamond = curDiamond;
  RefreshResource();
}

void PanelTradeRandomStore::OnGreenDiampndChanged() {
  _greenDiamondLabel->SetText(std::to_string(GameUtils::CrystalNum()));
}

// Buying.

void PanelTradeRandomStore::OnItemClick(const Ware& ware) {
  // The ware is captured by value, because a new market reply may replace the list while the box
  // is open.
  OpenPopup<PanelFixedBuyBox>({.isDimming = false})->Init({this, [this, ware] { RequestBuyGoods(ware); }}, ware);
}

void PanelTradeRandomStore::RequestBuyGoods(const Ware& ware) {
  const int32_t diamondsBefore = _data->diamond;
  Request<TradingMarketBuyReq, TradingMarketBuyRes>(this, {*_mapObjId, ware.instanceId})
      .Then([this, ware, diamondsBefore](const TradingMarketBuyRes::Data&) {
        // The new count of diamonds may have come ahead of the reply.
        const int32_t diamondsNow = _data->diamond;
        ChangeCurrency(ware.costId, -ware.costNumber);
        ChangeCurrency(ware.goodsId, ware.goodsNumber);
        // With 500 diamonds and a price of 100, an early push has already set 400, the booking
        // above makes it 300, and this restores 400. Without the push both counts are 500, so the
        // booked 400 stands.
        if (diamondsNow != diamondsBefore) _data->diamond = diamondsNow;
        OnBought(ware);
      })
      .Else([this](int32_t) { RequestMarket(); });
}

void PanelTradeRandomStore::ChangeCurrency(int32_t goodsId, int32_t change) {
  int32_t* stock = _data->Stock(goodsId);
  // The sum is formed in 64 bits, so it can't overflow before it is clamped to what the stock can
  // hold. Goods without a stock in this window are skipped.
  if (stock) *stock = static_cast<int32_t>(std::clamp<int64_t>(int64_t{*stock} + change, 0, INT32_MAX));
}

void PanelTradeRandomStore::OnBought(const Ware& ware) {
  PanelGoodsResultShow::ShowSinglePageGetGoods({{ware.goodsId, ware.goodsNumber}});
  const auto shown = std::ranges::find(_data->wares, ware.instanceId, &Ware::instanceId);
  // The wares may have been replaced since the order was sent; then there is no card to mark, but
  // the result is still shown and reported.
  if (shown != _data->wares.end()) shown->wasBought = true;
  RefreshContent();
  RefreshResource();
  // Purchases for other currencies aren't reported. The test for less than 1 also keeps the
  // division below from dividing by zero; 100 diamonds for 8 pieces are reported as 12.5 each.
  if (ware.costId != Good::DIAMONDS || ware.goodsNumber < 1) return;
  Monitor::Purchase("Trade_" + std::to_string(ware.goodsId), ware.goodsNumber,
                    static_cast<double>(ware.costNumber) / ware.goodsNumber);
}

// New wares.

void PanelTradeRandomStore::OnRefreshBtnClick() {
  if (IsDrawNear()) return RequestMarket();
  // Remembers which set the player wanted to replace, so that RequestRefresh can tell if another
  // one came while he was deciding.
  _unwanted = FirstWare();
  Request<TradingMarketRefreshDiamondReq, TradingMarketRefreshDiamondRes>(this, {*_mapObjId})
      .Then([this](const TradingMarketRefreshDiamondRes::Data& price) { OnRefreshPrice(price.diamond); });
}

/// The server is about to draw anyway, and may have done so before it hears of him.
bool PanelTradeRandomStore::IsDrawNear() const {
  constexpr double LONGEST_WAY = 2;
  return Clock::RealTime() > _nextDraw - LONGEST_WAY;
}

/// `diamonds` stand for all the goods of a refresh; the player pays for those that he lacks.
void PanelTradeRandomStore::OnRefreshPrice(int32_t diamonds) {
  // A missing amount above 0 implies a costNum above 0, so the division in the next line is sound.
  const int32_t missing = std::max(0, _data->costNum - std::max(0, _data->maxNum));
  // The price of one piece is rounded down before it is multiplied: 30 diamonds for 3 goods with 2
  // missing cost 20, and 10 diamonds cost 3 * 2 = 6. A cost of 0 skips the box.
  const int32_t cost = missing > 0 ? std::max(0, diamonds / _data->costNum * missing) : 0;
  if (cost == 0) return RequestRefresh(missing, 0);
  UIManager::ShowDiamondCostBox(Format(Localization::Get("Store_Tip2"), missing), cost,
                                {this, [this, missing, cost] { RequestRefresh(missing, cost); }});
}

void PanelTradeRandomStore::RequestRefresh(int32_t missing, int32_t diamonds) {
  if (IsDrawNear() || FirstWare() != _unwanted) return RequestMarket();  // new ones come for free, or have come
  // Copied now, as the reply replaces _data and may bring another cost.
  const int32_t costNum = _data->costNum;
  // Set before the request, so that the listener finds it when the reply comes.
  _isRefresh = true;
  Request<TradingMarketRefreshReq, TradingMarketInfoRes>(this,
                                                         {*_mapObjId, _data->goodsId, costNum - missing, diamonds})
      .Then([=](const Market&) {
        Monitor::Use(Good::MARKET_NEWS, costNum);
        // Divides without a remainder, since the cost was made as a whole price per piece times
        // the missing ones.
        if (missing > 0) Monitor::Purchase(Good::MARKET_NEWS, missing, diamonds / missing);
      })
      .Else([this](int32_t) {
        // Cleared so that the answer to the next query isn't greeted with the sound of a
        // successful refresh.
        _isRefresh = false;
        RequestMarket();  // they may be new all the same, and he hasn't seen them
      });
}

void PanelTradeRandomStore::OnChargeBtnClick() { OpenPopup<PanelDailyReward>(); }

void PanelTradeRandomStore::OnClose() {
  // The callback runs first, while the window hasn't yet been told to close. This holds for each
  // way out, including a failed query.
  _onCloseAction();
  ClosePopup(this);
}

}  // namespace kx
