/*
 * Holds the lookups, checks and bookings that the alliances' answers share. The checks return
 * nothing and throw a Refusal, so a caller has to run them before it changes anything. The table
 * lookups don't refuse but fall back to 0. TakeMaterials is the one function here that changes
 * state, and it relies on CheckMaterials having passed.
 */
#include "server/lobby/alliances/rules.hpp"

#include "base/text.hpp"
#include "config/alliance.hpp"
#include "config/kinds.hpp"
#include "config/role.hpp"
#include "protocol/lobby/log.hpp"
#include "server/codes.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"

namespace server {

Alliance& GetAlliance(World& world, int64_t id) {
  Alliance* alliance = FindAlliance(world, id);
  if (!alliance) throw Refusal(AllianceCode::NoSuchAlliance);
  return *alliance;
}

// Capitals don't matter, and spaces around the search are dropped. "12" finds number 12 but not
// 123, unless the name contains it. A search of nothing but spaces becomes empty and so matches
// every name.
bool IsFoundBy(const Alliance& alliance, const kxio::Text& search) {
  const std::string name = base::ToLower(alliance.name.Stored()), wanted = base::ToLower(base::Trim(search.Stored()));
  return name.find(wanted) != name.npos || std::to_string(alliance.number) == wanted;
}

int32_t ExpOfAllianceLevel(const World& world, int32_t level) {
  const auto* row = world.tables.GetConfig<kx::path::TLobbyGangLevel>().levelMap.Find(level);
  return row ? row->exp : 0;
}

int32_t AwardLevelOf(const World& world, const Alliance& alliance) {
  int32_t level = 0;
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangAwardLevel>()) {
    // The last row that the gold reaches wins, so the rows must rise. With level 1 at 100 and
    // level 2 at 500, 300 gold gives 1 and 50 gives 0.
    if (row.needGangMoney <= alliance.gold) level = row.level;
  }
  return level;
}

void CheckMaterials(const Role& role, int32_t materials) {
  if (materials < 1 || materials > role.State<Membership>().materials) throw Refusal(AllianceCode::NotEnoughMaterials);
}

// The giver must be a member of this very alliance, as the member record is used without a check
// for null. The amount isn't checked again either.
void TakeMaterials(World& world, Alliance& alliance, Role& giver, int32_t materials) {
  Grant(world, giver, {{Good::CONTRIBUTION, materials}});
  alliance.FindMember(giver.id)->contribution += materials;
  giver.State<Membership>().materials -= materials;
  WriteLog(world, alliance, kx::lobby::protocol::log::LobbyLogType::GangWarehouseIn, "GANG_LOG_GIVEN",
           {giver.name.Stored(), std::to_string(materials)});
  Count(world, giver, Deed::DonateTimes);
  Count(world, giver, Deed::DonateValue, {.amount = materials});
}

void CheckBadge(const World& world, const kxio::Text& badge, int32_t level) {
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangBadgeEnum>()) {
    if (row.enumName == badge && row.unlockLevel <= level && !row.locked) return;
  }
  throw Refusal(AllianceCode::BadgeLocked);
}

void CheckJoinRule(const World& world, int32_t rule, int32_t leastHonour) {
  const bool isKnown = rule == Alliance::OPEN || rule == Alliance::BY_APPROVAL;
  // The least honour must be a level in the table even when the alliance is open to everyone.
  if (!isKnown || !world.tables.GetConfig<kx::path::TLobbyRoleBattlescoreLevel>().Get(leastHonour)) {
    throw Refusal(AllianceCode::BadSetting);
  }
}

}  // namespace server
