#pragma once

#include "config/goods.hpp"
#include "store/baggage/PanelBaggage.hpp"

namespace kx {

class GoodsFacts;
class PanelCountInputBox;
class PanelPart_Good;

/// Goods of the bag in detail, to be used or sold.
class PanelBagItem : public Component {
  COMPONENT_CLASS(PanelBagItem);

 public:
  /// The table has to know the goods.
  void SetData(const PanelBaggage::Item& bean, const Ref<PanelBaggage>& panelBaggage);

  void OnUse(int32_t count);
  void OnSell(int32_t count);
  void OnChange(int32_t number);
  void OnCancel();

 private:
  void ShowStock();
  void Sell(int32_t count);
  void OnFailure(int32_t code);
  /// After so many were used or sold.
  void UpdatePanel(int32_t count);

  Ref<PanelPart_Good> _good;
  Ref<GoodsFacts> _facts;
  Ref<PanelCountInputBox> _panelBox;
  Ref<Label> _lbPriceUnit, _lbPriceTotal, _lbLobbyMoney;
  Ref<Object> _price, _cannotSell;

  Ref<PanelBaggage> _panelBaggage;
  path::Goods _goods;
  int32_t _itemNum = 0;
  bool _shouldRefresh = false;
};

}  // namespace kx
