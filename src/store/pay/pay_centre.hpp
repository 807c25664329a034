#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

/// What the client and the pay centre tell each other. A request is JSON in the field "protocol" of a form, a reply is
/// JSON by itself. `Read` gives nothing for a reply that is no JSON object, or has a key or a kind of value that its
/// record lacks.
namespace kx::payCenter::protocol {

/// Registers an order before it is paid.
struct PayOrderReq {
  std::string user_id;
  std::string server_id = "tavcn";
  std::string pay_channel_id;
  std::string lg_channel_id = "tav_tolvencn";
  std::string currency;
  double price = 0;
  int32_t item_id = 0;
  std::string app_id;
  std::string platform = "Android";
  std::string language = "zh_cn";
  std::string role_id;
  std::optional<std::string> var_str1 = {}, var_str2 = {}, var_str3 = {};
  bool is_test = false;

  std::string ToJson() const;
};

struct PayOrderRes {
  static constexpr int32_t SUCCESS = 1;

  int32_t state_code = 0;  ///< any other than SUCCESS is a `PayCode`
  std::string order_id;
  std::string message;
  std::map<std::string, std::string> forStore;  ///< "notifyUrl", "sign" and whatever else the store's own program needs

  static std::optional<PayOrderRes> Read(std::string_view body);
};

/// Has the store's receipt for an order checked.
struct PayTransactionValidateReq {
  std::string orderId;
  std::string verify_data;

  std::string ToJson() const;
};

struct PayTransactionValidateRes {
  static constexpr int32_t SUCCESS = 1;  ///< the goods are credited

  int32_t state_code = 0;
  std::string message;
  std::string transaction_id;

  static std::optional<PayTransactionValidateRes> Read(std::string_view body);
};

}  // namespace kx::payCenter::protocol
