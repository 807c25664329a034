/*
 * Works out how far missions have come and what they pay, in the lobby and in battle. ProgressOf
 * splits a mission into its three targets and has CountTarget find a number for each: from what
 * the commander holds, if there is one, or else from counted deeds, where TWINS may lead to
 * another deed. Nothing is stored here, so callers must remember themselves what was finished or
 * submitted.
 */
#include "server/missions/missions.hpp"

#include "config/kinds.hpp"
#include "config/mission_targets.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/missions/battle_deeds.hpp"

namespace server {
namespace {

using kx::path::CombatArmyType;

// What the two numbers mean depends on the kind. With first 7 and second 3 the subject is 7; with
// first 7 and second 0 it is 0, so that deeds on any subject count.
struct Target {
  Deed kind;
  int32_t first, second;

  Target(int32_t kind, int32_t first, int32_t second) : kind(Deed{kind}), first(first), second(second) {}
  /// What it is about; 0 for anything.
  int32_t Subject() const { return second != 0 ? first : 0; }
  // A kind not above None asks for 0, which ProgressOf takes as reached, so a mission may have
  // fewer than three targets.
  int32_t Goal() const {
    return kind > Deed::None ? kx::path::TargetCount(static_cast<int32_t>(kind), first, second) : 0;
  }
};

std::array<Target, 3> TargetsOf(const Mission& row) {
  return {{{row.tOne, row.tOnePOne, row.tOnePTwo},
           {row.tTwo, row.tTwoPOne, row.tTwoPTwo},
           {row.tThree, row.tThreePOne, row.tThreePTwo}}};
}

/// A kind of target that is counted by the deeds of another.
struct Twin {
  Deed kind;
  Deed deed;
  int32_t CombatArmyType::*about = nullptr;  ///< its subject is this of the deed's weapon, not the weapon itself
  bool isShared = false;                     ///< the deeds of allies count, too
};

// Kinds without an entry are counted by their own deed. In battle CountHoldings is asked first, so
// an entry for a kind that it answers works only without a commander.
constexpr Twin TWINS[] = {
    {Deed::KillWeaponId, Deed::KillArmy},
    {Deed::KillArmySpecify, Deed::KillArmy},
    {Deed::KillArmyType, Deed::KillArmy, &CombatArmyType::id},
    {Deed::KillArmyGroup, Deed::KillArmy, &CombatArmyType::armyGroup},
    {Deed::LostWeaponId, Deed::LostArmy},
    {Deed::LostArmyType, Deed::LostArmy, &CombatArmyType::id},
    {Deed::LostArmyGroup, Deed::LostArmy, &CombatArmyType::armyGroup},
    {Deed::MakeArmamentByArmyType, Deed::MakeArmament, &CombatArmyType::id},
    {Deed::TrainArmyByArmyType, Deed::TrainArmy, &CombatArmyType::id},
    {Deed::SingleBattleTrainArmy, Deed::TrainArmy, &CombatArmyType::defenceType},
    {Deed::DestroySpecifiedBuilding, Deed::DestroyBuilding},
    {Deed::OccupySpecified, Deed::Occupy},
    {Deed::UseSpecifiedPolicy, Deed::UsePolicy},
    {Deed::GangCollect, Deed::Collect, nullptr, true},
    {Deed::GangRebuild, Deed::Rebuild, nullptr, true},
    {Deed::GangArmament, Deed::MakeArmament, nullptr, true},
    {Deed::GangKillArmy, Deed::KillArmy, nullptr, true},
    {Deed::ShareKillArmy, Deed::KillArmy, nullptr, true},
    {Deed::GangDestroySpecifedBuilding, Deed::DestroyBuilding, nullptr, true},
    {Deed::ShareDestroyBuilding, Deed::DestroyBuilding, nullptr, true},
    {Deed::ShareOccupySpecifedBuilding, Deed::Occupy, nullptr, true},
    {Deed::AllMemberProduceServiceArmament, Deed::MakeArmament, &CombatArmyType::serviceType, true},
    {Deed::AllMemberProduceServiceArmy, Deed::TrainArmy, &CombatArmyType::serviceType, true},
};

// Deeds are noted by weapon, so for a type or group the counts of all weapons that belong to it
// are added up: if weapons 101 and 102 have the type asked for, with 4 and 6 deeds, the result is
// 10. Without a commander, as in the lobby, shared deeds are only the role's own.
int64_t CountTwin(const Twin& twin, int32_t subject, const Doer& doer) {
  const auto count = [&](int32_t about) {
    return twin.isShared && doer.commander ? CountAmongAllies(*doer.commander, twin.deed, about)
                                           : doer.countOf(twin.deed, about);
  };
  if (!twin.about || subject == 0) return count(subject);
  int64_t sum = 0;
  for (const auto& [id, weapon] : doer.world.tables._configGameUnit.weapons) {
    const CombatArmyType* type = doer.world.tables._configArmy.armyTypeMap.Find(weapon.armyType);
    if (type && type->*twin.about == subject) sum += count(id);
  }
  return sum;
}

/// Those that stand and are finished. A centre also counts as the ruin that it is after its capture.
template <class Test>
int64_t CountUnits(const Commander& commander, bool withAllies, Test test) {
  int64_t count = 0;
  const auto add = [&](const Unit& unit) {
    count += test(unit) && (unit.IsCentre() || !unit.IsBeaten()) && !unit.Is(MapObjState::Buiding);
  };
  if (!withAllies) {
    for (const Unit* unit : commander.battle.UnitsOf(commander.id)) add(*unit);
    return count;
  }
  commander.battle.ForEachUnit([&](const Unit& unit) {
    if (test(unit) && AreFriends(commander.battle, commander.id, unit.OwnerId())) add(unit);
  });
  return count;
}

/// For the targets that ask what a commander has; none for all others.
std::optional<int64_t> CountHoldings(const Target& target, const Commander& commander) {
  const auto own = [&](auto test) { return CountUnits(commander, false, test); };
  const auto allied = [&](auto test) { return CountUnits(commander, true, test); };
  const auto ofKind = [](int32_t kind) { return [kind](const Unit& unit) { return unit.kind.id == kind; }; };
  // Here `first` is the kind and `second` the lowest level; ArmyLevelUp below has its level in
  // `first`.
  const auto atLevel = [&](const Unit& unit) {
    return unit.kind.id == target.first && unit.seen.level >= target.second;
  };
  const auto isDistrict = [](const Unit& unit) { return unit.IsCentre() && !unit.IsCity(); };
  switch (target.kind) {
    case Deed::RoleLevel:
      return LevelReached(commander);
    case Deed::BattleScore:
      return WinPointsOf(commander);
    case Deed::HaveArmy:
      return CountTroops(commander);
    case Deed::HaveArmyType:
      return own([&](const Unit& unit) { return unit.kind.armyType == target.first; });
    case Deed::HaveArmyNavyAir:  // in the field: who waits inside a base can't be sent anywhere
      return own([&](const Unit& unit) { return unit.kind.id == target.first && !unit.IsInside(); });
    case Deed::HaveSpecifyBuild:
      return own(ofKind(target.first));
    case Deed::GangHaveSpecifyBuild:
      return allied(ofKind(target.first));
    case Deed::BuildingLevelUp:
    case Deed::LevelUpSpecifiedArmy:
    case Deed::HaveLevelBuild:
      return own(atLevel);
    case Deed::GanghaveBuildLevel:
      return allied(atLevel);
    case Deed::ArmyLevelUp:
      return own([&](const Unit& unit) { return !unit.IsBuilding() && unit.seen.level >= target.first; });
    case Deed::HaveCanton:
      return own(isDistrict);
    case Deed::GangHaveCanton:
      return allied(isDistrict);
    case Deed::MissionCityNum:
      return own(ofKind(Kind::CITY));
    case Deed::MissionResourceAreaNum:
      return own(ofKind(Kind::RESOURCE_DISTRICT));
    case Deed::MissionVillageNum:
      return own(ofKind(Kind::VILLAGE));
    case Deed::MissionBusinessCenterNum:
      return own(ofKind(Kind::TRADE_OFFICE));
    case Deed::MissionTurretNum:
      return own(ofKind(Kind::GUN_TOWER));
    case Deed::WaitMinutes:
    case Deed::ProtectDistrict:
    case Deed::ProtectDistrictShare:
    case Deed::ProtectNpc:
    case Deed::ProtectNpcShare:
    case Deed::ProtectMiracle:
      // Whole minutes with a capital: 119 seconds give 1, 120 give 2.
      return commander.State<BattleDeeds>().secondsWithCity / 60;
    default:
      return {};
  }
}

// For DestroyBuilding the larger of two counts is taken, not the sum, so a building that he both
// destroyed and occupied isn't counted twice: 2 destroyed and 3 occupied give 3.
int64_t CountTarget(const Target& target, const Doer& doer) {
  // A holding of 0 is an answer, too, and ends the search; only an empty result goes on to the
  // deeds.
  if (const auto held = doer.commander ? CountHoldings(target, *doer.commander) : std::nullopt) return *held;
  if (target.kind == Deed::RoleLevel) return doer.role.level;
  // Who has captured what somebody else had left in ruins needn't look for another place to destroy.
  if (target.kind == Deed::DestroyBuilding)
    return std::max(doer.countOf(target.kind, target.Subject()), doer.countOf(Deed::Occupy, target.Subject()));
  const Twin* twin = std::ranges::find(TWINS, target.kind, &Twin::kind);
  return twin != std::end(TWINS) ? CountTwin(*twin, target.Subject(), doer)
                                 : doer.countOf(target.kind, target.Subject());
}

}  // namespace

MissionProgress ProgressOf(const Mission& mission, const Doer& doer) {
  MissionProgress progress;
  const auto targets = TargetsOf(mission);
  for (size_t i = 0; i < targets.size(); ++i) {
    const int32_t goal = targets[i].Goal();
    // Cut to the goal while still 64 bits wide, so a count of 5,000,000,000 against a goal of 10
    // becomes 10 and doesn't overflow.
    if (goal > 0) progress.counts[i] = static_cast<int32_t>(std::min<int64_t>(CountTarget(targets[i], doer), goal));
    // isFinished has to start as true, since this can only clear it: a single target short of its
    // goal leaves the mission unfinished.
    progress.isFinished &= progress.counts[i] >= goal;
  }
  return progress;
}

// For missions finished earlier, whose present counts may have fallen again, for instance with
// units lost since.
MissionProgress FullProgress(const Mission& mission) {
  const auto targets = TargetsOf(mission);
  return {{targets[0].Goal(), targets[1].Goal(), targets[2].Goal()}};
}

GoodsCounts RewardOf(const Mission& row) {
  GoodsCounts reward;
  for (const auto& [goods, count] : {std::pair(row.rewardId1, row.rewardNum1),
                                     {row.rewardId2, row.rewardNum2},
                                     {row.rewardId3, row.rewardNum3},
                                     {row.rewardId4, row.rewardNum4}}) {
    // The same goods in two columns add up: 50 and 30 give 80. Goods 0 mark an empty column.
    if (goods != 0) reward.GetOrAdd(goods) += count;
  }
  return reward;
}

// The pointers lead into the world's tables, so callers may filter or reorder the list freely, but
// must not keep it beyond the tables.
std::vector<const Mission*> MissionsWhere(const World& world, const std::function<bool(const Mission&)>& test) {
  std::vector<const Mission*> missions;
  for (const Mission& row : world.tables._configMission) {
    if (test(row)) missions.push_back(&row);
  }
  // Rows with equal sortId keep the table's order, so what callers pick as the first stays the
  // same from call to call.
  std::ranges::stable_sort(missions, {}, &Mission::sortId);
  return missions;
}

}  // namespace server
