// The rank list of roles: by battle score, then by level and experience. Arrows compare with last midnight.

#include <algorithm>

#include "protocol/lobby/ranklist.hpp"
#include "server/handlers.hpp"
#include "server/lobby/honour.hpp"
#include "server/saved.hpp"

namespace server {

struct PlacesAtMidnight {
  kxio::Map<int64_t, int32_t> byRole;
};

namespace {

using namespace kx::lobby::protocol::ranklist;

constexpr int32_t UNRANKED = -1;

/// The best first; of equals, the older role.
std::vector<const Role*> RankedRoles(const World& world) {
  constexpr size_t PLACES = 100;
  std::vector<const Role*> roles;
  for (const auto& [id, role] : world.roles) roles.push_back(&role);
  std::ranges::stable_sort(roles, std::greater(),
                           [](const Role* role) { return std::tuple(role->battleScore, role->level, role->exp); });
  roles.resize(std::min(roles.size(), PLACES));
  return roles;
}

void RememberPlaces(World& world) {
  auto& places = world.State<PlacesAtMidnight>().byRole = {};
  for (const Role* role : RankedRoles(world)) places.Add(role->id, static_cast<int32_t>(places.size()) + 1);
}

RoleRankListBean DescribeRanked(const World& world, const Role& role, int32_t place) {
  using Bean = RoleRankListBean;
  const int32_t* before = world.State<PlacesAtMidnight>().byRole.Find(role.id);
  return {.fluctuate = !before           ? Bean::NEW
                       : place < *before ? Bean::UP
                       : place > *before ? Bean::DOWN
                                         : Bean::STABLE,
          .roleId = role.id,
          .roleName = role.name,
          .gangName = "--",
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

LobbyRoleRanklistRep::Data RankRoles(Session& session, const LobbyRoleRanklistReq::Data&) {
  LobbyRoleRanklistRep::Data reply{.selfRankPosition = UNRANKED};
  int32_t place = 0;
  for (const Role* role : RankedRoles(session.world)) {
    ++place;
    reply.roleRankListMap.Add(place, DescribeRanked(session.world, *role, place));
    if (role == &session.role) reply.selfRankPosition = place;
  }
  reply.selfRankInfo = DescribeRanked(session.world, session.role, reply.selfRankPosition);
  return reply;
}

/// There are no alliances so far.
LobbyGangRanklistRep::Data RankAlliances(Session&, const LobbyGangRanklistReq::Data&) {
  return {.selfGangRankPosition = UNRANKED};
}

const Feature ranks = {
    Saved<PlacesAtMidnight>("placesAtMidnight"),
    When(WorldDayBegins, RememberPlaces),
    On<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(RankRoles),
    On<LobbyGangRanklistReq, LobbyGangRanklistRep>(RankAlliances),
};

}  // namespace
}  // namespace server
