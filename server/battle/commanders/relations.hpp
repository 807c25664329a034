#pragma once

#include "server/battle/commander.hpp"

namespace server {

/// The computer's parties: some that mind their own business, some that don't.
constexpr int64_t VILLAGERS = int64_t(MapObjId::NPC) << 60 | 1;
constexpr int64_t RAIDERS = int64_t(MapObjId::FACTION_NPC) << 60 | 1;

constexpr int64_t NO_ALLIANCE = -1;

/// What two owners are to each other, in the numbers that clients know.
struct Relation {
  enum Kind : int32_t { Own, Enemy, Friend, Neutral, Surrendered };
};

/// A number of the tables; all but enemy and friend is neutral.
Relation::Kind ParseRelation(int32_t number);
/// The first of "a,b".
Relation::Kind ParseRelation(const kxio::Text& numbers);

/// What `other` is to `self`: what was set between them, otherwise what the battlefield's table says.
Relation::Kind RelationOf(const Battle& battle, int64_t self, int64_t other);
/// Whether they fight when they meet.
inline bool AreEnemies(const Battle& battle, int64_t self, int64_t other) {
  return self != other && RelationOf(battle, self, other) == Relation::Enemy;
}
/// The same owner, or allies.
inline bool AreFriends(const Battle& battle, int64_t self, int64_t other) {
  return self == other || RelationOf(battle, self, other) == Relation::Friend;
}

/// Makes two roles enemies, friends or neutral, and tells both.
void SetRelation(Battle& battle, int64_t one, int64_t other, Relation::Kind relation);
/// He gives up. What he leaves behind fights no more, and is anybody's to take.
void Surrender(Commander& commander);

kxio::Text NameOfParty(Battle& battle, int64_t owner);

}  // namespace server
