#pragma once

#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/battles.hpp"

/// The battles that alliances fight: who may open one, who may come in, and what an alliance wins.
namespace server {

/// `battle.State<BattleSides>()`.
struct BattleSides {
  kxio::Map<int64_t, kxio::Text> leaders;  ///< by alliance: who took it there
  bool isDuel = false;                     ///< came of a challenge, so that no third alliance joins
};

void AddSide(Battle& battle, int64_t allianceId, const kxio::Text& leader);
/// Into its log.
void WriteOpeningCost(const Battle& battle, Alliance& alliance, const kxio::Text& leader);
/// Whether it fights there as a side. One whose members have all given up gets nothing.
bool IsGangRewarded(Battle& battle, const Alliance& alliance);
bool IsDuel(const Battle& battle);
/// Refuses a role whose alliance doesn't fight in a battle of alliances.
void CheckSide(const Battle& battle, const Role& role);

/// In the alliance's gold.
int32_t OpeningCost(const World& world, int32_t prototype);
/// Whether it has as many rooms and battles as it may.
bool HasHandsFull(World& world, const Alliance& alliance);
/// Whether it has a room or a running battle on this battlefield.
bool IsEngaged(World& world, const Alliance& alliance, int32_t prototype);
/// Refuses an alliance that can't begin a battle there now, or can't pay for it.
void CheckMayOpen(World& world, const Alliance& alliance, const BattlefieldLegacy& battlefield);

}  // namespace server
