/*
 * Keeps a battle's own record of who belongs to which alliance in step with the lobby's rosters,
 * and answers the battle's questions about membership, rank, leadership and relations.
 * FollowAlliances hands the battle's commanders one by one to FollowAllianceOf, which compares
 * roster with record and, on a difference, logs it, corrects the record, redraws units and tells
 * the clients. GangOf gives an alliance only where roster and record agree, so a change made in
 * the lobby counts here after the next pass. MembersIn, LeaderIn and PositionOf build on GangOf.
 * Record and relations share the saved FieldGangs state.
 */
#include "server/battle/alliances/gangs.hpp"

#include <map>
#include <set>

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/gang.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/saved.hpp"

namespace server {

struct Allegiance {
  int64_t gangId = 0;
  // Kept to compare with the lobby's: a new badge alone is enough to make FollowAllianceOf tell
  // the clients again.
  kxio::Text badge;
  // PositionOf has the last word: LeaderIn may pick somebody who was never appointed, or pass over
  // the one who was.
  int32_t position = Position::Soldier;  ///< as appointed
};

/// The alliances as the battle's clients know them.
struct FieldGangs {
  kxio::Map<int64_t, Allegiance> byRole;                      ///< members only
  kxio::Map<int64_t, kxio::Map<int64_t, int32_t>> relations;  ///< both ways, where they differ from the table's
};

namespace {

using namespace kx::ls::protocol::gang;

/// A chief who has begun to disband his alliance has left it, as far as battles go.
const Alliance* LobbyGangOf(const Commander& commander) {
  const Alliance* alliance = AllianceOf(commander.battle.world, commander.role);
  return alliance && !alliance->disbandTime ? alliance : nullptr;
}

kxio::Text WordFor(Relation::Kind relation) {
  return relation == Relation::Enemy    ? "##WarNews_Relationship_hostile"
         : relation == Relation::Friend ? "##WarNews_Relationship_alliance"
                                        : "##WarNews_Relationship_neutrality";
}

void RetellHiddenUnits(const Battle& battle) {
  // What a client may see of a hidden unit hangs on alliances and relations, which can change
  // while the unit itself doesn't, so it is marked as changed by hand.
  battle.ForEachUnit([](Unit& unit) {
    if (unit.figures.isHidden) unit.NoteChange();  // friends see it
  });
}

/// Their figures have a share of the alliance's refits.
void RedrawUnitsOf(const Battle& battle, int64_t owner) {
  // The owner may be a commander or an alliance, since an alliance owns units under its own id.
  for (Unit* unit : battle.UnitsOf(owner)) {
    ShowGangOn(*unit);
    unit->Refresh();
  }
}

/// Theirs and those of the alliances that were its allies: their troops may stand in each other's cities.
void PartFromAllies(const Commander& leaver, int64_t gangId) {
  Battle& battle = leaver.battle;
  std::map<int64_t, std::vector<int64_t>> allies;  // the members in the battle by alliance
  // FollowAllianceOf has already struck the leaver from the record, so he isn't listed among his
  // own former allies. The alliance he left is, as RelationOfGangs calls equal ids friends.
  for (const auto& [id, other] : battle.commanders) {
    const int64_t ally = GangIdOf(battle, id);
    if (ally != NO_ALLIANCE && RelationOfGangs(battle, gangId, ally) == Relation::Friend) allies[ally].push_back(id);
  }
  // An alliance without members in the battle can still have units there. It gets an entry with an
  // empty list, so that the loop below parts the leaver from the alliance itself.
  if (!battle.UnitsOf(gangId).empty()) allies.try_emplace(gangId);
  for (const auto& [ally, members] : allies) {
    for (const int64_t member : members) PartFromAlly(battle, leaver.id, member);
    PartFromAlly(battle, leaver.id, ally);
  }
}

void FollowAllianceOf(Commander& commander) {
  Battle& battle = commander.battle;
  auto& byRole = battle.State<FieldGangs>().byRole;
  const Alliance* now = LobbyGangOf(commander);
  const Allegiance* known = byRole.Find(commander.id);
  // Copied, because the record behind `known` may be gone by the time PartFromAllies needs the id.
  const int64_t former = known ? known->gangId : NO_ALLIANCE;
  const bool isSame = now ? former == now->id : !known;
  // Ends here for one who was and is without an alliance, and for one with the same alliance and
  // badge. A new badge alone goes on, but writes no log and keeps the position.
  if (isSame && (!now || known->badge == now->badge)) return;

  const auto log = [&](int64_t gangId, LogKind kind) {
    WriteGangLog(battle, gangId, kind, {}, {{"member", commander.role.name}});
  };
  // Logged while `known` still points to the old record, as the lines below overwrite or remove
  // it.
  if (known && !isSame) log(known->gangId, LogKind::GangLeft);
  if (now && !isSame) log(now->id, LogKind::GangJoined);
  kx::client::protocol::NotifyRoleGangChange::Data change{commander.id, NO_ALLIANCE};
  if (now) {
    // Must come before the redrawing, since ShowGangOn finds the alliance through this record. One
    // who comes from elsewhere starts as a soldier, whatever he was before.
    byRole.Set(commander.id, {now->id, now->badge, isSame ? known->position : Position::Soldier});
    change = {commander.id, now->id, now->name, now->badge};
    RedrawUnitsOf(battle, now->id);
  } else {
    byRole.Remove(commander.id);
  }
  RedrawUnitsOf(battle, commander.id);
  RetellHiddenUnits(battle);
  for (const auto& [id, other] : battle.commanders) other.Send<kx::client::protocol::NotifyRoleGangChange>(change);
  TellGangRelations(commander);
  commander.NoteCityChange();  // the alliance's are listed with his own
  if (!now) PartFromAllies(commander, former);
}

const Feature gangs = {
    Saved<FieldGangs>("gangs"),
    When(CommanderJoins, FollowAllianceOf),
    When(SecondPasses, FollowAlliances),
};

}  // namespace

int64_t GangIdOf(const Battle& battle, int64_t owner) {
  // An alliance that owns units answers for itself. For a role the battle's record counts, not the
  // lobby, so the answer stays the same until FollowAllianceOf runs.
  if (MapObjId::isPlayerGang(owner)) return owner;
  const Allegiance* allegiance = battle.State<FieldGangs>().byRole.Find(owner);
  return allegiance ? allegiance->gangId : NO_ALLIANCE;
}

Alliance* GangOf(const Commander& commander) {
  Alliance* alliance = AllianceOf(commander.battle.world, commander.role);
  // Null while lobby and record differ. That covers a chief who is disbanding: the lobby still
  // lists him, but LobbyGangOf doesn't, and so his record is removed.
  return alliance && alliance->id == GangIdOf(commander.battle, commander.id) ? alliance : nullptr;
}

Alliance& OwnGang(const Commander& commander) {
  Alliance* alliance = GangOf(commander);
  if (!alliance) throw Refusal(AllianceCode::NotMember);
  return *alliance;
}

std::vector<Alliance*> GangsIn(Battle& battle) {
  std::map<Alliance*, std::pair<bool, int32_t>> standings;  // whether it still fights, and its points
  std::vector<Alliance*> ranked;
  for (const Commander* commander : Ranking(battle)) {
    Alliance* alliance = GangOf(*commander);
    if (!alliance) continue;
    // Has to be asked before `standings[alliance]` below, which creates the entry.
    if (!standings.contains(alliance)) ranked.push_back(alliance);
    auto& [isFighting, points] = standings[alliance];
    isFighting |= !commander->hasGivenUp;
    points += WinPointsOf(*commander);
  }
  // Pairs compare by their first half, so an alliance that still fights with 50 points stands
  // before one with 300 whose members all gave up. With equal pairs the order of the first pass
  // stays: whose best commander ranks higher comes first.
  std::ranges::stable_sort(ranked, std::greater(), [&](Alliance* alliance) { return standings[alliance]; });
  return ranked;
}

int32_t RankOfGang(Battle& battle, int64_t gangId) {
  const std::vector<Alliance*> ranked = GangsIn(battle);
  const auto found = std::ranges::find(ranked, gangId, &Alliance::id);
  return found == ranked.end() ? 0 : static_cast<int32_t>(found - ranked.begin()) + 1;
}

std::vector<Commander*> MembersIn(Battle& battle, int64_t gangId) {
  std::vector<Commander*> members = Ranking(battle);
  // Erasing keeps the order of Ranking. Members who have given up aren't sorted out here; callers
  // such as LeaderIn look at that themselves.
  std::erase_if(members, [&](const Commander* commander) {
    const Alliance* alliance = GangOf(*commander);
    return !alliance || alliance->id != gangId;
  });
  return members;
}

int32_t WinPointsOfGang(Battle& battle, int64_t gangId) {
  int32_t points = 0;
  for (const Commander* member : MembersIn(battle, gangId)) points += WinPointsOf(*member);
  return points;
}

int32_t CountCitiesOfGang(Battle& battle, int64_t gangId) {
  // The alliance may own units of other kinds, and those don't count as cities.
  const auto isShared = [](const Unit* unit) { return unit->kind.id == Kind::ALLIANCE_CITY; };
  int64_t cities = std::ranges::count_if(battle.UnitsOf(gangId), isShared);
  for (const Commander* member : MembersIn(battle, gangId)) cities += std::ssize(CitiesOf(*member));
  return static_cast<int32_t>(cities);
}

Commander* LeaderIn(Battle& battle, int64_t gangId) {
  const std::vector<Commander*> members = MembersIn(battle, gangId);
  const auto leader = std::ranges::min_element(members, {}, [&](const Commander* member) {
    // The record can be read without a null check, because MembersIn lets nobody through for whom
    // GangOf found none.
    const bool isAppointed = battle.State<FieldGangs>().byRole.Find(member->id)->position == Position::Leader;
    // The smallest tuple wins, and false is smaller than true. So a soldier who still fights comes
    // before an appointed leader who has given up, then the appointed before the others, then the
    // lower duty number, which is the higher duty. The id settles ties, so that the choice doesn't
    // move with the ranking.
    return std::tuple(member->hasGivenUp, !isAppointed, GangOf(*member)->FindMember(member->id)->duty, member->id);
  });
  return leader == members.end() ? nullptr : *leader;
}

int32_t PositionOf(const Commander& commander) {
  const Alliance* alliance = GangOf(commander);
  if (!alliance) return 0;
  if (LeaderIn(commander.battle, alliance->id) == &commander) return Position::Leader;
  // Only the one LeaderIn picks counts as leader. Another whose record says Leader, 1, is raised
  // to 2 and so counts as an adviser, while a soldier's 3 stays 3.
  return std::max<int32_t>(commander.battle.State<FieldGangs>().byRole.Find(commander.id)->position, Position::Adviser);
}

void SetPosition(Commander& member, int32_t position) {
  auto& byRole = member.battle.State<FieldGangs>().byRole;
  // Looked up before anything is written, since the new position could already change the answer.
  // The range of `position` is for the caller to check.
  const Commander* leader = LeaderIn(member.battle, OwnGang(member).id);
  // Otherwise the former leader could still count as appointed beside the new one, and lobby duty
  // would decide between them. If the member is the leader already, the next line puts him back.
  if (position == Position::Leader) byRole.Find(leader->id)->position = Position::Adviser;
  byRole.Find(member.id)->position = position;
}

void CheckCommand(const Commander& commander, Right right) {
  if (commander.battle.IsOver() || commander.hasGivenUp) throw Refusal(NoBattle);
  if (!GangOf(commander)) throw Refusal(NoAlliance);
  // Leader and advisers pass without a look at their lobby rights; a soldier needs the right
  // there.
  if (PositionOf(commander) == Position::Soldier) AllianceWith(commander.battle.world, commander.role, right);
}

Relation::Kind RelationOfGangs(const Battle& battle, int64_t self, int64_t other) {
  // This holds for NO_ALLIANCE paired with itself too, so a caller has to look for that value
  // first.
  if (self == other) return Relation::Friend;
  const auto* own = battle.State<FieldGangs>().relations.Find(self);
  const int32_t* set = own ? own->Find(other) : nullptr;
  return set ? ParseRelation(*set) : ParseRelation(battle.rules.gangRelation);
}

void SetGangRelation(Battle& battle, int64_t one, int64_t other, Relation::Kind relation) {
  // Both directions are stored, as RelationOfGangs reads only the row of the side that asks. Each
  // side also gets its own log entry, which names the other.
  for (const auto& [self, partner] : {std::pair(one, other), std::pair(other, one)}) {
    battle.State<FieldGangs>().relations.GetOrAdd(self).Set(partner, relation);
    WriteGangLog(battle, self, LogKind::GangRelation, {},
                 {{"alliance", NameOfParty(battle, partner)}, {"relation", WordFor(relation)}});
    for (const Commander* member : MembersIn(battle, self))
      member->Send<NotifyGangRelationshipChange>({one, other, relation});
  }
  RetellHiddenUnits(battle);
}

void TellGangRelations(const Commander& commander) {
  SynGangRelationship::Data all{.gangId = GangIdOf(commander.battle, commander.id)};
  // Lists only relations that were set in this battle; those that still follow the battle's rules
  // aren't in it.
  if (const auto* own = commander.battle.State<FieldGangs>().relations.Find(all.gangId)) {
    for (const auto& [other, relation] : *own)
      (relation == Relation::Enemy    ? all.enemies
       : relation == Relation::Friend ? all.friends
                                      : all.neutrals)
          .Add(other);
  }
  commander.Send<SynGangRelationship>(all);
}

void ShowGangOn(Unit& unit) {
  EnterAttr& seen = unit.seen;
  seen.gangId = GangIdOf(unit.battle, unit.OwnerId());
  // Searched by id rather than with GangOf, since the owner may be an alliance and no commander.
  // Without one, name and icon are emptied, which wipes those of a former alliance.
  const Alliance* alliance = seen.gangId == NO_ALLIANCE ? nullptr : FindAlliance(unit.battle.world, seen.gangId);
  seen.gangName = alliance ? alliance->name : kxio::Text();
  seen.gangIcon = alliance ? alliance->badge : kxio::Text();
}

void FollowAlliances(Battle& battle) {
  std::set<int64_t> changed;
  for (auto& [id, commander] : battle.commanders) {
    const int64_t former = GangIdOf(battle, id);
    FollowAllianceOf(commander);
    // Both ends of a move need a new record. One who joins from nowhere adds NO_ALLIANCE as well,
    // for which MembersIn finds nobody.
    if (GangIdOf(battle, id) != former) changed.insert({former, GangIdOf(battle, id)});
  }
  // Sent after the loop, so that a record shows all moves of this pass and goes out once, however
  // many members came or went.
  for (const int64_t gangId : changed) TellGangRecord(battle, gangId);
}

Unit* FindGangCentre(const Commander& commander, const MapObjId& id) {
  Unit* unit = commander.battle.Find(id);
  const Alliance* alliance = GangOf(commander);
  return unit && alliance && IsGangCentre(*unit) && id.owner == alliance->id ? unit : nullptr;
}

std::vector<Unit*> GangCentresOf(const Commander& commander) {
  const Alliance* alliance = GangOf(commander);
  if (!alliance) return {};
  std::vector<Unit*> centres = commander.battle.UnitsOf(alliance->id);
  std::erase_if(centres, [](const Unit* unit) { return !unit->IsCentre(); });
  return centres;
}

std::vector<Unit*> StoringCentresOf(const Commander& commander) {
  std::vector<Unit*> centres = CitiesOf(commander);
  for (Unit* centre : GangCentresOf(commander)) centres.push_back(centre);
  return centres;
}

}  // namespace server
