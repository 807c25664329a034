#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "store/pay/PayCode.hpp"
#include "store/pay/pay_centre.hpp"

namespace kx {

/// A way to pay with money. The table of pay channels names its class; it stands beside the pay manager.
class IPayChannel : public Component {
 public:
  using PayOrderReq = payCenter::protocol::PayOrderReq;
  using PayOrderRes = payCenter::protocol::PayOrderRes;

  /// Says who gets its results.
  void Init(PayCallback OnPayFinished) { _OnPayFinished = std::move(OnPayFinished); }

  /// Answers with `Products`: all of the gem shop, at the lobby's prices.
  virtual void DoFetchProducts(const std::vector<std::string>& products);
  /// May amend an order before it is sent.
  virtual void DoOrder(PayOrderReq&) {}
  virtual void DoPay(const std::string& productId, int32_t productNum, const std::string& orderId,
                     const PayOrderRes& order) = 0;
  /// What the store has to say: 0 with a transaction, or a `PayCode` with a message.
  void OnPayChannelCallback(int32_t ret_code, const std::string& ret_msg);
  virtual void RequestValidateTransaction(const std::string& /*transaction*/) {}
  /// The pay centre has answered for a transaction; nothing of it need be kept.
  virtual void DoFinishTransaction(const std::string& /*userData*/) {}

  /// The build's ways to pay, as the table of stores has them.
  std::string GetPayChannel() const;

 protected:
  virtual std::string Currency() const = 0;

  PayCallback _OnPayFinished;
};

}  // namespace kx
