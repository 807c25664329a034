#pragma once

#include <algorithm>
#include <string_view>

#include "server/battle/commander.hpp"

/// What commanders have to spend. Money is the commander's; people, resources, supplies and weapons lie in his cities.
/// An alliance's city keeps its money, too. Any unit can pay and receive, and uses the stock of `CityOf` it:
///
///   Pay(arsenal, {{Good::MONEY, 200}, {Good::STEEL, 50}});
namespace server {

/// Of a city.
struct Stock {
  kxio::Map<int32_t, double> goods;  ///< income comes in fractions
};

int32_t AmountHeld(const Unit& unit, int32_t goods);
bool CanPay(const Unit& unit, const Amounts& price);
/// All or nothing: refuses when something is missing, or the price is below 0.
void Pay(Unit& unit, const Amounts& price);
/// Also beyond what the city can store. What no city is there for is lost.
void Receive(Unit& unit, const Amounts& amounts);
/// Before a player gives something up for its price: refuses when a part of that would be lost.
void CheckCanReceive(const Unit& unit, const Amounts& amounts);

/// How much of each resource it stores; income stops there.
int32_t StorageOf(const Unit& city);

/// "goods,count" with a separator between them.
Amounts ParseAmounts(const kxio::Text& text, std::string_view separator);

/// An amount as clients are told it.
inline int32_t Whole(double amount) { return static_cast<int32_t>(std::clamp<double>(amount, 0, INT32_MAX)); }

}  // namespace server
