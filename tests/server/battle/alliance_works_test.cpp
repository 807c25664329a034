// Work in an alliance's city: Ada leads, Bo is a plain member, Cy stays outside.

#include "config/kinds.hpp"
#include "config/store.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/processes.hpp"
#include "protocol/ls/supply.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/production/forming.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/transport/lines.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/lobby/store/products.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::gang;
using namespace kx::ls::protocol::globallist;
using namespace kx::ls::protocol::mission;
using namespace kx::ls::protocol::quick;

// Takes the last match of the walk. An alliance's centre has no commander as its owner either, so
// it has to be ruled out by itself. As the place gets an owner here, a further call finds another
// one, and throws once none is left.
Unit& TakeFromComputer(Commander& commander, int32_t kind) {
  Unit* centre = nullptr;
  commander.battle.ForEachUnit([&](Unit& unit) {
    if (unit.kind.id == kind && !unit.Owner() && !IsGangCentre(unit)) centre = &unit;
  });
  if (!centre) throw std::runtime_error("the computer has no such centre");
  HandOver(*centre, commander.id);
  return *centre;
}

// Takes a place, stocks it for the price, asks for the rebuilding and finishes that at once.
// Request and kind have to fit together, because the kind decides which process is finished: a
// city's or a miracle's. The result is looked up among the alliance's centres, so it is the shared
// place and not the one that was taken.
template <class Request>
Unit& Dedicate(Client& founder, int32_t kind) {
  Unit& centre = TakeFromComputer(founder.commander, kind);
  Receive(centre, {{Good::MONEY, 90'000}, {Good::PEOPLE, 5000}, {Good::STEEL, 50'000}});
  founder.Send<Request>({centre.Id()});
  EXPECT_EQ(founder.Complaint(), Success);
  FinishProcess(centre, kind == Kind::CITY ? MapObjState::RebuildingToCity : MapObjState::MiracleRebuilding);
  return *GangCentresOf(founder.commander).back();
}

// Each test starts with a finished alliance city, the sole centre of the Otters, with Ada as
// leader and Bo as a plain member.
struct GangWorksTest : FieldTest {
  // The city's whole money at the start of a test; the expected sums are reckoned from it.
  static constexpr int32_t TREASURY = 50'000;
  static constexpr int32_t WORKS_LOG = 7;

  // The alliance is made in the world, outside the battle, so FollowAlliances has to carry it over
  // before the leader asks for a city in its name.
  Unit& FoundCity() {
    AddMember(world, FoundAlliance(world, me.commander.role, "Otters", "gang_Badge_1002"), bo.commander.role);
    FollowAlliances(battle);
    Unit& founded = Dedicate<CreateGangCityReq>(me, Kind::CITY);
    Receive(founded, {{Good::MONEY, TREASURY}});
    return founded;
  }
  // Success and refusals come back the same way, as the code that the client is told.
  template <class Request>
  static int32_t Order(Client& client, const typename Request::Data& ask) {
    client.Send<Request>(ask);
    return client.Complaint();
  }
  // The plot is an index into the plots of the city's territory; one that doesn't exist throws.
  int32_t Build(Client& client, int32_t kind, size_t plot) const {
    return Order<CreateCommonBuildingReq>(client, {kind, battle.ground.FindSite(city.territory)->plots.at(plot)});
  }
  // The number of annexes serves as the next free plot, which holds while plots are filled from 0
  // without a gap. With one annex standing, the new one goes to plot 1 and is then found at index
  // 1.
  Unit& Raise(int32_t kind) {
    EXPECT_EQ(Build(me, kind, AnnexesOf(city).size()), Success);
    Unit& annex = *AnnexesOf(city).at(AnnexesOf(city).size() - 1);
    FinishProcess(annex, MapObjState::Buiding);
    return annex;
  }
  int32_t Money() const { return AmountHeld(city, Good::MONEY); }
  kxio::List<Log> LogsOf(Client& client) const {
    return client.Ask<GangLogListReq, GangLogListRes>({city.OwnerId(), WORKS_LOG}).logs;
  }

  // These must stand before city: members are initialised in the order of their declaration, and
  // FoundCity enrols bo.
  Client bo{battle, NewRole("Bo")}, cy{battle, NewRole("Cy")};
  Unit& city = FoundCity();
};

TEST_F(GangWorksTest, OnlyThoseInChargeGiveOrders) {
  Unit& tower = Raise(Kind::ALLIANCE_TOWER);
  tower.SetStrength(1);
  // A level-up under way gives the others something to hasten and to cancel below.
  ASSERT_EQ(Order<UpgradeBuildingReq>(me, {city.Id()}), Success);
  // The same orders are refused for different reasons: Bo belongs to the alliance but has no say,
  // while to Cy the city is a stranger's.
  for (const auto& [client, code] : {std::pair<Client*, int32_t>{&bo, AllianceCode::NoRight}, {&cy, NotYours}}) {
    EXPECT_EQ(Build(*client, Kind::ALLIANCE_TOWER, 1), code);
    EXPECT_EQ(Order<UpgradeBuildingReq>(*client, {tower.Id()}), code);
    EXPECT_EQ(Order<StartRepairReq>(*client, {tower.Id()}), code);
    EXPECT_EQ(Order<StartPacifyReq>(*client, {tower.Id()}), code);
    EXPECT_EQ(Order<DestroyBuildingReq>(*client, {tower.Id()}), code);
    // The process is named by a bit, so the state has to be shifted into place first.
    EXPECT_EQ(
        Order<QuickProgressReq>(*client, {city.Id(), kx::ls::protocol::ProcessToFinish(1 << MapObjState::Leveluping)}),
        code);
    client->Send<CancelProcessReq>({MapObjState::Leveluping, city.Id()});
    // The cancelling is judged by its effect and not by a code: the level-up must still be
    // running.
    EXPECT_TRUE(city.Is(MapObjState::Leveluping));
    client->Complaint();
  }
  EXPECT_EQ((bo.Ask<kx::ls::protocol::build::BuildBuildingListReq, BuildingListRes>({city.Id()}).money), Money());
  // The order that was refused above goes through once he is an adviser, so it was his rank that
  // stood in the way.
  SetPosition(bo.commander, Position::Adviser);
  EXPECT_EQ(Build(bo, Kind::ALLIANCE_TOWER, 1), Success);
}

TEST_F(GangWorksTest, MembersAreToldOfItsStocksBesideTheirOwn) {
  Receive(city, {{Good::STEEL, 7}});
  Pass(1);
  // The shared city comes in the same list as his own cities, so it is looked up by its id.
  const auto& told = bo.Last<kx::ls::protocol::login::SynRoleInfo>().cities;
  const auto* shared = std::ranges::find(told, city.Id(), &kx::ls::protocol::login::CityInfo::id);
  ASSERT_NE(shared, told.end());
  EXPECT_EQ(shared->resMap.At(Good::STEEL).num, AmountHeld(city, Good::STEEL));
  EXPECT_GT(shared->resMap.At(Good::PEOPLE).rate, 0);
  EXPECT_EQ(shared->name, (bo.Ask<CityAndResReq, CityAndResRep>({}).cityList.Last().name)) << "which finds its page";
}

TEST_F(GangWorksTest, TheCityPaysGetsItsRefundsAndEarns) {
  const double own = me.commander.money;
  const int32_t steel = AmountHeld(city, Good::STEEL);
  // An ordinary gun tower has no place in an alliance's city, even for its leader.
  EXPECT_EQ(Build(me, Kind::GUN_TOWER, 0), WrongPlace);
  ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, 0), Success);
  // A tower costs 1200 money and 1200 steel, so 48,800 of the 50,000 is left. The leader's own
  // purse is compared further down and must not have changed.
  EXPECT_EQ(Money(), TREASURY - 1200);
  EXPECT_EQ(AmountHeld(city, Good::STEEL), steel - 1200);
  ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, 1), Success);
  // Two sites are the most that are built at once without a bought queue.
  EXPECT_EQ(Build(me, Kind::ALLIANCE_TOWER, 2), GangQueuesBusy);
  for (const Unit* site : AnnexesOf(city)) me.Send<CancelProcessReq>({MapObjState::Buiding, site->Id()});
  EXPECT_TRUE(AnnexesOf(city).empty());
  // Both towers were cancelled before any time passed, and 2 x 1200 has come back in full.
  EXPECT_EQ(Money(), TREASURY);
  EXPECT_EQ(me.commander.money, own);
  // The city earns about 100 in a minute; the margin of 1 allows for rounding.
  Pass(60);
  EXPECT_NEAR(Money(), TREASURY + 100, 1);
}

TEST_F(GangWorksTest, AnnexesRiseWithTheCityAndAreRepairedRebuiltAndDemolished) {
  Unit& tower = Raise(Kind::ALLIANCE_TOWER);
  EXPECT_EQ(bo.Take<kx::ls::protocol::globallist::InternalAffairsRequestRes>().size(), 1u);
  // An annex belongs to the alliance but isn't one of its centres.
  EXPECT_EQ(GangCentresOf(me.commander), std::vector{&city});
  // The city's level holds the tower's down: the same order is refused now and accepted once the
  // city has level 3.
  EXPECT_EQ(Order<UpgradeBuildingReq>(me, {tower.Id()}), ConditionUnmet);
  city.SetLevel(3);
  ASSERT_EQ(Order<UpgradeBuildingReq>(me, {tower.Id()}), Success);
  me.commander.role.crystal = 1000;
  me.Send<QuickProgressReq>({tower.Id(), kx::ls::protocol::ProcessToFinish(1 << MapObjState::Leveluping)});
  EXPECT_EQ(tower.seen.level, 2);
  EXPECT_LT(me.commander.role.crystal, 1000);

  tower.SetStrength(tower.Strength() - 20);
  ASSERT_EQ(Order<StartRepairReq>(me, {tower.Id()}), Success);
  EXPECT_TRUE(PassUntil([&] { return tower.Strength() == tower.seen.objAttr.maxHp; }));

  // The centre and its annex are both brought down, so that each ruin is shown to rise again by
  // the same order.
  for (Unit* building : BuildingsAt(city)) Beat(*building, nullptr);
  for (Unit* ruin : BuildingsAt(city)) {
    ASSERT_EQ(Order<StartPacifyReq>(me, {ruin->Id()}), Success);
    FinishProcess(*ruin, MapObjState::Pacifying);
    EXPECT_FALSE(ruin->IsBeaten());
  }
  ASSERT_EQ(Order<DestroyBuildingReq>(me, {tower.Id()}), Success);
  // Demolition is a process that takes time, so the annex is still there when the order has been
  // accepted.
  EXPECT_TRUE(PassUntil([&] { return AnnexesOf(city).empty(); }));
}

TEST_F(GangWorksTest, MembersHearOfAllThatIsDoneThere) {
  const MapObjId tower = Raise(Kind::ALLIANCE_TOWER).Id();
  // Empties what Bo has received, lets the leader act and tells whether fresh news of the cities
  // came. The unnamed second parameter is there to name the request: its type can't be deduced
  // from the nested Data.
  const auto isHeard = [&]<class Request>(const typename Request::Data& ask, Request) {
    bo.Take<SynCityList>();
    me.Send<Request>(ask);
    return !bo.Take<SynCityList>().empty();
  };
  me.commander.role.crystal = 1000;
  EXPECT_TRUE(isHeard({tower}, DestroyBuildingReq()));
  // The order of these calls matters: there must be a demolition before one can be cancelled, and
  // the city is given back last because nothing can be done there afterwards.
  EXPECT_TRUE(isHeard({MapObjState::Destroying, tower}, CancelProcessReq())) << "it brings no refund";
  EXPECT_TRUE(isHeard({city.Id(), "Holt"}, BuildingRenamedReq()));
  EXPECT_TRUE(isHeard({city.Id()}, ReturnCityAndMiracleToRoleReq()));
}

TEST_F(GangWorksTest, TheArsenalWorksForTheCitysStock) {
  constexpr int32_t MAUS_STUDY = 11;
  const Unit& arsenal = Raise(Kind::ALLIANCE_ARSENAL);
  // The weapon depends on the alliance's research, which is set directly here instead of being
  // studied.
  OwnGang(me.commander).research.studied = {MAUS_STUDY};
  for (const int32_t goods : {Good::RARE_METAL, Good::RUBBER, Good::OIL}) Receive(city, {{goods, 50'000}});
  Pass(1);
  // The goods and the research are there already, so the refusal is about Bo's position; as an
  // adviser he gives the same order two lines later.
  EXPECT_THROW(OrderWeapons(bo.commander, arsenal.Id(), Kind::MAUS, 1), Refusal);
  SetPosition(bo.commander, Position::Adviser);
  UnlockWeapon(bo.commander, arsenal.Id(), Kind::MAUS);
  const int32_t money = Money();
  OrderWeapons(bo.commander, arsenal.Id(), Kind::MAUS, 1);
  EXPECT_LT(Money(), money);
  bo.commander.role.crystal = 1000;
  bo.Send<QuickQueueAllReq>({arsenal.Id(), {QuickFunction::Armament}});
  // The finished tank lies in the city's stock, not in that of the adviser who ordered it and paid
  // for the haste.
  EXPECT_EQ(AmountHeld(city, Kind::MAUS), 1);
}

TEST_F(GangWorksTest, TheBaseQuartersTroopsAndFormsNone) {
  Unit& barracks = Raise(Kind::ALLIANCE_BARRACKS);
  Receive(city, {{Kind::RIFLEMEN, 20}});
  // The city has the 20 riflemen in stock, so it isn't a lack of them that stops the order.
  EXPECT_THROW(OrderTroop(me.commander, barracks.Id(), Kind::RIFLEMEN, 20), Refusal);
  Unit& troop = Put(Kind::RIFLEMEN, barracks.Place());
  me.Send<EnterReq>({troop.Id(), barracks.Id()});
  ASSERT_TRUE(PassUntil([&] { return troop.IsInside(); }));
  EXPECT_EQ((me.Ask<StockInfoReq, StockInfoRep>({barracks.Id()}).loadList.Size()), 1u);
  // Bo asks about the same base but isn't shown the leader's troop.
  EXPECT_TRUE((bo.Ask<StockInfoReq, StockInfoRep>({barracks.Id()}).loadList.IsEmpty()));
  SendOut(me.commander, barracks.Id(), {troop.Id()});
  EXPECT_FALSE(troop.IsInside());
}

TEST_F(GangWorksTest, ATradeOfficeAddsLines) {
  const int32_t lines = MostLines(me.commander, city);
  Raise(Kind::ALLIANCE_TRADE_OFFICE);
  // Compared with the number before, so that the test depends only on the two lines that the
  // office adds.
  EXPECT_EQ(MostLines(me.commander, city), lines + 2);
}

TEST_F(GangWorksTest, ACityThatIsGivenBackLeavesNoAnnexAndHandsOverItsMoney) {
  Raise(Kind::ALLIANCE_TOWER);
  ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, 1), Success);
  const double own = me.commander.money;
  // Kept now, because the city is about to leave the alliance and its owner's id is needed
  // afterwards.
  const int64_t otters = city.OwnerId();
  me.Send<ReturnCityAndMiracleToRoleReq>({city.Id()});
  EXPECT_TRUE(battle.UnitsOf(otters).empty());
  // The finished tower's 1200 is spent, while the 1200 for the one still being built comes back:
  // 50,000 - 2400 + 1200 = 48,800.
  EXPECT_EQ(me.commander.money, own + TREASURY - 1200);
}

TEST_F(GangWorksTest, WhatWasOrderedInACityThatIsGivenBackIsRefunded) {
  constexpr int32_t MAUS_STUDY = 11, WAITING_QUEUE = 8;
  const MapObjId arsenal = Raise(Kind::ALLIANCE_ARSENAL).Id();
  OwnGang(me.commander).research.studied = {MAUS_STUDY};
  for (const int32_t goods : {Good::RARE_METAL, Good::RUBBER, Good::OIL}) Receive(city, {{goods, 50'000}});
  UnlockWeapon(me.commander, arsenal, Kind::MAUS);
  // With this product a third building can wait while two are in work, so the refund covers
  // running and waiting orders alike.
  Credit(world, me.commander.role, *world.tables.GetConfig<kx::path::TPayPrototype>().Get(WAITING_QUEUE), "order");
  // Read after the unlocking, whose price isn't refunded, and before the first order. Purse and
  // city's money are added up because the city's money goes to the founder with the city.
  const int32_t steel = AmountHeld(city, Good::STEEL), own = Whole(me.commander.money + Money());
  OrderWeapons(me.commander, arsenal, Kind::MAUS, 1);
  // Plot 0 is taken by the arsenal.
  for (size_t plot = 1; plot <= 3; ++plot) ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, plot), Success);
  ASSERT_LT(AmountHeld(city, Good::STEEL), steel);
  me.Send<ReturnCityAndMiracleToRoleReq>({city.Id()});
  EXPECT_EQ(AmountHeld(*CitiesOf(me.commander).back(), Good::STEEL), steel);
  EXPECT_EQ(Whole(me.commander.money), own);
}

TEST_F(GangWorksTest, ACityThatIsBeingSharedDoesntBecomeTheCapitalUnlessThatIsLost) {
  using kx::ls::protocol::bubble::BubbleEvent;
  Unit& port = TakeFromComputer(me.commander, Kind::CITY);
  Receive(port, {{Good::MONEY, 90'000}, {Good::PEOPLE, 5000}, {Good::STEEL, 50'000}});
  ASSERT_EQ(Order<CreateGangCityReq>(me, {port.Id()}), Success);
  me.commander.role.crystal = 100;
  const BubbleEvent move{.type = BubbleEvent::Type_MoveCapital, .id = port.Id(), .state = BubbleEvent::State_Trigger};
  EXPECT_EQ(Order<kx::ls::protocol::bubble::BubbleEventOprateReq>(me, {move}), Busy);
  // The refused move must not have cost him anything.
  EXPECT_EQ(me.commander.role.crystal, 100);
  // With the old capital gone the port takes its place. A capital can't be given to the alliance,
  // so the rebuilding fails at its very end.
  HandOver(Capital(), VILLAGERS);
  FinishProcess(port, MapObjState::RebuildingToCity);
  EXPECT_EQ(me.Complaint(), GangCode::CapitalStays);
  // The price of the rebuilding has been returned, which makes up the 50,000 again.
  EXPECT_EQ(AmountHeld(port, Good::STEEL), 50'000);
}

TEST_F(GangWorksTest, MembersReadOfFoundingAndBuilding) {
  Raise(Kind::ALLIANCE_TOWER);
  const kxio::List<Log> logs = LogsOf(bo);
  ASSERT_EQ(logs.Size(), 2u);
  // The newest entry comes first: the tower, then the founding.
  EXPECT_THAT(logs[0].title.Stored(), testing::HasSubstr("LOG_LINE_GANG_BUILT"));
  EXPECT_THAT(logs[1].title.Stored(), testing::HasSubstr("LOG_LINE_GANG_FOUNDED"));
  EXPECT_TRUE(LogsOf(cy).IsEmpty());
  bo.Send<DelGangRoleLogReq>({city.OwnerId(), {logs[0].id}});
  // Bo's request changes nothing, the leader's removes one entry for everybody.
  EXPECT_EQ(LogsOf(bo).Size(), 2u);
  me.Send<DelGangRoleLogReq>({city.OwnerId(), {logs[0].id}});
  EXPECT_EQ(LogsOf(bo).Size(), 1u);
}

TEST_F(GangWorksTest, MembersReadWhatCameAndWent) {
  constexpr int32_t RESOURCE_LOG = 5, TRANSPORT_LOG = 6, ATTACK_LOG = 9, SYSTEM_LOG = 12;
  const auto linesOn = [&](int32_t tab) {
    return bo.Ask<GangLogListReq, GangLogListRes>({city.OwnerId(), tab}).logs.Size();
  };
  ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, 0), Success);
  Receive(city, {{Good::STEEL, 500}});
  OpenLine(me.commander, city, Capital(), {{Good::STEEL, 100}}, 0);
  // The line takes its time to send the first load, so the tab is read again and again until it
  // shows one.
  ASSERT_TRUE(PassUntil([&] { return linesOn(TRANSPORT_LOG) == 1; }));
  Unit& tank = *battle.Place({cy.commander.id, Kind::STUART, city.Place(), 5});
  UnitHit(tank, city, 3);
  EXPECT_EQ(linesOn(ATTACK_LOG), 1u);
  // One line only, though goods have gone in and out more than once.
  EXPECT_EQ(linesOn(RESOURCE_LOG), 1u);
  EXPECT_EQ(linesOn(SYSTEM_LOG), 2u) << "both have joined";

  me.commander.role.crystal = 100;
  ASSERT_EQ(Order<BuildingRenamedReq>(me, {city.Id(), "Holt"}), Renamed);
  const auto report = bo.Ask<CityAndResReq, CityAndResRep>({});
  ASSERT_EQ(report.gangLogList.Size(), 2u);
  EXPECT_EQ(report.gangLogList[0].template_, 601);
  EXPECT_EQ(report.gangLogList[1].template_, 701);
  // Even after the renaming the entry has to carry the same name as the city list.
  EXPECT_EQ(report.cityList.Last().name, report.gangLogList[1].paramMap[1].value) << "which finds its entries by that";
  EXPECT_TRUE((cy.Ask<CityAndResReq, CityAndResRep>({}).gangLogList.IsEmpty()));
}

TEST_F(GangWorksTest, HomeAffairsShowTheCityAndItsQueuesToMembers) {
  const auto areas = bo.Ask<BuildCityListReq, BuildCityListRep>({}).citys;
  EXPECT_EQ(areas.Last().type, CityListArea::Gang);
  EXPECT_EQ(areas.Last().centers.First().id, city.Id());
  const auto describe = [&] { return bo.Ask<BuildListInfoReq, BuildListInfoRes>({city.Id()}); };
  EXPECT_EQ(describe().gangIsHasQueue, 0);
  for (size_t plot = 0; plot < 2; ++plot) ASSERT_EQ(Build(me, Kind::ALLIANCE_TOWER, plot), Success);
  EXPECT_EQ(Build(me, Kind::ALLIANCE_TOWER, 2), GangQueuesBusy);
  constexpr int32_t WAITING_QUEUE = 8;
  // Bo buys the queue, yet it is the leader's order that may wait below: one member's purchase
  // serves the whole city.
  Credit(world, bo.commander.role, *world.tables.GetConfig<kx::path::TPayPrototype>().Get(WAITING_QUEUE), "order");
  EXPECT_EQ(describe().gangIsHasQueue, 1);
  EXPECT_EQ(Build(me, Kind::ALLIANCE_TOWER, 2), Success);
  EXPECT_EQ(describe().waitQueue.Size(), 1u);
  bo.Send<BuildDelQueueReq>({city.Id(), MapObjState::Buiding, 0});
  EXPECT_EQ(describe().waitQueue.Size(), 1u) << "he has no say there";
  // The end of one building makes room, and the waiting one starts without a new order.
  FinishProcess(*AnnexesOf(city).front(), MapObjState::Buiding);
  EXPECT_TRUE(describe().waitQueue.IsEmpty());
  EXPECT_EQ(AnnexesOf(city).size(), 3u);
}

TEST_F(GangWorksTest, TheCitySuppliesTheTroopsOfMembers) {
  using namespace kx::ls::protocol::supply;
  Receive(city, {{Good::FOOD, 5000}, {Good::FUEL, 5000}, {Good::AMMUNITION, 5000}});
  const MapObjId own = battle.Place({bo.commander.id, Kind::STUART, city.Place(), 5})->Id();
  const MapObjId ally = battle.Place({me.commander.id, Kind::STUART, city.Place(), 5})->Id();
  // An empty ration, so that any supply at all shows as an amount above 0.
  SetRation(*battle.Find(own), Good::FOOD, 0);
  const auto needs = bo.Ask<SupplyListReq, GangSupplyListRes>({city.Id()});
  // Both tanks stand in the city. The list is split from the asker's point of view, so Ada's tank
  // is among Bo's allies.
  EXPECT_EQ(std::pair(needs.myList.Size(), needs.alliesList.Size()), std::pair(1ul, 1ul));
  EXPECT_EQ(needs.myList.First().id, own);
  EXPECT_EQ(needs.alliesList.First().id, ally);
  bo.Send<MultiSupplyReq>({city.Id(), {own}});
  EXPECT_GT(RationOf(*battle.Find(own), Good::FOOD).amount, 0);
  cy.Send<SupplyListReq>({city.Id()});
  EXPECT_EQ(cy.Complaint(), NotYours);
}

TEST_F(GangWorksTest, TheFounderGetsItBackWhenTheAllianceEnds) {
  // Counted while the city is the alliance's, so that its return makes one more.
  const size_t cities = CitiesOf(me.commander).size();
  Dissolve(world, OwnGang(me.commander));
  // The alliance ends in the world; the battle needs a moment to follow.
  Pass(2);
  EXPECT_EQ(CitiesOf(me.commander).size(), cities + 1);
}

TEST_F(GangWorksTest, TheGoalsOfThreeRiversAreReachedTogether) {
  constexpr int32_t THREE_RIVERS = 201;
  Role &chief = NewRole("Di"), &member = NewRole("Ed");
  AddMember(world, FoundAlliance(world, chief, "Crows", "gang_Badge_1002"), member);
  // A battle of its own with a second alliance; the fixture's city plays no part in it.
  Battle& rivers = world.Match(chief, THREE_RIVERS);
  Client di{rivers, chief}, ed{rivers, member};
  // Ed submits each goal, and a goal counts as reached only if the latest reply names it. No reply
  // at all means that it isn't.
  const auto submit = [&](int32_t mission) {
    ed.Take<LogicSubmitMissionRep>();
    ed.Send<LogicSubmitMissionReq>({mission});
    const auto replies = ed.Take<LogicSubmitMissionRep>();
    return !replies.empty() && replies.back().missionId == mission;
  };
  EXPECT_FALSE(submit(20101));
  Dedicate<CreateGangCityReq>(di, Kind::CITY);
  EXPECT_TRUE(submit(20101));
  // Ed takes the fortresses of rounds 0, 2 and 4, Di those of 1 and 3. Neither has five by
  // himself, and the goal is refused before each capture, so it needs all five together.
  for (int held = 0; held < 5; ++held) {
    EXPECT_FALSE(submit(20102));
    TakeFromComputer(held % 2 ? di.commander : ed.commander, Kind::FORTRESS);
  }
  EXPECT_TRUE(submit(20102));
  EXPECT_FALSE(submit(20103));
  Dedicate<CreateGangMiracleReq>(di, Kind::VILLAGE);
  EXPECT_TRUE(submit(20103));
}

}  // namespace
}  // namespace server
