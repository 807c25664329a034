// The missions of a battlefield: goals one after the other, and beside them all minor ones and those for newcomers.

#include "base/numbers.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/mission.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/stores/barter.hpp"
#include "server/handlers.hpp"
#include "server/missions/battle_deeds.hpp"
#include "server/missions/guidance.hpp"
#include "server/missions/missions.hpp"
#include "server/missions/next_land.hpp"
#include "server/saved.hpp"

namespace server {

struct BattleMissions {
  kxio::Set<int32_t> finished;  ///< they stay so, whatever is lost afterwards
  kxio::Set<int32_t> submitted;
};

/// What the client was last told of its goal.
struct ToldGoal {
  int32_t id = 0;
  std::array<int32_t, 3> counts{};
  int32_t capital = 0;  ///< from which its place was chosen
};

/// Where the client was last told that missions lead to. A finished one goes on naming the place that it was about.
struct ToldPlaces {
  std::map<int32_t, kx::ls::protocol::mission::ParamBean> byMission;
};

namespace {

using namespace kx::ls::protocol::mission;

constexpr int32_t GOAL = 1, FOR_NEWCOMERS = 3;  // values of `isGoal`

/// Those that the commander is told of: of the goals only the first that is not submitted, and each mission only once
/// the one before it is submitted, whose reward it may take.
std::vector<const Mission*> OpenMissions(const Commander& commander) {
  const World& world = commander.battle.world;
  const auto& submitted = commander.State<BattleMissions>().submitted;
  auto missions = MissionsWhere(world, [&](const Mission& row) { return row.battleId == commander.battle.prototype; });
  bool wantsGoal = world.State<Guidance>().isGiven;
  std::erase_if(missions, [&](const Mission* row) {
    const auto front = base::TryParse<int32_t>(row->frontId.Stored());
    if (front.value_or(0) != 0 && !submitted.Contains(*front)) return true;
    return row->isGoal == GOAL && (submitted.Contains(row->id) || !std::exchange(wantsGoal, false));
  });
  return missions;
}

MissionProgress ProgressIn(const Commander& commander, const Mission& mission) {
  if (commander.State<BattleMissions>().finished.Contains(mission.id)) return FullProgress(mission);
  const auto count = [&](Deed deed, int32_t subject) { return CountInBattle(commander, deed, subject); };
  return ProgressOf(mission, {commander.battle.world, commander.role, count, &commander});
}

/// What a new building brings lies in the stock that it uses: a port needn't belong to the capital. Where the capital
/// has such a building, too, others may have come with captured cities.
Unit* DepotFor(const Commander& commander, const Mission& mission) {
  Unit *capital = commander.Capital(), *elsewhere = nullptr;
  if (Deed{mission.tOne} != Deed::HaveSpecifyBuild) return capital;
  for (Unit* unit : commander.battle.UnitsOf(commander.id)) {
    const Unit* city = unit->kind.id == mission.tOnePOne ? CityOf(*unit) : nullptr;
    if (city && city == capital) return capital;
    if (city) elsewhere = unit;
  }
  return elsewhere ? elsewhere : capital;
}

/// Experience is that of the battle.
void PayMissions(Commander& commander, const std::vector<const Mission*>& missions) {
  GoodsCounts reward;
  for (const Mission* mission : missions) AddGoods(reward, RewardOf(*mission));
  const int32_t experience = CountIn(reward, Good::EXPERIENCE);
  reward.Remove(Good::EXPERIENCE);
  Barter(commander, DepotFor(commander, *missions.front()), {}, reward);
  GainExperience(commander, experience);
  for (const Mission* mission : missions) commander.State<BattleMissions>().submitted.Add(mission->id);
  Count(commander.battle.world, commander.role, Deed::CompleteMissionCount,
        {.amount = std::ssize(missions), .battle = commander.battle.id});
}

/// All that he has reached before its turn is paid as well.
void PayGoalsReached(Commander& commander) {
  while (true) {
    const auto open = OpenMissions(commander);
    const auto goal = std::ranges::find(open, GOAL, &Mission::isGoal);
    if (goal == open.end() || !ProgressIn(commander, **goal).isFinished) return;
    if (ResultOf([&] { PayMissions(commander, {*goal}); }) != Success) return;
    commander.State<BattleMissions>().finished.Add((*goal)->id);
  }
}

/// Whether somebody else has left nothing of it to destroy.
bool IsSpentFor(const Mission& mission, const Unit& unit) {
  return Deed{mission.tOne} == Deed::DestroyBuilding && unit.IsBeaten();
}

/// Where the mission leads him to at home, if anywhere: to the ruin that he got last, or the base where troops wait.
const Unit* FindOwnPlace(const Mission& mission, const Unit& capital) {
  const Unit* place = nullptr;
  for (const Unit* unit : capital.battle.UnitsOf(capital.OwnerId())) {
    if (unit->kind.id != mission.tOnePOne) continue;
    if (Deed{mission.tOne} == Deed::Rebuild && unit->IsBeaten()) place = unit;
    if (Deed{mission.tOne} == Deed::HaveArmyNavyAir && unit->IsInside()) place = capital.battle.Find(unit->carrier);
  }
  return place;
}

/// True once when somebody has taken or destroyed the place that the client was told of, since a centre gets another id
/// with its owner, or when it leads to another one of his own.
bool NoteOtherPlace(Commander& commander, const Mission& mission) {
  auto& places = commander.State<ToldPlaces>().byMission;
  const auto told = places.find(mission.id);
  const Unit* own = told != places.end() && commander.Capital() ? FindOwnPlace(mission, *commander.Capital()) : nullptr;
  if (own) return std::exchange(told->second.mapObjId, own->Id()) != own->Id();
  const bool hadPlace = told != places.end() && told->second.mapObjId != MapObjId{};
  const Unit* place = hadPlace ? commander.battle.Find(told->second.mapObjId) : nullptr;
  if (!hadPlace || (place && !IsSpentFor(mission, *place))) return false;
  told->second.mapObjId = {};
  return true;
}

/// Notes what has been finished since the last time, and has the client ask for it, and for a goal that has come
/// nearer or leads to another place, also since he has begun anew elsewhere. Newcomers' missions are paid at once,
/// except on battlefields for newcomers: there clients have a button that submits them all together.
void Review(Commander& commander) {
  BattleMissions& state = commander.State<BattleMissions>();
  ToldGoal& told = commander.State<ToldGoal>();
  bool hasNews = false, hasNewcomersNews = false;
  int32_t newcomersCount = 0;
  for (const Mission* mission : OpenMissions(commander)) {
    const bool isForNewcomers = mission->isGoal == FOR_NEWCOMERS;
    const MissionProgress progress = ProgressIn(commander, *mission);
    if (mission->id == told.id) {
      hasNews |= std::exchange(told.counts, progress.counts) != progress.counts;
      hasNews |= std::exchange(told.capital, commander.capital) != commander.capital;
      hasNews |= !progress.isFinished && NoteOtherPlace(commander, *mission);
    }
    if (!state.finished.Contains(mission->id) && progress.isFinished) {
      state.finished.Add(mission->id);
      hasNews = true;
      hasNewcomersNews |= isForNewcomers;
    }
    if (!isForNewcomers || !state.finished.Contains(mission->id)) continue;
    ++newcomersCount;
    if (!IsForNewcomers(commander.battle) && !state.submitted.Contains(mission->id) && commander.Capital())
      commander.Try(LogicSubmitMissionReq::PROTOCOL_TYPE, [&] { PayMissions(commander, {mission}); });
  }
  if (hasNews) commander.Send<LogicMissionCanSubmitRep>({});
  if (hasNewcomersNews) commander.Send<LogicNoobMissionNumRep>({newcomersCount});
}

void ReviewAll(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    if (commander.link) Review(commander);
  }
}

/// Nobody comes back to collect the reward of what is done.
void PayLastMissions(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    Review(commander);  // what he has done while he was away, or in the last second
    for (const Mission& mission : battle.world.tables._configMission) {
      const BattleMissions& state = commander.State<BattleMissions>();
      const bool waits = state.finished.Contains(mission.id) && !state.submitted.Contains(mission.id);
      if (waits && mission.isGoal != FOR_NEWCOMERS) ResultOf([&] { PayMissions(commander, {&mission}); });
    }
    PayGoalsReached(commander);
  }
}

kxio::List<LogicMissionData> ListMissions(Commander& commander) {
  Review(commander);
  kxio::List<LogicMissionData> list;
  for (const Mission* mission : OpenMissions(commander)) {
    const bool isSubmitted = commander.State<BattleMissions>().submitted.Contains(mission->id);
    const MissionProgress progress = ProgressIn(commander, *mission);
    list.Add(progress.Describe<LogicMissionData>(mission->id, isSubmitted));
    if (mission->isGoal == GOAL) commander.State<ToldGoal>() = {mission->id, progress.counts, commander.capital};
  }
  return list;
}

/// Whether taking this centre brings the mission nearer.
bool IsPreyOf(const Mission& mission, const Unit& centre) {
  if (IsSpentFor(mission, centre)) return false;
  switch (Deed{mission.tOne}) {
    case Deed::Occupy:
    case Deed::OccupySpecified:
    case Deed::DestroyBuilding:
    case Deed::DestroySpecifiedBuilding:
    case Deed::Rebuild:  // who has lost the ruin again needs another one
      return centre.kind.id == mission.tOnePOne;
    case Deed::MissionVillageNum:
      return centre.kind.id == Kind::VILLAGE;
    case Deed::MissionResourceAreaNum:
      return centre.kind.id == Kind::RESOURCE_DISTRICT;
    case Deed::MissionCityNum:
      return centre.kind.id == Kind::CITY;
    case Deed::BattleScore:
      return true;
    default:
      return false;
  }
}

/// Where there is nothing to march to, it is his capital, which gets no arrow.
ParamBean PlaceOf(const Mission& mission, const Unit& capital) {
  const Unit* place = FindOwnPlace(mission, capital);
  if (!place) place = FindNextLand(*capital.Owner(), [&](const Unit& centre) { return IsPreyOf(mission, centre); });
  if (!place) return {.name = capital.seen.name, .point = capital.Place()};
  return {.name = place->seen.name, .mapObjId = place->Id(), .point = place->Place()};
}

LogicSynMissionDataRep::Data TellMissions(Commander& commander, const LogicSynMissionDataReq::Data&) {
  LogicSynMissionDataRep::Data reply{.curMissionList = ListMissions(commander), .expRate = 1};
  const Unit* capital = commander.Capital();
  // Also of the goals to come: the reply to a submission brings the next one without its places.
  for (const Mission& mission : commander.battle.world.tables._configMission) {
    if (mission.battleId != commander.battle.prototype) continue;
    if (capital && mission.needGuide == 1) {
      auto& told = commander.State<ToldPlaces>().byMission;
      const bool isFinished = commander.State<BattleMissions>().finished.Contains(mission.id);
      if (!isFinished || !told.contains(mission.id)) told[mission.id] = PlaceOf(mission, *capital);
      reply.paramMap.Set(mission.id, {{told[mission.id]}});
    }
    if (mission.isGoal != GOAL || !commander.State<BattleMissions>().submitted.Contains(mission.id)) continue;
    const auto byte = static_cast<size_t>(mission.id) / 8;
    while (reply.mainMissionDoneList.Size() <= byte) reply.mainMissionDoneList.Add(0);
    reply.mainMissionDoneList[byte] |= static_cast<uint8_t>(1 << mission.id % 8);
  }
  return reply;
}

void CheckCanSubmit(const Commander& commander, const Mission& mission) {
  const BattleMissions& state = commander.State<BattleMissions>();
  if (state.submitted.Contains(mission.id)) throw Refusal(MissionSubmitted);
  if (!state.finished.Contains(mission.id)) throw Refusal(MissionUnfinished);
}

LogicSubmitMissionRep::Data SubmitInBattle(Commander& commander, const LogicSubmitMissionReq::Data& ask) {
  Review(commander);
  const Mission* mission = commander.battle.world.tables._configMission.Get(ask.missionId);
  if (!mission || mission->battleId != commander.battle.prototype || mission->isGoal == FOR_NEWCOMERS)
    throw Refusal(NoSuchMission);
  const bool isPaidByTheEnd =
      commander.battle.IsOver() && commander.State<BattleMissions>().submitted.Contains(mission->id);
  if (!isPaidByTheEnd) {
    CheckCanSubmit(commander, *mission);
    PayMissions(commander, {mission});
  }
  return {.missionId = mission->id, .curMainMissionList = ListMissions(commander)};
}

/// That is the end of a training.
Code SubmitAsNewcomer(Commander& commander, const LogicSubmitNoobMissionReq::Data&) {
  Review(commander);
  auto missions = OpenMissions(commander);
  std::erase_if(missions, [](const Mission* mission) { return mission->isGoal != FOR_NEWCOMERS; });
  if (missions.empty() || !IsForNewcomers(commander.battle)) throw Refusal(NoSuchMission);
  for (const Mission* mission : missions) CheckCanSubmit(commander, *mission);
  PayMissions(commander, missions);
  EndBattle(commander.battle, EndCause::Training, &commander);
  return Success;
}

const Feature battleMissions = {
    Saved<BattleMissions>("battleMissions"),
    When(SecondPasses, ReviewAll),
    When(BattleCloses, PayLastMissions),
    On<LogicSynMissionDataReq, LogicSynMissionDataRep>(TellMissions),
    On<LogicSubmitMissionReq, LogicSubmitMissionRep>(SubmitInBattle),
    On<LogicSubmitNoobMissionReq>(SubmitAsNewcomer),
};

}  // namespace
}  // namespace server
