/*
 * Answers what two owners in a battle are to each other, and keeps what has been changed from the
 * battlefield's table. `RelationOf` sorts a pair by the kinds of its parties: players are judged
 * by their alliances or by what was set between them, computer parties by the table. The changes
 * and the surrendered roles live in the battle's `Relations` state. `SetRelation` and `Surrender`
 * write there and tell the clients concerned, while a commander who enters gets the whole state at
 * once.
 */
#include "server/battle/commanders/relations.hpp"

#include "config/battlefield.hpp"
#include "protocol/ls/relation.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Where roles differ from what the battlefield's table says.
struct Relations {
  kxio::Map<int64_t, kxio::Map<int64_t, int32_t>> between;  ///< both ways
  // `RelationOf` looks here before it looks at anything set between players, so a surrender
  // outweighs both war and friendship.
  kxio::Set<int64_t> surrendered;
};

namespace {

using kx::ls::protocol::relation::RelationChange;
using kx::ls::protocol::relation::SynRelationship;

// Either step of the lookup may find nothing: `self` may have no entries, or none for `other`.
// Both cases fall back to the battlefield's table.
Relation::Kind RelationOfRoles(const Battle& battle, int64_t self, int64_t other) {
  const auto* own = battle.State<Relations>().between.Find(self);
  if (const int32_t* set = own ? own->Find(other) : nullptr) return ParseRelation(*set);
  return ParseRelation(battle.rules.relation);
}

/// Between members of alliances, these decide.
Relation::Kind RelationOfPlayers(const Battle& battle, int64_t self, int64_t other) {
  const int64_t ownGang = GangIdOf(battle, self);
  // The other's alliance is looked up only if `self` has one, so `otherGang` is NO_ALLIANCE as
  // soon as either side has none, and the next line needs just one test.
  const int64_t otherGang = ownGang == NO_ALLIANCE ? NO_ALLIANCE : GangIdOf(battle, other);
  return otherGang == NO_ALLIANCE ? RelationOfRoles(battle, self, other) : RelationOfGangs(battle, ownGang, otherGang);
}

/// An alliance that owns something counts as a player.
int32_t KindOfParty(int64_t owner) { return MapObjId::isPlayerGang(owner) ? MapObjId::ROLE : MapObjId::Kind(owner); }

/// Of three lists the one for a relation.
auto& ListFor(int32_t relation, auto& enemies, auto& friends, auto& neutrals) {
  // Returns a reference to one of the caller's lists, so that `Add` on the result changes that
  // list and no copy. This needs all three to have the same type.
  return relation == Relation::Enemy ? enemies : relation == Relation::Friend ? friends : neutrals;
}

void TellRelations(Commander& commander) {
  Relations& relations = commander.battle.State<Relations>();
  SynRelationship::Data all{.surrenders = {relations.surrendered.begin(), relations.surrendered.end()}};
  // A commander with no changed relations gets an empty entry here, and his client then hears only
  // of surrenders.
  for (const auto& [other, relation] : relations.between.GetOrAdd(commander.id)) {
    ListFor(relation, all.enemies, all.friends, all.neutrals).Add(other);
  }
  commander.Send<SynRelationship>(all);
  TellGangRelations(commander);
}

void SetOneWay(Battle& battle, int64_t self, int64_t other, Relation::Kind relation) {
  RelationChange::Data change;
  // The old relation has to be read before the new one is stored two lines below, or the client
  // would be told to remove `other` from the wrong list.
  ListFor(RelationOfRoles(battle, self, other), change.remenemies, change.remfriends, change.remneutralas).Add(other);
  ListFor(relation, change.addenemies, change.addfriends, change.addneutralas).Add(other);
  battle.State<Relations>().between.GetOrAdd(self).Set(other, relation);
  if (const Commander* commander = battle.FindCommander(self)) commander->Send<RelationChange>(change);
  for (Unit* unit : battle.UnitsOf(other)) {
    if (unit->figures.isHidden) unit->NoteChange();  // friends see it
  }
}

// The owner is looked up at each count, so the ban follows the owner and not the unit.
void LayDownArms(const Unit& unit, Figures& figures) {
  if (unit.battle.State<Relations>().surrendered.Contains(unit.OwnerId())) figures.canAttack = false;
}

const Feature relations = {
    Saved<Relations>("relations"),
    When(CommanderEnters, TellRelations),
    When(FiguresCounted, LayDownArms),
};

}  // namespace

Relation::Kind RelationOf(const Battle& battle, int64_t self, int64_t other) {
  if (self == other) return Relation::Own;
  const int32_t ownKind = KindOfParty(self), otherKind = KindOfParty(other);
  if (ownKind != MapObjId::ROLE && otherKind != MapObjId::ROLE) return Relation::Neutral;
  // Only `other` is checked, so surrender shows one way: the rest see him as surrendered, while he
  // still sees them by the usual rules.
  if (otherKind == MapObjId::ROLE && battle.State<Relations>().surrendered.Contains(other))
    return Relation::Surrendered;
  // At least one side is a role here, so the larger kind is that of the other party. This relies
  // on ROLE being the lowest of the kind numbers handled below.
  switch (std::max(ownKind, otherKind)) {
    case MapObjId::ROLE:
      return RelationOfPlayers(battle, self, other);
    case MapObjId::NPC:
      return ParseRelation(battle.rules.npcRelation);
    case MapObjId::FACTION_NPC:
      return ParseRelation(battle.rules.factionNpcRelation);
    default:
      return Relation::Neutral;
  }
}

void SetRelation(Battle& battle, int64_t one, int64_t other, Relation::Kind relation) {
  SetOneWay(battle, one, other, relation);
  SetOneWay(battle, other, one, relation);
}

void Surrender(Commander& commander) {
  Battle& battle = commander.battle;
  if (battle.IsOver()) return;  // his result stands, and the lobby shows those who gave up no reward that waits
  commander.hasGivenUp = true;
  // Comes before the units are refreshed, since `LayDownArms` reads this set when figures are
  // counted.
  battle.State<Relations>().surrendered.Add(commander.id);
  for (Unit* unit : battle.UnitsOf(commander.id)) {
    if (!unit->IsBuilding() && !unit->IsBeaten()) Halt(*unit);
    unit->Refresh();
  }
  for (const auto& [role, other] : battle.commanders) {
    if (role != commander.id) other.Send<RelationChange>({.addsurrenders = {commander.id}});
  }
}

kxio::Text NameOfParty(Battle& battle, int64_t owner) {
  if (const Commander* commander = battle.FindCommander(owner)) return commander->role.name;
  if (const Alliance* alliance = MapObjId::isPlayerGang(owner) ? FindAlliance(battle.world, owner) : nullptr)
    return alliance->name;
  return owner == VILLAGERS ? "##PARTY_VILLAGERS" : owner == RAIDERS ? "##PARTY_RAIDERS" : "##PARTY_VOLUNTEERS";
}

// Own (0) and Surrendered (4) also become Neutral (3), since those two follow from ids and
// surrender and are not to be set by a number.
Relation::Kind ParseRelation(int32_t number) {
  return number == Relation::Enemy || number == Relation::Friend ? Relation::Kind(number) : Relation::Neutral;
}

// `atoi` stops at the comma, so "1,3" gives 1, which is Enemy. Text that starts with no number
// gives 0 and thus Neutral.
Relation::Kind ParseRelation(const kxio::Text& numbers) { return ParseRelation(std::atoi(numbers.Stored().c_str())); }

}  // namespace server
