// The rank lists of alliances, and of commanders: by battle score, then by level and experience. Computer commanders
// are ranked with the players. Arrows compare with last midnight.

#include <algorithm>

#include "protocol/lobby/ranklist.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/honour.hpp"
#include "server/saved.hpp"

namespace server {

// Who isn't in here, such as a role made since midnight, is shown as new.
struct PlacesAtMidnight {
  kxio::Map<int64_t, int32_t> byRole, byAlliance;
};

namespace {

using namespace kx::lobby::protocol::ranklist;

// Stays in the reply when the role has no place, as for alliances when it belongs to none.
constexpr int32_t UNRANKED = -1;

/// The best first; of equals, the older player.
std::vector<const Role*> RankedCommanders(World& world, const std::vector<Alliance*>& alliances) {
  // Pointers to the roles themselves, not copies: RankRoles recognises the asking role by its
  // address.
  std::vector<const Role*> roles;
  for (const auto& [id, role] : world.roles) roles.push_back(&role);
  for (const Alliance* alliance : alliances) {
    for (const auto& member : alliance->members) {
      // These commanders are gathered through their alliances. The other members are among the
      // world's roles already and would be listed twice.
      if (IsComputer(member.id)) roles.push_back(&CommanderOf(world, member.id));
    }
  }
  // The tuple compares score first, then level, then experience: of two with 500 points, level 9
  // stands before level 8. A stable sort keeps full equals in the order in which they were
  // gathered, so the computer members come after players who equal them.
  std::ranges::stable_sort(roles, std::greater(),
                           [](const Role* role) { return std::tuple(role->battleScore, role->level, role->exp); });
  return roles;
}

void RememberPlaces(World& world) {
  // Empties the map in the world's state and goes on with a reference to it, so yesterday's places
  // don't linger for those who are gone.
  auto& places = world.State<PlacesAtMidnight>().byRole = {};
  // The size before each addition gives the place: the first finds 0 entries and gets place 1.
  for (const Role* role : RankedCommanders(world, FoundedAlliances(world)))
    places.Add(role->id, static_cast<int32_t>(places.size()) + 1);
  auto& others = world.State<PlacesAtMidnight>().byAlliance = {};
  // The map has been emptied by now, so without founded alliances no place is remembered, and
  // whatever is listed that day shows as new.
  if (FoundedAlliances(world).empty()) return;
  for (const Alliance* each : RankedAlliances(world)) others.Add(each->id, static_cast<int32_t>(others.size()) + 1);
}

// A smaller number is the better place: from 5 to 3 is up, from 3 to 5 is down. Null means that no
// place was remembered.
int32_t ChangeOfPlace(const int32_t* before, int32_t place) {
  using Bean = RoleRankListBean;
  return !before ? Bean::NEW : place < *before ? Bean::UP : place > *before ? Bean::DOWN : Bean::STABLE;
}

RoleRankListBean DescribeRanked(const World& world, const Role& role, int32_t place) {
  const Alliance* alliance = AllianceOf(world, role);
  return {.fluctuate = ChangeOfPlace(world.State<PlacesAtMidnight>().byRole.Find(role.id), place),
          .roleId = role.id,
          .roleName = role.name,
          .gangName = alliance ? alliance->name : "--",
          .head = role.headId,
          .rank = place,
          .level = role.level,
          .exp = role.exp,
          .battlescoreLevel = HonourOf(world, role).BattleScoreLevel(),
          .battlescore = role.battleScore,
          .tNumber = role.armyNumber,
          .armyType = role.armyType,
          .armyGrade = role.armyGrade};
}

/// The list ends with the hundredth, but everybody learns his own place.
LobbyRoleRanklistRep::Data RankRoles(Session& session, const LobbyRoleRanklistReq::Data&) {
  constexpr int32_t LISTED = 100;
  LobbyRoleRanklistRep::Data reply{.selfRankPosition = UNRANKED};
  int32_t place = 0;
  for (const Role* role : RankedCommanders(session.world, RankedAlliances(session.world))) {
    // The place is counted in the condition itself, so it goes on beyond the hundredth, and the
    // loop doesn't stop there: somebody who is 250th still learns it.
    if (++place <= LISTED) reply.roleRankListMap.Add(place, DescribeRanked(session.world, *role, place));
    if (role == &session.role) reply.selfRankPosition = place;
  }
  // Described apart from the list, since the role may stand too far down to be in it, and only
  // after the loop, when its place is known.
  reply.selfRankInfo = DescribeRanked(session.world, session.role, reply.selfRankPosition);
  return reply;
}

// The chief is looked up with CommanderOf, as a computer may lead the alliance.
GangRankListBean DescribeRanked(World& world, const Alliance& alliance, int32_t place) {
  const GangFlagBean flag = FlagOf(world, alliance);
  return {.fluctuate = ChangeOfPlace(world.State<PlacesAtMidnight>().byAlliance.Find(alliance.id), place),
          .gangId = alliance.id,
          .gangName = alliance.name,
          .leaderName = CommanderOf(world, alliance.Chief().id).name,
          .curMemberCnt = static_cast<int32_t>(alliance.members.Size()),
          .maxMemberCnt = MemberLimit(alliance),
          .gangLevel = alliance.level,
          .gangExp = alliance.exp,
          .gangAwardLevel = AwardLevelOf(world, alliance),
          .seqId = alliance.number,
          .battlescore = alliance.score,
          .battleScoreLevel = flag.scoreLevel,
          .gangFlagBean = flag,
          .hqBuildLevel = alliance.level,
          .leaderId = alliance.Chief().id};
}

// Unlike the list of commanders, this one isn't cut at a hundred.
LobbyGangRanklistRep::Data RankAlliances(Session& session, const LobbyGangRanklistReq::Data&) {
  LobbyGangRanklistRep::Data reply{.selfGangRankPosition = UNRANKED};
  int32_t place = 0;
  for (const Alliance* alliance : RankedAlliances(session.world)) {
    const GangRankListBean bean = DescribeRanked(session.world, *alliance, ++place);
    reply.gangRankListMap.Add(place, bean);
    // Without an alliance the role has a null pointer here, which equals none of the listed, so
    // its own place stays unranked and its own entry empty.
    if (alliance != AllianceOf(session.world, session.role)) continue;
    reply.selfGangRankPosition = place;
    reply.selfGangRankInfo = bean;
  }
  return reply;
}

const Feature ranks = {
    Saved<PlacesAtMidnight>("placesAtMidnight"),
    When(WorldDayBegins, RememberPlaces),
    On<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(RankRoles),
    On<LobbyGangRanklistReq, LobbyGangRanklistRep>(RankAlliances),
};

}  // namespace
}  // namespace server
