#pragma once

#include "config/production.hpp"
#include "server/battle/commander.hpp"

/// Centres bring money and people as time goes by. Works get out of the ground what the map says, and keep it until
/// their owner collects it. Ruins and building sites bring nothing.
namespace server {

/// What one building brings of one kind of goods.
struct Income {
  const Unit* building = nullptr;
  int32_t goods = 0;
  int32_t rate = 0;  ///< an hour
};
std::vector<Income> ListIncome(const Commander& commander);

/// What the table says of a centre at its level.
const kx::path::CityProductRate& RatesOf(const Unit& centre);

/// The goods that works make; 0 for any other building.
int32_t ProductOf(int32_t kind);
inline int32_t ProductOf(const Unit& works) { return ProductOf(works.kind.id); }
/// What works of this kind get out of a centre's ground in an hour, at their first level.
int32_t DepositAt(const Unit& centre, int32_t kind);
/// In an hour, without `Figures::yield`.
float OutputOf(const Unit& works);
int32_t StoredIn(const Unit& works);
int32_t StoreOf(const Unit& works);

}  // namespace server
