#pragma once

#include "tech/CardState.hpp"

namespace kx {

/// The cards and the money that a step takes, beside what the player has of them.
class CardNeeds : public Component {
  COMPONENT_CLASS(CardNeeds);

 public:
  void Show(const CardState& state);

 private:
  Ref<Object> _cardObj, _moneyObj;
};

}  // namespace kx
