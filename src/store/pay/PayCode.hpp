#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "protocol/lobby/pay.hpp"

namespace kx {

using lobby::protocol::pay::GemItemBean;

/// How a request to the pay manager ended. Other numbers of a store or the pay centre are carried through.
enum class PayCode : int32_t {
  Error_requestOrder_www = -5,
  Error_requestOrder_other,
  Error_requestOrder_serverClosed,
  Error_requestOrder_tooOften,
  Error_requestOrder_param,
  Success,
  Products,
  Error_validateFailure,
  Error_validateFailure_www,
  Error_purchasedDisable = 10,
  Error_invalidProducts,
  Error_requestProductsFailed,
  Error_userCanceled,
  Error_transactionFailed,
  Error_storingPurchase,
  Error_android_connectStoreFailure,
  Error_android
};
/// Its number where it has no name.
std::string NameOf(PayCode code);

/// A product as its store prices it.
struct ProductInfo {
  std::string id;  ///< the `waresId` of its items
  std::string localPrice;
  std::string localCurrencyCode;
  int64_t priceAmountMicros = 0;  ///< 0 where the store tells none
};

struct PayFinishedEventArgs {
  PayCode code = PayCode::Success;
  std::string msg = {};
  /// With `Products`. A store that has no list writes them into `msg`: "ware:price:currency#…".
  std::optional<std::vector<ProductInfo>> state = {};
  /// With `Success`: what was bought, as it was offered then.
  GemItemBean item = {};

  /// The pay centre has taken no order. The lobby may have changed what it sells, or its prices.
  bool IsOrderRefused() const { return code < PayCode::Success; }
  /// What the player is told.
  std::string Text() const;
  /// That with the code and the message, for the log.
  std::string ErrorLine() const;
  /// Logs it and tells the player.
  void ShowError() const;
};

using PayCallback = Callback<const PayFinishedEventArgs&>;

}  // namespace kx
