// A commander's cities with their districts, and the annexes of each centre.

#include "protocol/ls/globallist.hpp"
#include "protocol/ls/processes.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/work/queues.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::globallist;
using kx::ls::protocol::quick::QuickFunction;

/// What processes and queues are called in the lists. The first that fits is shown.
constexpr std::pair<int32_t, int32_t> PROCESS_ACTIVITIES[] = {
    {MapObjState::Buiding, BuildState::Building},
    {MapObjState::Leveluping, BuildState::LevelUping},
    {MapObjState::Destroying, BuildState::Destroying},
    {MapObjState::Pacifying, BuildState::Pacifying},
    {MapObjState::RebuildingToCity, BuildState::Rebuilging},
    {MapObjState::RebuildingToDistrict, BuildState::Rebuilging},
    {MapObjState::MiracleRebuilding, BuildState::RebuildMiracle},
    {MapObjState::Repairing, BuildState::Repairing}};
constexpr std::pair<int32_t, int32_t> QUEUE_ACTIVITIES[] = {{QuickFunction::ArmyForm, BuildState::Formationing},
                                                            {QuickFunction::ArmySupply, BuildState::Supplying},
                                                            {QuickFunction::ArmyAugment, BuildState::Augmenting},
                                                            {QuickFunction::Armament, BuildState::Produceing},
                                                            {QuickFunction::Supplies, BuildState::Produceing}};

// The order of the checks decides what is shown when several fit: a running process, then ruin,
// fight, queue, cargo and product. A ruin under repair is therefore shown as repairing, and a
// fight hides the queues.
BuildState ActivityOfBuilding(const Unit& building) {
  const auto until = [&](const Process& process) {
    // Milliseconds become whole seconds, rounded down: 59900 is shown as 59.
    return BuildShowInfo{BuildShowInfo::Time, int32_t(TimeLeft(building, process) / 1000)};
  };
  for (const auto& [kind, activity] : PROCESS_ACTIVITIES) {
    if (const Process* process = FindProcess(building, kind)) return {activity, until(*process)};
  }
  if (building.IsBeaten()) return {BuildState::WasDestroyed};
  if (building.Is(MapObjState::ATTACK)) return {BuildState::Fighting};
  for (const auto& [kind, activity] : QUEUE_ACTIVITIES) {
    // Takes the last entry, the one after which the queue is empty, and not the one being worked
    // on.
    if (const auto& queue = QueueOf(building, kind); !queue.IsEmpty()) return {activity, until(queue.Last())};
  }
  // Comes before the product, so a building that has units inside shows their number and not its
  // gain.
  if (!building.cargo.IsEmpty()) return {BuildState::Normal, {BuildShowInfo::Loading, int32_t(building.cargo.Size())}};
  if (ProductOf(building)) return {BuildState::Normal, {BuildShowInfo::Gain, Whole(OutputOf(building))}};
  return {BuildState::Normal};
}

/// The lists of both windows begin their rows alike.
template <class Row>
Row DescribeRow(const Unit& building) {
  const EnterAttr& seen = building.seen;
  // Filled by position, so each row type must begin with these six fields in this order.
  Row row{seen.id, building.kind.id, seen.name, seen.level, seen.curpos, seen.objAttr.curState.value};
  row.buildState = ActivityOfBuilding(building);
  // Settled when compiled: rows without `isCapital` skip this block, and those that have it need
  // `isProtected` as well.
  if constexpr (requires { row.isCapital; }) {
    // What belongs to an alliance has no owner here and is no capital.
    row.isCapital = building.Owner() && building.Owner()->Capital() == &building;
    row.isProtected = building.figures.isInvincible;
  }
  return row;
}

/// Each city with its districts, then the districts that have no city, and what the alliance holds.
template <class Area, class Describe>
kxio::List<Area> ListCityAreas(const Commander& commander, Describe describe) {
  // `describe` makes the row of one centre and must fit the `centers` of `Area`. That lets both
  // windows share the grouping and differ in their rows.
  kxio::List<Area> areas;
  for (const Unit* city : CitiesOf(commander)) {
    Area& area = areas.Add({CityListArea::City, {describe(*city)}});
    for (const Unit* district : DistrictsOf(*city)) area.centers.Add(describe(*district));
  }
  Area rest{CityListArea::NoOwner};
  for (const Unit* centre : CentresOf(commander)) {
    // CentresOf also gives the cities and their districts, which the loop above has listed.
    // Without this check they would appear twice.
    if (!centre->IsCity() && !HomeOf(*centre)) rest.centers.Add(describe(*centre));
  }
  Area shared{CityListArea::Gang};
  for (const Unit* centre : GangCentresOf(commander)) shared.centers.Add(describe(*centre));
  // The braces copy both areas, so they have to be complete by now. Empty ones are left out, while
  // a city's area has at least the city itself.
  for (const Area& area : {rest, shared}) {
    if (!area.centers.IsEmpty()) areas.Add(area);
  }
  return areas;
}

// Remains the answer only when no annex counts. The first one at work that has a row replaces it
// even if it adds no free place, so a centre whose queues are full differs from one that has none.
constexpr QueueState NO_QUEUE = {0, 1};

/// The free places of one kind of queue in all annexes that `Table` gives one.
template <class Table>
QueueState AnnexQueuesOf(const Unit& centre, int32_t kind) {
  QueueState sum = NO_QUEUE;
  for (const Unit* annex : AnnexesOf(centre)) {
    const auto* row =
        centre.battle.world.tables.GetConfig<Table>().Get(centre.battle.prototype, annex->kind.id, annex->seen.level);
    // An annex without a row makes nothing of this kind. One that is not at work offers no places,
    // whatever its table says.
    if (!row || !annex->IsAtWork()) continue;
    // 3 places with 1 entry add 2. A queue may be longer than `buildQueue`, as ExtraPlaces can add
    // to it, and such an annex counts as 0 so that it doesn't take away the free places of others.
    sum = {sum.idleNum + std::max<int32_t>(0, row->buildQueue - std::ssize(QueueOf(*annex, kind)))};
  }
  return sum;
}

CityAreaCenter DescribeQueues(const Unit& centre) {
  auto row = DescribeRow<CityAreaCenter>(centre);
  row.buildQueue = {IdleBuildQueuesOf(centre)};
  row.armamentQueue = AnnexQueuesOf<kx::path::TWeaponBuildingProduct>(centre, QuickFunction::Armament);
  row.armyQueue = AnnexQueuesOf<kx::path::TArmyBuildingProduct>(centre, QuickFunction::ArmyForm);
  row.isMaxLevel = centre.seen.level >= centre.kind.maxLevel;
  return row;
}

CityListAreaRes::Data ListCentres(Commander& commander, const CityListAreaReq::Data&) {
  return {ListCityAreas<CityListArea>(commander, DescribeRow<CityListAreaCenter>)};
}

// The same areas as ListCentres gives, but each row also tells the free places of its queues.
BuildCityListRep::Data ListCentresWithQueues(Commander& commander, const BuildCityListReq::Data&) {
  return {ListCityAreas<CityList>(commander, DescribeQueues)};
}

/// Empty for a centre that he has lost since he was told of it.
CityListAnnexeRes::Data ListAnnexRows(Commander& commander, const CityListAnnexeReq::Data& ask) {
  CityListAnnexeRes::Data reply{.id = ask.id};
  // Only an id that the battle doesn't find ends here with an empty list. One that it finds goes
  // on to OwnOrShared, which decides whether he may see it.
  if (!commander.battle.Find(ask.id)) return reply;
  for (const Unit* annex : AnnexesOf(OwnOrShared(commander, ask.id))) reply.builds.Add(DescribeRow<AnnexeInfo>(*annex));
  return reply;
}

const Feature cityLists = {
    On<CityListAreaReq, CityListAreaRes>(ListCentres),
    On<BuildCityListReq, BuildCityListRep>(ListCentresWithQueues),
    On<CityListAnnexeReq, CityListAnnexeRes>(ListAnnexRows),
};

}  // namespace
}  // namespace server
