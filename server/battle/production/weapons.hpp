#pragma once

#include "protocol/ls/army.hpp"
#include "server/battle/commander.hpp"

/// Arsenals make weapons, which go into their city's stock. Whatever can't be done is refused before anything is paid.
namespace server {

/// All that an arsenal can make at any of its levels: the price and time of one, and what it still needs.
/// Cards and studies that count are those of who asks, also in an alliance's arsenal.
std::vector<kx::ls::protocol::army::CreateUnitInfo> ListWeapons(const Commander& commander, const Unit& arsenal);
/// Whether his cards allow it. What needs no card is allowed.
bool HasBlueprint(const Commander& commander, int32_t weapon);
/// Pays for the tools of a weapon, once in a battle.
void UnlockWeapon(Commander& commander, const MapObjId& arsenal, int32_t weapon);
void OrderWeapons(Commander& commander, const MapObjId& arsenal, int32_t weapon, int32_t count);

/// Sends him its catalogue, stock and queue.
void TellArsenal(const Commander& commander, const MapObjId& arsenal);

}  // namespace server
