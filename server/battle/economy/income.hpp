#pragma once

#include "config/production.hpp"
#include "server/battle/commander.hpp"

/// Centres bring money and people as time goes by. Works get out of the ground what the map says, and keep it until
/// their owner collects it. Ruins and building sites bring nothing.
namespace server {

/// What the table says of a centre at its level.
const kx::path::CityProductRate& RatesOf(const Unit& centre);

/// The goods that works make; 0 for any other building.
int32_t ProductOf(const Unit& works);
/// In an hour, without `Figures::yield`.
float OutputOf(const Unit& works);
int32_t StoredIn(const Unit& works);
int32_t StoreOf(const Unit& works);

}  // namespace server
