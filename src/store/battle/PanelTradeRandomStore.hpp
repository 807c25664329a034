#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "protocol/ls/market.hpp"
#include "ui/lists/UIPageScroll.hpp"

namespace kx {

class VipBonus;

/// The market of a trade office: wares that the server draws from time to time, each to be bought once.
///
///     OpenPopup<PanelTradeRandomStore>();  // of the selected building
///     OpenPopup<PanelTradeRandomStore>()->Init(city.transportId, {this, &Self::Refresh});
class PanelTradeRandomStore : public Component {
  COMPONENT_CLASS(PanelTradeRandomStore);
  using MapObjId = protocol::common::MapObjId;
  using Market = ls::protocol::market::TradingMarketInfoRes::Data;
  using Ware = ls::protocol::market::TradingMarketWare;

 public:
  void Init(const MapObjId& mapObjId, Callback<> onCloseAction);
  void OnItemClick(const Ware& ware);

 private:
  void Start() override;
  void RequestMarket();
  void SendInfoReq();
  void OnTradingMarketInfoRes(const Market& market);
  void RefreshContent();
  void RefreshTime();
  void RefreshResource();
  void OnDiamondChanged(int32_t curDiamond);
  void OnGreenDiampndChanged();

  void RequestBuyGoods(const Ware& ware);
  void OnBought(const Ware& ware);
  void ChangeCurrency(int32_t goodsId, int32_t change);
  void OnRefreshBtnClick();
  bool IsDrawNear() const;
  int32_t FirstWare() const { return _data->wares.empty() ? 0 : _data->wares[0].instanceId; }
  void OnRefreshPrice(int32_t diamonds);
  void RequestRefresh(int32_t missing, int32_t diamonds);
  void OnChargeBtnClick();
  void OnClose();

  Ref<UIPageScroll> _pageView;
  Ref<Label> _diamondLabel, _moneyLabel, _peopleLabel, _steelLabel, _oilLabel, _rubberLabel, _rareMetalLabel,
      _greenDiamondLabel;
  Ref<Object> _refreshGoods;
  Ref<VipBonus> _vipBonus;
  Ref<Label> _nextRefreshTimeLabel, _lbRefreshNum, _ldItemNum;
  Ref<TextureWidget> _ldItemIcon;

  std::optional<MapObjId> _mapObjId;
  std::optional<Market> _data;
  double _nextDraw = 0;     ///< when the server has drawn new wares, by `Clock::RealTime`
  int32_t _unwanted = 0;    ///< the first of the wares that he has asked to replace
  bool _isRefresh = false;  ///< the next wares are those that the player has paid for
  Callback<> _onCloseAction;
};

}  // namespace kx
