/*
 * Turns requests to the pay centre into JSON and its replies into records. Both Read methods tell
 * ReadReply which text keys they accept, and get back a code with the texts, or nothing; Take then
 * moves single texts into their fields. A reply is read whole or not at all, so a further key must
 * be added to KEYS before a reply that has it can be read.
 */
#include "store/pay/pay_centre.hpp"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/data/json.hpp"

namespace kx::payCenter::protocol {
namespace {

using engine::Json;

/// Both replies are a code and texts.
struct Reply {
  int32_t code = 0;
  std::map<std::string, std::string> texts;

  // Removes the text from the map, so that forStore gets only what no field has claimed. A missing
  // key gives an empty text.
  std::string Take(const std::string& key) {
    auto text = texts.extract(key);
    return text ? std::move(text.mapped()) : "";
  }
};

// {"state_code": 1, "message": null} gives code 1 and no text, while a number under "amount"
// rejects the whole reply. Without a state_code the code stays 0, which isn't SUCCESS.
std::optional<Reply> ReadReply(std::string_view body, std::span<const std::string_view> textKeys) {
  const Json json = Json::parse(body, nullptr, false);
  if (!json.is_object()) return {};
  Reply reply;
  for (const auto& [key, value] : json.items()) {
    if (key == "state_code") {
      const auto code = engine::FindJson<int64_t>(json, key);
      // Unchecked, 4294967297 would be cast to 1, the code of success.
      if (!code || !std::in_range<int32_t>(*code)) return {};
      reply.code = static_cast<int32_t>(*code);
    } else if (std::ranges::find(textKeys, key) == textKeys.end() || !(value.is_string() || value.is_null())) {
      return {};
    } else if (value.is_string()) {
      reply.texts[key] = value.get<std::string>();
    }
  }
  return reply;
}

Json OrNull(const std::optional<std::string>& text) { return text ? Json(*text) : Json(); }

}  // namespace

std::string PayOrderReq::ToJson() const {
  return engine::WriteJson({{"user_id", user_id},
                            {"server_id", server_id},
                            {"pay_channel_id", pay_channel_id},
                            {"lg_channel_id", lg_channel_id},
                            {"currency", currency},
                            {"price", price},
                            {"item_id", item_id},
                            {"app_id", app_id},
                            {"platform", platform},
                            {"language", language},
                            {"role_id", role_id},
                            {"var_str1", OrNull(var_str1)},
                            {"var_str2", OrNull(var_str2)},
                            {"var_str3", OrNull(var_str3)},
                            {"is_test", is_test}});
}

std::optional<PayOrderRes> PayOrderRes::Read(std::string_view body) {
  static constexpr std::string_view KEYS[] = {"order_id",  "message",   "accountId", "callbackinfo", "amount",
                                              "notifyUrl", "signType",  "sign",      "prepayId",     "partnerid",
                                              "noncestr",  "timestamp", "accessKey", "orderNumber",  "orderAmount"};
  auto reply = ReadReply(body, KEYS);
  if (!reply) return {};
  // Braces are evaluated from left to right, so both texts are taken out before the rest is moved.
  return PayOrderRes{reply->code, reply->Take("order_id"), reply->Take("message"), std::move(reply->texts)};
}

std::string PayTransactionValidateReq::ToJson() const {
  return engine::WriteJson({{"orderId", orderId}, {"verify_data", verify_data}});
}

std::optional<PayTransactionValidateRes> PayTransactionValidateRes::Read(std::string_view body) {
  static constexpr std::string_view KEYS[] = {"message", "transaction_id"};
  auto reply = ReadReply(body, KEYS);
  if (!reply) return {};
  return PayTransactionValidateRes{reply->code, reply->Take("message"), reply->Take("transaction_id")};
}

}  // namespace kx::payCenter::protocol
