#pragma once

#include "protocol/ls/market.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

/// A ware of the market: what is paid and what is got for it.
class PanelTradeRandomStore_Item : public Component {
  COMPONENT_CLASS(PanelTradeRandomStore_Item);

 public:
  void SetData(const ls::protocol::market::TradingMarketWare& ware);

 private:
  void OnClick();

  Ref<Label> _titleLabel;
  Ref<SpriteWidget> _bg;
  Ref<PanelPart_Good> _ownGoodPart, _targetGoodPart;
  Ref<Object> _flag, _mask;  ///< of a bargain, and of what is bought
  ls::protocol::market::TradingMarketWare _data;
};

}  // namespace kx
