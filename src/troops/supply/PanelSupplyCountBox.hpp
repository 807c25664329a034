#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class CountPicker;

/// Lets the player choose how much food, fuel or ammunition to make. The panel that opens it sends the order.
class PanelSupplyCountBox : public Component {
  COMPONENT_CLASS(PanelSupplyCountBox);

 public:
  struct Offer {
    int32_t supplyId = 0;
    int32_t supplyNum = 0;     ///< in stock
    int32_t moneyPerCost = 0;  ///< how many are made for one unit of money
    int32_t ownMoney = 0;
    float timePerCost = 0;  ///< minutes for one
    int32_t limit = 0;      ///< of one order
  };

  /// `callBack` gets the goods and the count.
  void OpenSupplyCountBox(const Offer& offer, Callback<int32_t, int32_t> callBack);

 private:
  void UpdateConsumeInfo();
  void OnClickProduce();
  void OnClickClose();

  Ref<CountPicker> _count;
  Ref<Label> _lblSupplyName, _lblSuppleNum, _lblMoney, _lblTime;
  Ref<TextureWidget> _texSupplyIcon;
  Ref<Button> _btnProduce;

  Offer _offer;
  Callback<int32_t, int32_t> _callBack;
};

}  // namespace kx
