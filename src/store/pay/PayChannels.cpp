/*
 * Implements the ways to pay that the table of channels can name. One hands the order to the
 * device's store; the other, which the debug channel inherits, submits the order id as its own
 * receipt and can also read a transaction text. For texts without an order it keeps ids in
 * preferences: DoPay saves the latest, RecallOrder ties it to a transaction, and
 * DoFinishTransaction removes the tie.
 */
#include "store/pay/PayChannels.hpp"

#include "account/ChannelManager.hpp"
#include "account/store/ChannelSDK.hpp"
#include "app/Preference.hpp"
#include "base/text.hpp"
#include "store/pay/PayManager.hpp"

namespace kx {
namespace {

const std::string NO_ORDER = "-1";
const Preference<std::string> LastOrderId{"ios_lastOrderId", NO_ORDER};
const Preference<std::string> OrderOfTransaction{"ios_orderId_{0}"};

/// For a store that doesn't hand the order back: the one that the transaction had before, or else the latest one.
std::string RecallOrder(const std::string& transactionId) {
  const auto known = OrderOfTransaction.For(transactionId);
  if (known.Get().empty()) {
    known = LastOrderId.Get();
    // The latest order is given out once. If transaction A took order 77, A gets 77 again when
    // repeated, while an unknown B gets "-1" until another order is paid.
    LastOrderId = NO_ORDER;
  }
  return known;
}

}  // namespace

COMPONENT(ChannelSDKPayChannel) {}
COMPONENT(QuorvantisPayChannel) {}
COMPONENT(DebugPayChannel) {}

void ChannelSDKPayChannel::DoOrder(PayOrderReq& orderReq) {
  orderReq.app_id = ChannelManager::Instance().GetPayAppID();
  orderReq.var_str1 = GetPayChannel();
  Log::Info("app_id:{}", orderReq.app_id);
}

void ChannelSDKPayChannel::DoPay(const std::string&, int32_t, const std::string& orderId, const PayOrderRes&) {
  const auto store = ChannelSDK::Instance();
  if (!store) return _OnPayFinished({PayCode::Error_android_connectStoreFailure, "this device has no store"});
  store->Pay(orderId);
}

void QuorvantisPayChannel::DoPay(const std::string&, int32_t, const std::string& orderId, const PayOrderRes&) {
  LastOrderId = orderId;
  // Without a store, the order is its own transaction and receipt.
  PayManager::Instance()->RequestValidateTransaction({orderId, orderId}, orderId);
}

void QuorvantisPayChannel::RequestValidateTransaction(const std::string& transaction) {
  const auto fields = Split(transaction, ":");
  if (fields.size() < 4) return _OnPayFinished({PayCode::Error_transactionFailed, "the transaction is incomplete"});
  const std::string &transactionId = fields[1], &receipt = fields[2];
  // Takes all that follows the third colon, so an order may contain colons itself: "p:t1:r:a:b" is
  // cut at 1 + 2 + 1 + 3 = 7, which leaves "a:b".
  const std::string orderId = transaction.substr(fields[0].size() + transactionId.size() + receipt.size() + 3);
  PayManager::Instance()->RequestValidateTransaction({orderId.empty() ? RecallOrder(transactionId) : orderId, receipt},
                                                     transactionId);
}

void QuorvantisPayChannel::DoFinishTransaction(const std::string& userData) {
  OrderOfTransaction.For(userData).Remove();
}

}  // namespace kx
