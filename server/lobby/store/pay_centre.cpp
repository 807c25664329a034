/*
 * Takes orders for products and credits them once their receipt comes. RegisterOrder checks the
 * payer, the product and the price, asks the features through ProductOrdered, and keeps the order
 * under a new token on the role. CheckReceipt finds the order by that token and has Credit deliver
 * it. Failures become a JSON reply with a message, including the refusals that features throw.
 */
#include "server/lobby/store/pay_centre.hpp"

#include <cmath>

#include "base/numbers.hpp"
#include "engine/data/json.hpp"
#include "server/codes.hpp"
#include "server/lobby/store/products.hpp"
#include "server/saved.hpp"

namespace server {

struct PayOrder {
  kxio::Text id;
  int32_t itemId = 0;
  // Set once Credit has returned. From then on the same receipt is only confirmed.
  bool isCredited = false;
};

struct PayOrders {
  kxio::List<PayOrder> orders;  ///< the latest ones, in their order
};

namespace {

using engine::FindJson;

constexpr int32_t ACCEPTED = 1, BAD_PARAMETER = -1;
constexpr size_t MOST_ORDERS = 200;

std::string RefuseToPay(const std::string& why) {
  return engine::WriteJson({{"state_code", BAD_PARAMETER}, {"message", why}});
}

Role* FindPayer(World& world, const std::string& roleId) {
  // An id that can't be read as a number is looked up as 0.
  const auto found = world.roles.find(base::ParseOr<int64_t>(roleId, 0));
  return found == world.roles.end() ? nullptr : &found->second;
}

const Feature payCentre = {Saved<PayOrders>("payOrders")};

}  // namespace

// With exceptions turned off, a text that can't be parsed yields a discarded value instead of
// throwing.
PayForm::PayForm(const std::string& text) : fields(nlohmann::json::parse(text, nullptr, false)) {}

std::string RegisterOrder(World& world, const PayForm& ask) {
  Role* role = FindPayer(world, FindJson<std::string>(ask.fields, "role_id").value_or(""));
  // A missing user id is an empty optional, which equals no string, so it is refused like a wrong
  // one.
  if (!role || FindJson<std::string>(ask.fields, "user_id") != std::to_string(role->userId))
    return RefuseToPay("no such role");
  const int64_t itemId = FindJson<int64_t>(ask.fields, "item_id").value_or(0);
  const Product* product = world.tables.GetConfig<kx::path::TPayPrototype>().Get(static_cast<int32_t>(itemId));
  // The table is asked with 32 bits. The comparison with the whole number keeps 4294967297 from
  // passing as product 1.
  if (!product || product->itemId != itemId) return RefuseToPay("no such product");
  // A missing price counts as -1. The small tolerance allows for the rounding of decimal
  // fractions.
  if (std::abs(FindJson<double>(ask.fields, "price").value_or(-1) - product->price) > 0.001)
    return RefuseToPay("wrong price");
  try {
    // Asked before the order is stored, so that a refused purchase leaves none behind.
    ProductOrdered(world, *role, *product);
  } catch (const Refusal& refusal) {
    return RefuseToPay("refused with " + std::to_string(refusal.code));
  }

  auto& orders = role->State<PayOrders>().orders;
  // The oldest order makes room for the new one. A receipt for an order that was dropped finds
  // nothing.
  if (orders.Size() >= MOST_ORDERS) orders.RemoveAt(0);
  const std::string id = MakeToken();
  orders.Add({id, product->itemId});
  return engine::WriteJson({{"state_code", ACCEPTED}, {"order_id", id}, {"message", nullptr}});
}

std::string CheckReceipt(World& world, const PayForm& ask, const std::string& roleId) {
  const std::string id = FindJson<std::string>(ask.fields, "orderId").value_or("");
  Role* role = FindPayer(world, roleId);
  if (!role) return RefuseToPay("no such role");
  for (PayOrder& order : role->State<PayOrders>().orders) {
    const Product* product = world.tables.GetConfig<kx::path::TPayPrototype>().Get(order.itemId);
    if (order.id.Stored() != id || !product) continue;
    try {
      // When Credit refuses, the order stays uncredited and the same receipt can be shown again
      // later.
      if (!order.isCredited) Credit(world, *role, *product, id);
    } catch (const Refusal& refusal) {
      return RefuseToPay("refused with " + std::to_string(refusal.code));
    }
    order.isCredited = true;
    return engine::WriteJson({{"state_code", ACCEPTED}, {"message", nullptr}, {"transaction_id", id}});
  }
  return RefuseToPay("no such order");
}

}  // namespace server
