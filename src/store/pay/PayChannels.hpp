#pragma once

#include "store/pay/IPayChannel.hpp"

namespace kx {

/// Pays in the store's own program. The lobby's poll tells when the money has arrived.
class ChannelSDKPayChannel : public IPayChannel {
  COMPONENT_CLASS(ChannelSDKPayChannel);

 public:
  void DoOrder(PayOrderReq& orderReq) override;
  void DoPay(const std::string& productId, int32_t productNum, const std::string& orderId,
             const PayOrderRes& order) override;

 private:
  std::string Currency() const override { return "USD"; }
};

/// The game's own way to pay: there is no store, and the pay centre alone decides whether an order is paid.
/// Its transactions read "product:transaction:receipt:order".
class QuorvantisPayChannel : public IPayChannel {
  COMPONENT_CLASS(QuorvantisPayChannel);

 public:
  void DoPay(const std::string& productId, int32_t productNum, const std::string& orderId,
             const PayOrderRes& order) override;
  void RequestValidateTransaction(const std::string& transaction) override;
  void DoFinishTransaction(const std::string& userData) override;

 private:
  std::string Currency() const override { return "CNY"; }
};

/// The same for developers.
class DebugPayChannel : public QuorvantisPayChannel {
  COMPONENT_CLASS(DebugPayChannel);
};

}  // namespace kx
