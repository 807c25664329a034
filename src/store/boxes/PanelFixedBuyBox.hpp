#pragma once

#include "app/Callback.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

namespace ls::protocol::market {
struct TradingMarketWare;
}

/// Asks before a trade at the market, and tells how many diamonds stand in for missing crystals.
///
///     OpenPopup<PanelFixedBuyBox>({.isDimming = false})->Init({this, [this] { Buy(); }}, ware);
class PanelFixedBuyBox : public Component {
  COMPONENT_CLASS(PanelFixedBuyBox);

 public:
  void Init(Callback<> callback, const ls::protocol::market::TradingMarketWare& item);

  void OnBuy();
  void OnClose();

 private:
  Ref<PanelPart_Good> _ownGoodPart, _targetGoodPart;
  Ref<Object> _exchangeItem;
  Ref<Label> _exchangeCrystalNum, _exchangeDiamondNum;
  Callback<> _callback;
};

}  // namespace kx
