#pragma once

#include <vector>

#include "server/battle/commander.hpp"

/// Clients name what stands in a queue by its place and its subject. When others move up, a client hears of it late,
/// and what it asks for until then would hit the one behind. So whoever takes something out of a queue notes it, and
/// whoever is asked for a place checks it.
namespace server {

/// `queue` tells a building's queues apart. `by` is the player who asked for it: he knows.
void NoteMove(Unit& building, int32_t queue, size_t place, int32_t subject, const Commander* by);
/// `subjects` are those of the queue now. Refuses when that place holds none like it, or has just got it.
void CheckPlace(const Commander& commander, const Unit& building, int32_t queue, const std::vector<int32_t>& subjects,
                int32_t place, int32_t subject);

}  // namespace server
