#pragma once

#include "city/construction/building_texts.hpp"

namespace kx {

/// What a city has to build with. It is the piece `CityStocks`.
class PanelPart_CityStocks : public Component {
  COMPONENT_CLASS(PanelPart_CityStocks);

 public:
  void Show(const Stocks& held);

 private:
  Ref<Label> _lbMoney, _lbSteel, _lbRubber, _lboil;
};

}  // namespace kx
