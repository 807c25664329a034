#pragma once

#include <string>

#include <nlohmann/json.hpp>

#include "server/world.hpp"

/// The pay centre. No money moves: whoever shows an order of his own has paid it. Requests and replies are JSON.
namespace server {

/// What a client sends. Its names are sorted: one that keeps their order looks through all of them for each new one.
using PayForm = nlohmann::json;
/// Needs no lock. What is no JSON becomes a form without anything in it.
PayForm ReadPayForm(const std::string& text);

/// "/order/register". Refuses another price than the table's, and what the role may not buy.
std::string RegisterOrder(World& world, const PayForm& ask);
/// "/notify/CHANNEL". Credits the order the first time, and only confirms it afterwards.
std::string CheckReceipt(World& world, const PayForm& ask, const std::string& roleId);

}  // namespace server
