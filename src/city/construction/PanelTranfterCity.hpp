#pragma once

#include "city/construction/building_texts.hpp"

namespace kx {

/// Lists the stocks that would go with a city that changes hands. No message asks a server for such a transfer, so it
/// waits for none. Its template is "panelTransferCity".
class PanelTranfterCity : public Component {
  COMPONENT_CLASS(PanelTranfterCity);

 public:
  struct Data {
    std::vector<CostLine> ress;
  };

  void InitData(const Data& d) { FillCosts(_costItem->Parent(), _costItem, d.ress); }

 private:
  void OnClose();

  Ref<Object> _costItem;
};

}  // namespace kx
