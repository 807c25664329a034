#pragma once

#include <string>

#include <nlohmann/json.hpp>

#include "server/world.hpp"

/// The pay centre. No money moves: whoever shows an order of his own has paid it. Requests and replies are JSON.
namespace server {

/// What a client sends. Reading it needs no lock.
struct PayForm {
  /// A text that is no JSON becomes a form without anything in it.
  explicit PayForm(const std::string& text);

  /// With sorted names: one that keeps their order looks through all of them for each new one.
  nlohmann::json fields;
};

/// "/order/register". Refuses another price than the table's, and what the role may not buy.
std::string RegisterOrder(World& world, const PayForm& ask);
/// "/notify/CHANNEL". Credits the order the first time, and only confirms it afterwards.
std::string CheckReceipt(World& world, const PayForm& ask, const std::string& roleId);

}  // namespace server
