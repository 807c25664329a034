// A member makes one of his cities the alliance's, or a district its miracle. Both keep a stock, and earn their founder
// victory points. They are what they were before once they are given back, abandoned or captured.

#include "server/battle/alliances/centres.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/work/processes.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

/// Of a centre that has become an alliance's.
struct GangSite {
  int64_t founder = 0;
  int32_t formerKind = 0, formerLevel = 1;
};

namespace {

using namespace kx::ls::protocol::gang;

constexpr int32_t GANG_CITY_POINTS = 10, MIRACLE_POINTS = 30;  ///< a minute

/// Puts another centre in the place of one, with its name and stock. Annexes are pulled down; troops in them come out.
/// What was ordered there is given back.
Unit& ReplaceCentre(Unit& centre, int64_t owner, int32_t kind, int32_t level) {
  Battle& battle = centre.battle;
  CancelWaitingJobs(centre);
  for (Unit* building : BuildingsAt(centre)) {
    CancelProcesses(*building);
    for (const MapObjId& troop : building->cargo.Copy()) battle.PutOutside(*battle.Find(troop), building->Place());
  }
  for (Unit* annex : AnnexesOf(centre)) battle.Remove(*annex);  // first: their queues are refunded into its stock
  battle.Remove(centre);
  Unit& made = *battle.Place({.owner = owner,
                              .kind = kind,
                              .place = centre.Place(),
                              .level = level,
                              .centreOf = battle.ground.FindSite(centre.territory)});
  made.seen.name = centre.seen.name;
  made.State<Stock>() = centre.State<Stock>();
  const int64_t protection = BuffSecondsLeft(centre, PROTECTION);
  if (protection != 0 && owner == centre.OwnerId()) AddBuff(made, PROTECTION, static_cast<int32_t>(protection));
  return made;
}

/// Damage stays, so that nothing is repaired by changing hands. The alliance's money there goes to the new owner.
void RestoreCentre(Unit& centre, int64_t owner) {
  const GangSite site = centre.State<GangSite>();
  const double health = double(centre.Strength()) / centre.seen.objAttr.maxHp;
  Unit& restored = ReplaceCentre(centre, owner, site.formerKind, site.formerLevel);
  restored.SetStrength(std::max(1, Whole(restored.seen.objAttr.maxHp * health)));
  auto& goods = restored.State<Stock>().goods;
  const int32_t treasury = Whole(goods.GetOrAdd(Good::MONEY));
  goods.Remove(Good::MONEY);
  Receive(restored, {{Good::MONEY, treasury}});
}

/// It stays its owner's meanwhile, so he can pay to finish the work.
void StartRebuilding(Unit& centre, int32_t process, int32_t kind) {
  const BuildingCost* cost = FindCost(centre.battle, kind, 1);
  if (!cost) throw Refusal(NotPossible);
  if (centre.IsBeaten()) throw Refusal(CentreInRuins);
  if (!centre.processes.IsEmpty()) throw RefusalOfWorkAt(centre);
  Pay(centre, PriceOf(*cost));
  StartProcess(centre, {.kind = process,
                        .duration = static_cast<int64_t>(cost->costTime) * SECOND,
                        .refund = PriceOf(*cost),
                        .subject = kind});
}

Unit& OwnVillage(const Commander& commander, const MapObjId& id) {
  Unit& village = OwnCentre(commander, id);
  if (village.kind.armyType != eArmyType::VillageArea) throw Refusal(GangCode::BadSite);
  return village;
}

/// Why the centre can't become a building of this kind of its owner's alliance.
int32_t CheckDedication(const Commander& owner, const Unit& centre, int32_t kind) {
  if (!GangOf(owner)) return NoAlliance;
  if (&centre == owner.Capital()) return GangCode::CapitalStays;
  const auto isMiracle = [](const Unit* held) { return held->kind.id == Kind::ALLIANCE_WONDER; };
  if (kind == Kind::ALLIANCE_WONDER && std::ranges::any_of(GangCentresOf(owner), isMiracle))
    return GangCode::HasMiracle;
  return Success;
}

void StartDedication(Commander& commander, Unit& centre, int32_t process, int32_t kind) {
  CheckCommand(commander, Right::FoundCity);
  if (const int32_t code = CheckDedication(commander, centre, kind)) throw Refusal(code);
  StartRebuilding(centre, process, kind);
}

/// The price comes back when it can't be done any more.
void CompleteDedication(Unit& centre, const Process& work) {
  const Commander* owner = centre.Owner();
  if (!owner) return;
  if (const int32_t code = CheckDedication(*owner, centre, work.subject)) {
    owner->Explain(CreateGangCityReq::PROTOCOL_TYPE, Code(code));
    return Receive(centre, work.refund);
  }
  const GangSite site{owner->id, centre.kind.id, centre.seen.level};
  Unit& shared = ReplaceCentre(centre, OwnGang(*owner).id, work.subject, 1);
  shared.State<GangSite>() = site;
  WriteGangLog(shared, LogKind::GangFounded,
               {{"city", shared.seen.name}, {"building", shared.kind.name}, {"founder", owner->role.name}});
}

void CompleteStronghold(Unit& village, const Process& work) {
  ReplaceCentre(village, village.OwnerId(), work.subject, 1);
}

CreateGangCityRes::Data FoundGangCity(Commander& commander, const CreateGangCityReq::Data& ask) {
  return {ResultOf([&] {
    Unit& city = OwnCentre(commander, ask.id);
    if (!city.IsCity()) throw Refusal(GangCode::BadSite);
    StartDedication(commander, city, MapObjState::RebuildingToCity, Kind::ALLIANCE_CITY);
  })};
}

CreateGangMiracleRes::Data BuildGangMiracle(Commander& commander, const CreateGangMiracleReq::Data& ask) {
  return {ResultOf([&] {
    StartDedication(commander, OwnVillage(commander, ask.id), MapObjState::MiracleRebuilding, Kind::ALLIANCE_WONDER);
  })};
}

/// Null when he has left the alliance or the battle.
Commander* FounderOf(const Unit& centre) {
  Commander* founder = centre.battle.FindCommander(centre.State<GangSite>().founder);
  return founder && !founder->hasGivenUp && FindGangCentre(*founder, centre.Id()) ? founder : nullptr;
}

void ReturnGangCentre(Commander& commander, const ReturnCityAndMiracleToRoleReq::Data& ask) {
  CheckCommand(commander, Right::FoundCity);
  Unit* centre = FindGangCentre(commander, ask.id);
  if (!centre) throw Refusal(NotYours);
  if (centre->IsBeaten()) throw Refusal(NotAtWork);
  const Commander* founder = FounderOf(*centre);
  RestoreCentre(*centre, founder ? founder->id : commander.id);
}

void AbandonCentre(Commander& commander, const AbandonCityAndMiracleToNpcReq::Data& ask) {
  if (Unit* centre = FindGangCentre(commander, ask.id)) {
    CheckCommand(commander, Right::FoundCity);
    return RestoreCentre(*centre, VILLAGERS);
  }
  Unit& own = OwnCentre(commander, ask.id);
  if (&own == commander.Capital()) throw Refusal(GangCode::CapitalStays);
  const int32_t strength = std::max<int32_t>(1, own.Strength());  // or giving it up would repair it under fire
  Unit& abandoned = ReplaceCentre(own, VILLAGERS, own.kind.id, own.seen.level);
  abandoned.SetStrength(std::min<int32_t>(strength, abandoned.Strength()));
}

/// Who gets it when its alliance has nobody left there: its founder, if he still fights.
int64_t HeirOf(const Unit& centre) {
  const Commander* founder = centre.battle.FindCommander(centre.State<GangSite>().founder);
  return founder && !founder->hasGivenUp ? founder->id : VILLAGERS;
}

/// Its founder, or else the alliance's leader in the battle. Null when it has nobody left there.
Commander* KeeperOf(const Unit& centre) {
  Commander* founder = FounderOf(centre);
  return founder ? founder : LeaderIn(centre.battle, centre.OwnerId());
}

void KeepGangCentres(Battle& battle) {
  battle.ForEachUnit([](Unit& centre) {
    if (!centre.IsCentre() || !centre.FindState<GangSite>()) return;
    if (!IsGangCentre(centre)) return RestoreCentre(centre, centre.OwnerId());
    if (!KeeperOf(centre)) RestoreCentre(centre, HeirOf(centre));
  });
}

void RewardKeepers(Battle& battle) {
  battle.ForEachUnit([](Unit& centre) {
    if (!IsGangCentre(centre) || !centre.FindState<GangSite>() || centre.IsBeaten()) return;
    const int32_t points = centre.kind.id == Kind::ALLIANCE_WONDER ? MIRACLE_POINTS : GANG_CITY_POINTS;
    if (Commander* keeper = KeeperOf(centre))
      Earn(*keeper, {.building = points}, Words("POINTS_FOR_KEEPING", centre.seen.name));
  });
}

const Feature gangCentres = {
    Saved<GangSite>("gangSite"),
    On<CreateGangCityReq, CreateGangCityRes>(FoundGangCity),
    On<CreateGangMiracleReq, CreateGangMiracleRes>(BuildGangMiracle),
    On<ReturnCityAndMiracleToRoleReq>(ReturnGangCentre),
    On<AbandonCityAndMiracleToNpcReq>(AbandonCentre),
    WhenDone(MapObjState::RebuildingToCity, CompleteDedication),
    WhenDone(MapObjState::MiracleRebuilding, CompleteDedication),
    WhenDone(MapObjState::RebuildingToDistrict, CompleteStronghold),
    When(SecondPasses, KeepGangCentres),
    Every(60, RewardKeepers),
};

}  // namespace

Unit& FortifyVillage(Commander& commander, const MapObjId& village) {
  Unit& site = OwnVillage(commander, village);
  StartRebuilding(site, MapObjState::RebuildingToDistrict, Kind::STRONGHOLD);
  return site;
}

}  // namespace server
