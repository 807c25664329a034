#pragma once

#include "server/battle/commander.hpp"

/// Where a commander begins and with what, and his new start when he has lost all cities.
namespace server {

struct Site;

constexpr int32_t ANY_AREA = -1;

/// Gives him a city with its first troops, in the next free start of an area. False when he has a city, has given up,
/// or there is no place left.
bool Settle(Commander& commander, int32_t area = ANY_AREA);
/// The same at one start.
bool SettleAt(Commander& commander, const Site& site);
bool IsFreeStart(const Battle& battle, const Site& site);
/// Whether he has ever had a city in this battle.
bool IsBorn(const Commander& commander);
/// He has lost all cities, and may still begin anew.
bool IsInExile(const Commander& commander);
/// Milliseconds until an exile is taken to have given up; 0 for others.
int64_t ExileTimeLeft(const Commander& commander);
/// How many starts are left when all who wait for their first one have got it. Below zero they don't suffice.
int64_t StartsToSpare(const Battle& battle);

}  // namespace server
