#pragma once

#include <string>

#include "server/world.hpp"

/// The pay centre. No money moves: whoever shows an order of his own has paid it. Requests and replies are JSON.
namespace server {

/// "/order/register". Refuses another price than the table's, and what the role may not buy.
std::string RegisterOrder(World& world, const std::string& request);
/// "/notify/CHANNEL". Credits the order the first time, and only confirms it afterwards.
std::string CheckReceipt(World& world, const std::string& request, const std::string& roleId);

}  // namespace server
