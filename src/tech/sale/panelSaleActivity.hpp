#pragma once

#include "tech/card_offers.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// A page of the events window: the cards that are on sale and that the player doesn't own.
class panelSaleActivity : public Component {
  COMPONENT_CLASS(panelSaleActivity);

 public:
  static constexpr const char* PANEL_NAME = "panelSaleActivity";

  void SetData();

 private:
  void Wake() override;

  Ref<PanelScrollView> _listView;
  std::vector<SaleInfo> _infos;
};

}  // namespace kx
