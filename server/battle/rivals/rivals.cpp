// Who the computer commanders are, where they begin, and when they take their turns.

#include "server/battle/rivals/rivals.hpp"

#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/lobby/names.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/saved.hpp"

namespace server {

/// Of the world.
struct Rivalry {
  bool isOn = false;
};

/// Of a role. It has no account, and goes from battle to battle.
struct RivalRole {
  bool isRival = false;
};

/// Of a player's commander.
struct Respite {
  int64_t end = 0;  ///< on the battle's clock
};

namespace {

constexpr size_t MOST_RIVALS = 6;
constexpr int64_t RESPITE_TIME = 15 * MINUTE;

void LeadForces(Commander& rival) {
  LeadArmy(rival);
  SupportArmy(rival);
}

/// A rival does one of these in a second, and each rival another, so that no step bears much.
constexpr void (*ROUND[])(Commander&) = {LeadForces, Recruit, LeadForces, RunHomeland, LeadForces, ConductAffairs};
constexpr int64_t SECONDS_OF_A_TURN = 2;

Role& MakeRivalRole(World& world) {
  constexpr int32_t PORTRAITS = 10, HIGHEST_LEVEL = 9, MOST_ARMIES = 97, ARMY_TYPES = 3, GRADES = 4;
  Account none;
  Role& role = world.AddRole(none, InventName(world));
  role.State<RivalRole>().isRival = true;
  role.isNamed = true;
  role.lastLoginTime = world.clock.Now();
  role.headId = "role_icon_" + std::to_string(1 + role.id % PORTRAITS);
  role.level = world.random.Whole(1, HIGHEST_LEVEL);
  role.armyNumber = 1 + static_cast<int32_t>(role.id % MOST_ARMIES);
  role.armyType = 1 + static_cast<int32_t>(role.id % ARMY_TYPES);
  role.armyGrade = 1 + static_cast<int32_t>(role.id % GRADES);
  return role;
}

/// A member of this alliance, or with null of none.
Role& FindRivalRole(Battle& battle, Alliance* alliance) {
  World& world = battle.world;
  for (auto& [id, role] : world.roles) {
    if (IsRivalRole(role) && AllianceOf(world, role) == alliance && !battle.FindCommander(id)) return role;
  }
  Role& role = MakeRivalRole(world);
  if (alliance) AddMember(world, *alliance, role);
  return role;
}

/// Those of a challenge's two sides that a computer leads.
std::vector<Alliance*> ComputerSidesOfDuel(Battle& battle) {
  std::vector<Alliance*> sides;
  for (const auto& [id, leader] : battle.State<BattleSides>().leaders) {
    Alliance* side = FindAlliance(battle.world, id);
    if (side && IsComputer(side->Chief().id)) sides.push_back(side);
  }
  return sides;
}

/// One of a player's side: he came out of the same room, or was called to the same battle.
bool IsComrade(const Commander& commander) {
  const Alliance* alliance = AllianceOf(commander.battle.world, commander.role);
  return IsRival(commander) && std::ranges::any_of(commander.battle.commanders, [&](const auto& entry) {
           const Role& other = entry.second.role;
           return alliance && !IsRivalRole(other) && AllianceOf(commander.battle.world, other) == alliance;
         });
}

/// On a battlefield for alliances, rivals fight for two in which no player is. Elsewhere each fights for himself.
std::vector<Alliance*> ChooseRivalSides(Battle& battle) {
  constexpr size_t SIDES = 2;
  if (!IsForAlliances(battle.rules)) return {nullptr};
  if (IsDuel(battle)) return ComputerSidesOfDuel(battle);
  std::vector<Alliance*> sides = RankedAlliances(battle.world);
  std::erase_if(sides, [&](const Alliance* alliance) {
    const std::vector<Role*> roles = PlayersOf(battle.world, *alliance);
    const size_t others = alliance->members.Size() - roles.size();
    return others + MOST_RIVALS > static_cast<size_t>(MemberLimit(*alliance)) ||
           !std::ranges::all_of(roles, [](const Role* role) { return IsRivalRole(*role); });
  });
  sides.resize(SIDES);
  return sides;
}

/// The first player of the battle; null when computers are among themselves.
const Commander* FirstPlayer(const Battle& battle) {
  const auto found = std::ranges::find_if(battle.commanders, [](auto& entry) { return !IsRival(entry.second); });
  return found == battle.commanders.end() ? nullptr : &found->second;
}

/// The nearest first.
std::vector<const Site*> StartsAround(const Commander& player) {
  std::vector<const Site*> starts;
  for (const Site& site : player.battle.ground.Sites()) {
    if (site.isStart) starts.push_back(&site);
  }
  std::ranges::stable_sort(starts, {}, [&](const Site* site) { return Distance(site->centre, player.view.target); });
  return starts;
}

/// Near the first player, but not next to him. With the other players they take half of the starts at most: the rest is
/// for those who join or begin anew.
std::vector<const Site*> ChooseRivalStarts(const Commander& player) {
  constexpr size_t SPARED = 2;  // his own and its neighbour
  std::vector<const Site*> starts = StartsAround(player);
  if (starts.empty()) return {};
  const size_t most = starts.size() / 2, otherPlayers = player.battle.commanders.size() - 1;
  std::erase_if(starts, [&, own = starts.front()](const Site* site) {
    return site != own && !IsFreeStart(player.battle, *site);
  });
  if (starts.size() <= SPARED || most <= otherPlayers) return {};
  const size_t count = std::min({MOST_RIVALS, most - otherPlayers, starts.size() - SPARED});
  return {starts.begin() + SPARED, starts.begin() + SPARED + count};
}

/// Who has come with a player begins beside him, and leaves him the place that he is looking at.
void SettleComrade(Commander& comrade) {
  const Commander* player = FirstPlayer(comrade.battle);
  if (!player) return Surrender(comrade);
  const std::vector<const Site*> starts = StartsAround(*player);
  for (const Site* start : starts) {
    if (start != starts.front() && SettleAt(comrade, *start)) return;
  }
  Surrender(comrade);
}

/// In the first second, when the player knows where he will begin; in a duel as soon as he is there.
bool AreRivalsDue(const Battle& battle) {
  if (!AreRivalsInvited(battle.world) || !battle.rules.areaSwitch) return false;
  if (!IsDuel(battle)) return battle.Elapsed() / SECOND == 1;
  return std::ranges::none_of(battle.commanders,
                              [](const auto& entry) { return IsRival(entry.second) && !IsComrade(entry.second); });
}

void EnlistRivals(Battle& battle) {
  const Commander* player = FirstPlayer(battle);
  if (!player) return;
  const std::vector<Alliance*> sides = ChooseRivalSides(battle);
  if (sides.empty()) return;
  for (size_t count = 0; const Site* start : ChooseRivalStarts(*player)) {
    if (!IsFreeStart(battle, *start)) continue;
    Role& role = FindRivalRole(battle, sides[count++ % sides.size()]);
    role.lastLoginTime = battle.world.clock.Now();
    SettleAt(battle.Admit(role), *start);
  }
}

void GrantRespite(Commander& commander) { commander.State<Respite>().end = commander.battle.Elapsed() + RESPITE_TIME; }

bool AreRivalsAlone(const Battle& battle) {
  const auto isRival = [](const auto& entry) { return IsRival(entry.second); };
  const auto isPlaying = [](const auto& entry) { return !IsRival(entry.second) && !entry.second.hasGivenUp; };
  return std::ranges::any_of(battle.commanders, isRival) && std::ranges::none_of(battle.commanders, isPlaying);
}

void TakeTurns(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    if (IsRival(commander) && !IsBorn(commander) && !commander.hasGivenUp) SettleComrade(commander);
  }
  if (AreRivalsDue(battle)) EnlistRivals(battle);
  if (AreRivalsAlone(battle)) return EndBattle(battle, EndCause::Empty, nullptr);
  for (auto& [id, commander] : battle.commanders) {
    if (commander.hasGivenUp || battle.IsOver()) continue;
    const int64_t second = battle.Elapsed() / SECOND + id;
    if (!IsRival(commander)) {
      if (!commander.Capital()) GrantRespite(commander);
    } else if (!commander.Capital()) {
      Surrender(commander);  // the free starts are for players
    } else if (second % SECONDS_OF_A_TURN == 0) {
      ROUND[second / SECONDS_OF_A_TURN % std::size(ROUND)](commander);
    }
  }
}

const Feature rivals = {
    Saved<RivalRole>("rivalRole"),
    Saved<Respite>("respite"),
    When(CommanderJoins, GrantRespite),
    When(SecondPasses, TakeTurns),
};

}  // namespace

void InviteRivals(World& world) { world.State<Rivalry>().isOn = true; }
bool AreRivalsInvited(const World& world) { return world.State<Rivalry>().isOn; }

bool IsRivalRole(const Role& role) { return role.FindState<RivalRole>(); }

Role& FindIdleRival(World& world) {
  const auto isFighting = [&](int64_t id) {
    return std::ranges::any_of(
        world.battles, [&](const auto& entry) { return !entry.second->IsOver() && entry.second->FindCommander(id); });
  };
  const auto hasApplied = [&](int64_t id) {
    return std::ranges::any_of(FoundedAlliances(world),
                               [&](Alliance* each) { return each->applications.Contains(id); });
  };
  for (auto& [id, role] : world.roles) {
    if (IsRivalRole(role) && !AllianceOf(world, role) && !hasApplied(id) && !isFighting(id)) return role;
  }
  return MakeRivalRole(world);
}

bool IsRival(const Commander& commander) { return IsRivalRole(commander.role); }

bool IsLesson(const Battle& battle) {
  return battle.setup.missiongoalisOpen != 0 && battle.Elapsed() < battle.LeftTime();
}

bool IsNewcomer(const Commander& commander) {
  const Battle& battle = commander.battle;
  const bool isSpared = IsLesson(battle) || battle.Elapsed() < commander.State<Respite>().end;
  return isSpared && !IsRival(commander) && !commander.hasGivenUp;
}

int32_t PowerOf(const Unit& unit) {
  const auto* row = unit.battle.world.tables.GetConfig<kx::path::TCombatWeaponInfo>().Get(unit.kind.id);
  if (!row || unit.IsBeaten() || !unit.figures.canAttack) return 0;
  return row->armyStrength * (unit.IsBuilding() ? 1 : unit.Count());
}

int32_t PowerOfAll(std::span<Unit* const> units) {
  int32_t power = 0;
  for (const Unit* unit : units) power += PowerOf(*unit);
  return power;
}

float StormingPowerOf(std::span<Unit* const> troops) {
  constexpr float ON_FOOT = 0.5f;
  float power = 0;
  for (const Unit* troop : troops)
    power += static_cast<float>(PowerOf(*troop)) * (troop->kind.armyType == eArmyType::Infantry ? ON_FOOT : 1);
  return power;
}

int32_t PowerOf(const Commander& commander) {
  int32_t power = 0;
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) power += unit->IsBuilding() ? 0 : PowerOf(*unit);
  return power;
}

Unit* FindWorks(const Commander& rival, int32_t kind) {
  std::vector<Unit*> centres = DistrictsOf(*rival.Capital());
  centres.insert(centres.begin(), rival.Capital());
  for (const Unit* centre : centres) {
    for (Unit* annex : AnnexesOf(*centre)) {
      if (annex->kind.id == kind && annex->IsAtWork()) return annex;
    }
  }
  return nullptr;
}

}  // namespace server
