#pragma once

#include <vector>

#include "server/battle/commander.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/lobby/alliances/alliances.hpp"

/// Alliances in a battle. They are the lobby's: who joins or leaves one here does so there, and the other way round.
/// What a battle adds are positions, relations to other alliances, and cities that have the alliance as their owner.
namespace server {

/// Results; the texts stand in assets/texts/field_alliances.txt.
struct GangCode {
  enum : int32_t {
    NotInBattle = 2000,
    NeedsCommander = 2001,
    CapitalStays = 2002,
    BadSite = 2003,
    HasMiracle = 2004,
    NoBooty = 2005,
    ContributedTooLittle = 2006,
    NoPortions = 2007,
    NoRequest = 2008,
    DepotIsShort = 2009,
  };
};

/// A member's duty in one battle.
struct Position {
  enum : int32_t { Leader = 1, Adviser, Soldier };
};

/// The alliance of a role or of an alliance's own units; `NO_ALLIANCE` for all other owners.
int64_t GangIdOf(const Battle& battle, int64_t owner);
/// Null for a commander without one.
Alliance* GangOf(const Commander& commander);
/// Refuses a commander without one.
Alliance& OwnGang(const Commander& commander);

/// Those with members in the battle, the one with most victory points first; last those whose members all gave up.
std::vector<Alliance*> GangsIn(Battle& battle);
/// The place in that, from 1; 0 for one that isn't there.
int32_t RankOfGang(Battle& battle, int64_t gangId);
/// In the order of their ranks.
std::vector<Commander*> MembersIn(Battle& battle, int64_t gangId);
int32_t WinPointsOfGang(Battle& battle, int64_t gangId);
/// Those of its members, and those that they share.
int32_t CountCitiesOfGang(Battle& battle, int64_t gangId);

/// 0 for a commander without an alliance.
int32_t PositionOf(const Commander& commander);
/// The one who was appointed, else the one with the highest duty in the lobby. Null when no member is in the battle.
Commander* LeaderIn(Battle& battle, int64_t gangId);
/// A new leader makes the former one an adviser.
void SetPosition(Commander& member, int32_t position);
/// For what concerns this battle alone: refuses who is neither its leader or an adviser, nor has the right in the
/// lobby.
void CheckCommand(const Commander& commander, Right right);

Relation::Kind RelationOfGangs(const Battle& battle, int64_t self, int64_t other);
/// Tells the members of both.
void SetGangRelation(Battle& battle, int64_t one, int64_t other, Relation::Kind relation);
void TellGangRelations(const Commander& commander);

/// Sends all members its record, as when they ask for it: who looks at it sees who has come, gone or been appointed,
/// and a new notice.
void TellGangRecord(Battle& battle, int64_t gangId);

/// Writes its owner's alliance into a unit's record.
void ShowGangOn(Unit& unit);
/// Brings the battle in step with the lobby's alliances. It does so by itself once a second.
void FollowAlliances(Battle& battle);

/// An alliance's city or miracle; both keep a stock.
inline bool IsGangCentre(const Unit& unit) { return unit.IsCentre() && MapObjId::isPlayerGang(unit.OwnerId()); }
/// A city or miracle of the commander's alliance; null for all else.
Unit* FindGangCentre(const Commander& commander, const MapObjId& id);
std::vector<Unit*> GangCentresOf(const Commander& commander);
/// His cities, then those of his alliance.
std::vector<Unit*> StoringCentresOf(const Commander& commander);

}  // namespace server
