/*
 * Turns the store's JSON messages into user and payment records, looking up each field by its key.
 */
#include "account/store/QvSDKListener.hpp"

#include "engine/data/json.hpp"

namespace kx::qvsdk {

static std::string TextIn(const Json& message, std::string_view key) {
  return FindJson<std::string>(message, key).value_or("");
}

UserInfo QvSDKListener::ReadUser(const std::string& msg) {
  // The last argument turns exceptions off: broken text gives a discarded value, whose fields then
  // read as empty.
  const Json json = Json::parse(msg, nullptr, false);
  return {{TextIn(json, "msg")}, TextIn(json, "userId"), TextIn(json, "userName"), TextIn(json, "userToken")};
}

PayResult QvSDKListener::ReadPayment(const std::string& msg) {
  const Json json = Json::parse(msg, nullptr, false);
  return {.orderId = "", .cpOrderId = TextIn(json, "arg0"), .extraParam = TextIn(json, "arg2")};
}

}  // namespace kx::qvsdk
