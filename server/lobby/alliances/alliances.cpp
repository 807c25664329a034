/*
 * Keeps the alliances in one map in the world's state and ties roles to them from both ends: the
 * alliance lists its members, and the role's `Membership` holds the alliance's id. `AddMember` and
 * `RemoveMember` change both ends together, and other code relies on the two agreeing. Lookups
 * through `AllAlliances` first fill an empty map with the computers' alliances, while
 * `FoundedAlliances` and `AllianceOf` take the map as it is. `OwnAlliance` and `AllianceWith` turn
 * a missing alliance or right into a refusal.
 */
#include "server/lobby/alliances/alliances.hpp"

#include <algorithm>

#include "config/alliance.hpp"
#include "protocol/lobby/log.hpp"
#include "server/codes.hpp"
#include "server/lobby/alliances/computers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

struct Alliances {
  kxio::Map<int64_t, Alliance> byId;
  // Raised before use, so the first alliance gets 100001. It never goes down, so the number of a
  // dissolved alliance isn't given out again.
  int32_t lastNumber = 100'000;
};

namespace {

using kx::lobby::protocol::log::LobbyLogType;
using kx::protocol::common::MapObjId;

constexpr size_t LONGEST_ALLIANCE_LOG = 100;

/// The computers' alliances come first, when anybody first looks for one.
Alliances& AllAlliances(World& world) {
  Alliances& all = world.State<Alliances>();
  if (all.byId.IsEmpty()) {
    for (Alliance& alliance : ComputerAlliances(world)) {
      alliance.number = ++all.lastNumber;
      // The kind stands in the bits from 60 up and the number below them, so the id can be told
      // from those of other kinds.
      alliance.id = int64_t{MapObjId::GANG} << 60 | alliance.number;
      all.byId.Add(alliance.id, alliance);
    }
  }
  return all;
}

const Feature keptAlliances = {Saved<Alliances>("alliances"), Saved<Membership>("membership")};

}  // namespace

AllianceMember* Alliance::FindMember(int64_t roleId) {
  AllianceMember* found = std::ranges::find(members, roleId, &AllianceMember::id);
  return found == members.end() ? nullptr : found;
}

// The lowest duty number wins. There must be at least one member, since the result is dereferenced
// unchecked.
const AllianceMember& Alliance::Chief() const { return *std::ranges::min_element(members, {}, &AllianceMember::duty); }

std::vector<Alliance*> RankedAlliances(World& world) {
  // Called only to fill an empty map, which `FoundedAlliances` wouldn't do.
  AllAlliances(world);
  std::vector<Alliance*> ranked = FoundedAlliances(world);
  // The score is negated to sort downwards while the number sorts upwards. Of two alliances with
  // 80 points, number 100002 comes before 100003, and both come before one with 50.
  std::ranges::sort(ranked, {}, [](const Alliance* each) { return std::pair(-each->score, each->number); });
  return ranked;
}

std::vector<Alliance*> FoundedAlliances(World& world) {
  std::vector<Alliance*> all;
  for (auto&& [id, alliance] : world.State<Alliances>().byId) all.push_back(&alliance);
  return all;
}

Alliance* FindAlliance(World& world, int64_t id) { return AllAlliances(world).byId.Find(id); }

Alliance* AllianceOf(const World& world, const Role& role) {
  const Membership* membership = role.FindState<Membership>();
  const Alliances* all = world.FindState<Alliances>();
  // Neither lookup creates a state, so asking changes nothing. A `Membership` with id 0 finds no
  // alliance.
  return membership && all ? const_cast<Alliance*>(all->byId.Find(membership->allianceId)) : nullptr;
}

Alliance& OwnAlliance(World& world, const Role& role) {
  Alliance* alliance = AllianceOf(world, role);
  if (!alliance) throw Refusal(AllianceCode::NotMember);
  return *alliance;
}

Alliance& AllianceWith(World& world, const Role& role, Right right) {
  Alliance& alliance = OwnAlliance(world, role);
  if (!HasRight(world, alliance, alliance.FindMember(role.id)->duty, right)) throw Refusal(AllianceCode::NoRight);
  return alliance;
}

bool HasRight(const World& world, const Alliance& alliance, int32_t duty, Right right) {
  const auto id = static_cast<int32_t>(right);
  // An alliance's own set for a duty replaces the table's defaults entirely, so an empty set
  // grants nothing.
  if (const auto* granted = alliance.rightsByDuty.Find(duty)) return granted->Contains(id);
  const auto* row = world.tables.GetConfig<kx::path::TGangPrivilege>().privileges.Find(id);
  const bool* isOpen = row ? row->defaultOpenState.Find(duty) : nullptr;
  // Where the table says nothing about the duty, only the chief has the right.
  return isOpen ? *isOpen : duty == GangDuty::Chief;
}

std::vector<Role*> PlayersOf(World& world, const Alliance& alliance) {
  std::vector<Role*> players;
  for (const AllianceMember& member : alliance.members) {
    if (!IsComputer(member.id)) players.push_back(&world.GetRole(member.id));
  }
  return players;
}

// 25 at level 1, 40 at level 4.
int32_t MemberLimit(const Alliance& alliance) { return 20 + 5 * alliance.level; }

int32_t StrengthOf(World& world, const Alliance& alliance) {
  constexpr int32_t PER_LEVEL = 100;
  int32_t strength = 0;
  for (const AllianceMember& member : alliance.members) {
    const Role& role = CommanderOf(world, member.id);
    strength += role.level * PER_LEVEL + role.battleScore;
  }
  return strength;
}

/// The cloth tells how it did in the last league.
GangFlagBean FlagOf(const World& world, const Alliance& alliance) {
  constexpr int32_t CLOTHS[] = {0, 10021, 10011, 10012, 1002, 1002, 1002};
  // Places 1 to 6 have a cloth, and 0 means no league yet. A place beyond the array gives 0 as
  // well.
  const auto place = static_cast<size_t>(alliance.honours.lastPlace);
  GangFlagBean flag{.gangIcon = alliance.badge, .flagLevel = place < std::size(CLOTHS) ? CLOTHS[place] : 0};
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangBattlescoreLevel>()) {
    // The last row that fits wins, so the rows must come in rising order of score.
    if (row.battlescore <= alliance.score) flag.scoreLevel = row.level;
  }
  return flag;
}

Alliance& FoundAlliance(World& world, Role& chief, const kxio::Text& name, const kxio::Text& badge) {
  Alliances& all = AllAlliances(world);
  const int64_t id = int64_t{MapObjId::GANG} << 60 | ++all.lastNumber;
  all.byId.Add(id, {.id = id, .number = all.lastNumber, .name = name, .badge = badge, .foundTime = world.clock.Now()});
  // Looked up again because the log and the member must go into the stored alliance.
  Alliance& alliance = *all.byId.Find(id);
  WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_FOUNDED", {chief.name.Stored()});
  AddMember(world, alliance, chief);
  return alliance;
}

void AddMember(World& world, Alliance& alliance, Role& role) {
  for (Alliance* other : FoundedAlliances(world)) other->applications.Remove(role.id);
  // The first to join an empty alliance becomes its chief, which is how `FoundAlliance` appoints
  // one.
  alliance.members.Add({.id = role.id, .duty = alliance.members.IsEmpty() ? GangDuty::Chief : GangDuty::Member});
  role.State<Membership>().allianceId = alliance.id;
  WriteLog(world, alliance, LobbyLogType::GangMemberInfo, "GANG_LOG_JOINED", {role.name.Stored()});
  if (IsComputer(role.id)) return;
  Count(world, role, Deed::JoinGang);
  MemberJoined(world, alliance, role);
}

void RemoveMember(World& world, Alliance& alliance, Role& role) {
  alliance.members.RemoveIf([&](const AllianceMember& member) { return member.id == role.id; });
  role.State<Membership>().allianceId = 0;
  // Comes last, so that listeners find the role already gone from both ends.
  if (!IsComputer(role.id)) MemberLeft(world, alliance, role);
}

void Dissolve(World& world, Alliance& alliance) {
  // `PlayersOf` returns a list of its own, so members can be removed while it is walked.
  for (Role* player : PlayersOf(world, alliance)) RemoveMember(world, alliance, *player);
  // Passes a copy of the id, as the original lies inside the entry being removed.
  world.State<Alliances>().byId.Remove(int64_t{alliance.id});
}

void WriteLog(World& world, Alliance& alliance, int32_t type, const std::string& title,
              std::initializer_list<std::string> values) {
  // Makes room by dropping the oldest entry. The ids keep counting from `lastLogId`, so they stay
  // unique when entries go.
  if (alliance.log.Size() >= LONGEST_ALLIANCE_LOG) alliance.log.RemoveAt(0);
  alliance.log.Add({++alliance.lastLogId, type, world.clock.Now(), Words(title), WordsWith(title + "_TEXT", values)});
}

}  // namespace server
