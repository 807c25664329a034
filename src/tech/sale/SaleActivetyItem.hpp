#pragma once

#include "tech/CardFace.hpp"
#include "tech/card_offers.hpp"

namespace kx {

/// A card on the sale page, with its price and the time that is left. Its button leads to the card.
class SaleActivetyItem : public Component {
  COMPONENT_CLASS(SaleActivetyItem);

 public:
  void SetData(const SaleInfo& info);

 private:
  void ShowRunning(bool isRunning);
  void OnView();

  Ref<CardFace> _face;
  Ref<Label> _name, _about, _saleTime, _salePercent;
  Ref<Object> _freeObj, _saleObj, _notSaleObj;
  SaleInfo _info;
};

}  // namespace kx
