// Computer commanders and their alliances. All about a commander follows from his number, so none of it is saved.

#include "server/lobby/alliances/computers.hpp"

#include <fmt/format.h>

#include "config/alliance.hpp"

namespace server {
namespace {

// The order matters: place 1 is the first name, and a better place means more members, score and
// honours. The length sets LAST_PLACE, so adding a name adds an alliance and also changes the
// place worked out for numbers outside the alliances' own blocks.
const char* const ALLIANCE_NAMES[] = {
    "Ironsides",  "NorthernStar", "DesertRats",   "SeaWolves",   "RedLancers", "Thunderbolt",
    "OldGuard",   "NightOwls",    "Spearhead",    "Highlanders", "BlackCats",  "Vanguard",
    "Mosquitoes", "SteelRain",    "Pathfinders",  "Grenadiers",  "WinterLine", "Corsairs",
    "Bulldogs",   "Trailblazers", "Hussars",      "Nightwatch",  "Sappers",    "Longbows",
    "Avalanche",  "Coastguard",   "Timberwolves", "Dragoons",    "Mavericks",  "Lamplighters",
    "Foxhounds",  "Riverine",     "Stormcrows",   "HomeGuard",   "Greenhorns", "Volunteers"};
/// Players' names have no spaces, so nobody can be taken for one of these.
const char* const SURNAMES[] = {"Adler",  "Baxter", "Conti",  "Dubois", "Eriksen", "Fraser", "Grant",    "Hale",
                                "Ivanov", "Jansen", "Keller", "Lang",   "Moreau",  "Novak",  "Okada",    "Price",
                                "Quinn",  "Rossi",  "Sato",   "Thorne", "Ulrich",  "Varga",  "Walsh",    "Yates",
                                "Zeman",  "Brandt", "Castro", "Doyle",  "Farrow",  "Holm",   "Lindqvist"};
const char* const NOTICES[] = {"Welcome aboard. Give your materials every day, and we all grow.",
                               "Nobody fights alone here. Call, and we come.",
                               "New faces are always welcome. Don't forget your chests."};

// Computers' ids are this base plus their number, so the number comes back by subtraction and
// IsComputer needs no more than a range check.
constexpr int64_t COMPUTERS = int64_t{kx::protocol::common::MapObjId::NPC} << 60;
// Member `order` of the alliance at `place` has the number place * 100 + order: the chief of the
// third is 300, his deputy 301. A computer alliance with more than 100 members would run into the
// next one's numbers.
constexpr int32_t PLACES_PER_ALLIANCE = 100;
constexpr int32_t LAST_PLACE = std::size(ALLIANCE_NAMES);

// Filled by CommanderOf on first use. A map keeps its elements where they are when others are
// added, so the references that CommanderOf has returned stay good.
struct ComputerRoles {
  std::map<int64_t, Role> byId;
};

/// Those of the leading alliances, and the first of each, have seen the most.
Role MakeComputer(const World& world, int64_t id) {
  const auto number = static_cast<int32_t>(id - COMPUTERS);
  // Wraps round so that any number gets a place from 1 to 36: 100 to 199 give 1, 3600 gives 36,
  // 3700 gives 1 again, and 0 to 99 give 36.
  const int32_t place = (number / PLACES_PER_ALLIANCE + LAST_PLACE - 1) % LAST_PLACE + 1;  // of his alliance
  // Low is strong. The chief of the first alliance (number 100) has 1, hence level 10; number 105
  // has 6, hence level 9. From 45 on the level is 1.
  const int32_t standing = place + number % PLACES_PER_ALLIANCE;
  Role role;
  role.id = id;
  // The multipliers only scatter the choices. Number 100 gives 700 % 23 = 10 and 1100 % 31 = 15,
  // so "K. Price". As 23 and 31 have no common factor, a name comes back only after 713 numbers.
  role.name = fmt::format("{:c}. {}", 'A' + number * 7 % 23, SURNAMES[number * 11 % std::size(SURNAMES)]);
  role.isNamed = true;
  role.headId = fmt::format("role_icon_{}", 1 + number * 5 % 6);
  role.level = std::max(1, 10 - standing / 5);
  // At most 96 hundredths of what the level takes, so he never has enough for the next one.
  role.exp = world.ExpOfLevel(role.level) / 100 * (number * 37 % 97);
  role.battleScore = 18'000 / (1 + standing) + number % 37;
  role.armyNumber = 1 + number * 13 % 97;
  role.armyType = 1 + number % 5;
  role.armyGrade = 1 + role.level / 3;
  role.lastLoginTime = world.clock.Now() - (5 + number * 97 % 3000) * MINUTE;
  return role;
}

int32_t DutyByOrder(int32_t order) {
  constexpr int32_t DUTIES[] = {GangDuty::Chief,    GangDuty::DeputyChief, GangDuty::Official,
                                GangDuty::Official, GangDuty::Elite,       GangDuty::Elite};
  return order < std::ssize(DUTIES) ? DUTIES[order] : GangDuty::Member;
}

// Picks among the badges that are unlocked at this level, stepping by place so that neighbours
// tend to differ: with eight to choose from, places 1, 2 and 3 take 5, 2 and 7. Without any the
// badge stays empty.
kxio::Text PickBadge(const World& world, int32_t level, int32_t place) {
  std::vector<kxio::Text> badges;
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyGangBadgeEnum>()) {
    if (row.unlockLevel <= level && !row.locked) badges.push_back(row.enumName);
  }
  return badges.empty() ? kxio::Text() : badges[place * 5 % badges.size()];
}

/// The leading ones are choosy, and the best has no room; most of the others take anybody.
Alliance MakeComputerAlliance(const World& world, int32_t place) {
  constexpr int32_t IN_LEAGUE = 12;
  // The formulas are fitted to places 1 to 36. Level falls from 5 to 1 in steps of seven places,
  // the age from 195 days to 20, and the score from 17100 to 72. A much longer list of names would
  // bring negative scores and founding days in the future.
  Alliance alliance{.name = ALLIANCE_NAMES[place - 1],
                    .notice = NOTICES[place % std::size(NOTICES)],
                    .foundTime = world.clock.Now() - (200 - place * 5) * DAY,
                    .rule = place % 3 == 0 ? Alliance::BY_APPROVAL : Alliance::OPEN,
                    .leastHonour = std::max(0, 5 - place),
                    .level = std::max(1, 5 - place / 7),
                    .exp = place * 37 % 400,
                    .score = 36'000 / (1 + place) - 900};
  alliance.badge = PickBadge(world, alliance.level, place);
  alliance.honours = {.battles = 80 - place * 2,
                      .firsts = 40 / place,
                      .seconds = 30 / (place + 1),
                      .thirds = 24 / (place + 2),
                      .conquests = 20 / place};
  if (place <= IN_LEAGUE) {
    AllianceHonours& honours = alliance.honours;
    honours.leagues = 1;
    honours.leaguesWon = place == 1;
    honours.leaguesInTopSix = place <= 6;
    honours.lastPlace = honours.bestPlace = place;
  }
  // The first alliance is filled to its limit; the others shrink from 21 members at place 2 to 4
  // at place 36.
  const int32_t size = place == 1 ? MemberLimit(alliance) : 22 - place / 2;
  for (int32_t order = 0; order < size; ++order) {
    alliance.members.Add({.id = ComputerId(place * PLACES_PER_ALLIANCE + order),
                          .duty = DutyByOrder(order),
                          .contribution = alliance.level * 2400 / (2 + order)});
  }
  return alliance;
}

}  // namespace

int64_t ComputerId(int32_t number) { return COMPUTERS + number; }
bool IsComputer(int64_t roleId) { return roleId >= COMPUTERS && roleId < ComputerId(2 * FREE_COMPUTERS); }

// Players come from the world's own roles, while computers are made when they are first asked for
// and kept for later calls, so changes to them last as long as this state does.
Role& CommanderOf(World& world, int64_t roleId) {
  if (!IsComputer(roleId)) return world.GetRole(roleId);
  auto& roles = world.State<ComputerRoles>().byId;
  if (const auto found = roles.find(roleId); found != roles.end()) return found->second;
  Role& role = roles[roleId] = MakeComputer(world, roleId);
  // A fresh computer doesn't know his alliance yet. The member lists do, so his membership is
  // taken from them.
  for (Alliance* alliance : FoundedAlliances(world)) {
    if (alliance->FindMember(roleId)) role.State<Membership>().allianceId = alliance->id;
  }
  return role;
}

std::vector<Alliance> ComputerAlliances(World& world) {
  std::vector<Alliance> alliances;
  for (int32_t place = 1; place <= std::ssize(ALLIANCE_NAMES); ++place) {
    alliances.push_back(MakeComputerAlliance(world, place));
  }
  return alliances;
}

}  // namespace server
