#pragma once

#include "app/kx.hpp"
#include "store/pay/IPayChannel.hpp"

namespace kx {

/// Purchases with money. So far it has no channel to pay through.
class PayManager : public KeptSingleton<PayManager> {
  COMPONENT_CLASS(PayManager);

 public:
  Ref<IPayChannel> CurPayChannel() const { return _channel; }

 private:
  Ref<IPayChannel> _channel;
};

}  // namespace kx
