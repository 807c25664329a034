#include "server/lobby/alliances/rules.hpp"

#include "config/alliance.hpp"
#include "config/role.hpp"
#include "server/codes.hpp"

namespace server {

Alliance& GetAlliance(World& world, int64_t id) {
  Alliance* alliance = FindAlliance(world, id);
  if (!alliance) throw Refusal(AllianceCode::NoSuchAlliance);
  return *alliance;
}

int32_t ExpOfAllianceLevel(const World& world, int32_t level) {
  const auto* row = world.tables.GetConfig<kx::path::TLobbyGangLevel>().levelMap.Find(level);
  return row ? row->exp : 0;
}

int32_t AwardLevelOf(const World& world, const Alliance& alliance) {
  int32_t level = 0;
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangAwardLevel>()) {
    if (row.needGangMoney <= alliance.gold) level = row.level;
  }
  return level;
}

void CheckBadge(const World& world, const kxio::Text& badge, int32_t level) {
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangBadgeEnum>()) {
    if (row.enumName == badge && row.unlockLevel <= level && !row.locked) return;
  }
  throw Refusal(AllianceCode::BadgeLocked);
}

void CheckJoinRule(const World& world, int32_t rule, int32_t leastHonour) {
  const bool isKnown = rule == Alliance::OPEN || rule == Alliance::BY_APPROVAL;
  if (!isKnown || !world.tables.GetConfig<kx::path::TLobbyRoleBattlescoreLevel>().Get(leastHonour)) {
    throw Refusal(AllianceCode::BadSetting);
  }
}

}  // namespace server
