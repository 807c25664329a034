#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// Sells gold for diamonds. So far it has no offers.
class PanelExchangeGold : public Component {
  COMPONENT_CLASS(PanelExchangeGold);

 public:
  /// The callback gets the diamonds and the gold after an exchange.
  void Init(Callback<int32_t, int32_t> onExchangeSuccess) { _OnExchangeSucc = std::move(onExchangeSuccess); }

 private:
  Callback<int32_t, int32_t> _OnExchangeSucc;
};

}  // namespace kx
