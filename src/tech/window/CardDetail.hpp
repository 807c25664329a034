#pragma once

#include "tech/CardHeading.hpp"

namespace kx {

/// The right half of the card window: all about the selected card, and the button for its next step.
class CardDetail : public Component {
  COMPONENT_CLASS(CardDetail);

 public:
  void UpdateDetail(const CardState& state);

 private:
  void Fresh();
  void ShowValues();
  void ShowAction();
  void ShowOffers();

  Ref<CardHeading> _heading;
  Ref<Label> _lbDes, _lbBuildingNeeds, _lbCardNum, _lbGoldNum, _saleJiaobiao, _saleTime, _freeTime;
  Ref<Object> _lbItem, _costObj, _saleObj, _freeObj;
  Ref<Button> _btUpdate;
  CardState _state;
};

}  // namespace kx
