// The portraits that stand for roles: their own, and those of the officers who serve them.

#include "server/lobby/heads.hpp"

#include "base/text.hpp"
#include "config/officer.hpp"
#include "config/role.hpp"
#include "config/store.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"
#include "server/lobby/achievements.hpp"
#include "server/lobby/officers/officers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::role;

/// Those that the role's VIP level and its achievements have unlocked.
bool IsOwnHead(const World& world, const Role& role, const std::string& head) {
  // The tables list bare numbers: "1|2" unlocks "role_icon_1" and "role_icon_2".
  const auto isIn = [&](const kxio::Text& numbers) {
    const std::vector<std::string> all = base::SplitFilled(numbers.Stored(), "|");
    return std::ranges::any_of(all, [&](const std::string& number) { return head == "role_icon_" + number; });
  };
  const int32_t points = AchievementPointsOf(role);
  // Rows at or below the role's VIP level or points all count, so a role keeps the heads of the
  // lower steps when it rises.
  return std::ranges::any_of(world.tables.GetConfig<kx::path::TVipLevel>(),
                             [&](const auto& row) { return row.level <= role.vip && isIn(row.headicons); }) ||
         std::ranges::any_of(world.tables.GetConfig<kx::path::TLobbyAchievementHead>(),
                             [&](const auto& row) { return row.achievementPoints <= points && isIn(row.headIds); });
}

/// Officers pose for the role that they serve.
kxio::List<kxio::Text> HeadsOfCorps(const World& world, const Role& role) {
  const auto& officers = world.tables.GetConfig<kx::path::TOfficer>().officerMap;
  kxio::List<kxio::Text> heads;
  // Each officer of the corps needs a row in officerMap under its prototypeId, as the icon is read
  // straight from it.
  for (const auto& officer : CorpsOf(world, role)) heads.Add(officers.Find(officer.prototypeId)->icon);
  return heads;
}

// Sends the icons of the role's own officers next to those of all officers in the table. They go
// out as the table has them, without the ending that CheckHead expects on a chosen head.
LobbyRoleOfficerHeadListRep::Data ListHeads(Session& session, const LobbyRoleOfficerHeadListReq::Data&) {
  LobbyRoleOfficerHeadListRep::Data reply{.headList = HeadsOfCorps(session.world, session.role)};
  for (const auto& [id, officer] : session.world.tables.GetConfig<kx::path::TOfficer>().officerMap) {
    reply.allHeadList.Add(officer.icon);
  }
  return reply;
}

void SaveHead(Session& session, const LobbySaveHeadReq::Data& ask) {
  // Throws for a locked head, so the role keeps its former one.
  CheckHead(session.world, session.role, ask.headId);
  session.role.headId = ask.headId;
}

const Feature heads = {
    On<LobbyRoleOfficerHeadListReq, LobbyRoleOfficerHeadListRep>(ListHeads),
    On<LobbySaveHeadReq>(SaveHead),
};

}  // namespace

// Tries the role's own heads first and gathers those of its officers only if none fits. An
// officer's head is his icon with "_b" behind it, so the bare icon is refused. CreateRole calls
// this with a blank role, before the real one exists.
void CheckHead(const World& world, const Role& role, const kxio::Text& head) {
  if (IsOwnHead(world, role, head.Stored())) return;
  const auto isHis = [&](const kxio::Text& officer) { return head.Stored() == officer.Stored() + "_b"; };
  if (std::ranges::none_of(HeadsOfCorps(world, role), isHis)) throw Refusal(HeadLocked);
}

}  // namespace server
