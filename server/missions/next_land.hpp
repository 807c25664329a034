#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// The land that a commander does best to take next: what he is capturing just now, or else what his idle troops can
/// take and get to without passing stronger enemies, or else what his other troops are at. Whoever is too weak for all
/// of it, or lacks the leadership, gets the weakest that no commander holds. Null when he does better to cross the
/// water, since nothing is left for him on this side, or his ship can take his troops to weaker land.
const Unit* FindNextLand(const Commander& commander);

/// Where those aboard his ships, or else his idle troops, do best to land: the nearest that they can take. Null when he
/// has no ship for them, or there is nothing for him.
const Unit* FindLandOverseas(const Commander& commander);

/// False for another commander's land that is too strong for all of his land troops, and for those that he may soon
/// add.
bool IsWithinMeans(const Commander& commander, const Unit& centre);

/// Whether a goal may send him there: to another commander's land only if his land troops are at it already, or suffice
/// also for what its owner raises until they get there. Otherwise the staff would call them back.
bool CanTake(const Commander& commander, const Unit& centre);

}  // namespace server
