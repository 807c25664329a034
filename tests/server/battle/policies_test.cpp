/*
 * Checks the rules for casting policies, gaining policy points, levelling weapon cards and running
 * research studies, as a player's client meets them. A test sets up units and card levels directly
 * in the battle, then sends requests through the client and compares the reply, the last notice or
 * complaint, and the figures of the units concerned. Time moves when a test passes seconds, so
 * cool-downs, effects and studies are probed just before or after they end. Steps within a test
 * build on one another: points, buffs, relations and finished studies carry over to the lines
 * below.
 */
#include "protocol/ls/policy.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/view.hpp"
#include "protocol/tech_state.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/policies/points.hpp"
#include "server/battle/policies/policy_codes.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/research/research.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/pushes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::policy;
using kx::TechState;

struct PolicyRulesTest : FieldTest {
  static constexpr int32_t LEVY = 2001, REPAIRS = 2002, FORCED_MARCH = 2003, WAR_BONDS = 2004, TRENCHES = 2007,
                           BARRAGE = 2009, PHOTO_FLIGHT = 2012;

  // Sets the level straight in the role's cards, without a purchase or request. Policies that
  // start locked need this before Cast, or the request is refused.
  void Learn(CardKind kind, int32_t id, int32_t level) { SetCardLevel(world, me.commander.role, kind, id, level); }
  // Asks whether the policy could be cast and returns the code without casting it. Policies aimed
  // at a circle take a place, those for a city take its centre's id; the other argument stays at
  // its default.
  int32_t Check(int32_t id, Vector2D place = {}, MapObjId centre = {}) {
    return me.Ask<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>({0, id, place, centre}).usability;
  }
  // Tops up the points first, so that a run of casts in one test can't fail for want of them. A
  // test that counts points sends the request itself instead.
  void Cast(int32_t id, Vector2D place = {}, MapObjId centre = {}) {
    AddPolicyPoints(me.commander, 100);
    me.Send<ApplyPolicyReq>({0, id, place, centre});
    EXPECT_EQ(me.Complaint(), Success) << id;
  }
};

// The circle around At(10) takes in the troop at 0 but not the one at 250, so the first gains a
// fifth in speed and the second keeps its own. The cast costs 6 points.
TEST_F(PolicyRulesTest, ACastCostsPointsCoolsDownAndIsCounted) {
  Unit& troop = Put(Kind::RIFLEMEN, At(0));
  const Unit& far = Put(Kind::RIFLEMEN, At(250));
  const int32_t points = PolicyPointsOf(me.commander);
  const float speed = troop.figures.speed;
  me.Send<ApplyPolicyReq>({0, FORCED_MARCH, At(10)});
  EXPECT_EQ(me.Last<NotifyCurrPolicyPoint>().currPolicyPoint, points - 6);
  EXPECT_EQ(me.Last<SynRoleInfo>().policyInfos.At(FORCED_MARCH).lastUseTime, 300);
  EXPECT_EQ(CountOf(me.commander.role, Deed::UsePolicy, FORCED_MARCH), 1);
  EXPECT_FLOAT_EQ(troop.figures.speed, speed * 1.2f);
  EXPECT_FLOAT_EQ(far.figures.speed, speed);

  // Sent without asking Check first, to show that casting enforces the cool-down by itself. The
  // refused request takes no points: the balance is still 6 below the start.
  me.Send<ApplyPolicyReq>({0, FORCED_MARCH, At(10)});
  EXPECT_EQ(me.Complaint(), PolicyCoolsDown) << "also without a check";
  EXPECT_EQ(PolicyPointsOf(me.commander), points - 6);
  Pass(301);
  EXPECT_EQ(Check(FORCED_MARCH, At(10)), Success);
}

TEST_F(PolicyRulesTest, RefusesWhatCannotBeCast) {
  EXPECT_EQ(Check(PHOTO_FLIGHT, At(0)), CardLocked);
  EXPECT_EQ(Check(2101), CardLocked) << "an alliance's effect";
  // Must come before the riflemen are placed below, since the refusal rests on an empty circle.
  // Once they stand there unhurt, the same spot gives REPAIRS a different refusal.
  EXPECT_EQ(Check(FORCED_MARCH, At(0)), NoTroopsInCircle);
  // NAN compares false with any bound, so a check that merely looks for values below the minimum
  // or above the maximum would let it through.
  EXPECT_EQ(Check(FORCED_MARCH, {NAN, 5}), CircleBeyondMap);
  EXPECT_EQ(Check(LEVY, {}, FindUnit(VILLAGERS, Kind::VILLAGE).Id()), NoCentreForPolicy);
  Put(Kind::RIFLEMEN, At(0));
  EXPECT_EQ(Check(REPAIRS, At(0)), NothingToRepair);
  AddPolicyPoints(me.commander, -1000);
  EXPECT_EQ(Check(WAR_BONDS), TooFewPolicyPoints);
}

TEST_F(PolicyRulesTest, AFreePolicyIsToldWithItsEndAndCanBeCast) {
  // The offers are kept in a local because id and period refer into them; bound to a temporary
  // they would dangle. The test takes the first free policy, and the checks below hold only if
  // that one raises a city's oil.
  const CardOffers offers = OffersFor(world, me.commander.role, CardKind::Policy);
  const auto& [id, period] = *offers.free.begin();
  me.commander.NoteChange();
  const auto told = me.Last<SynRoleInfo>().policyInfos;
  EXPECT_EQ(told.At(id).endTime, period.endTime);
  EXPECT_EQ(told.At(LEVY).endTime, 0);
  EXPECT_EQ(Check(id, {}, Capital().Id()), NothingToRaise) << "oil, of a city without a well";
  Unit& well = *battle.Place({.owner = me.commander.id, .kind = Kind::OIL_WELL, .place = Capital().Place()});
  // Ties the well to the capital by the instance part of its id. With the well in place and tied,
  // the policy finds something to raise; once the well is beaten, it doesn't.
  well.home = Capital().Id().instance;
  EXPECT_EQ(Check(id, {}, Capital().Id()), Success);
  Beat(well, nullptr);
  EXPECT_EQ(Check(id, {}, Capital().Id()), NothingToRaise) << "it lies in ruins";
}

TEST_F(PolicyRulesTest, PoliciesDoWhatTheirCardsSay) {
  Cast(WAR_BONDS);
  EXPECT_FLOAT_EQ(Capital().figures.yield, 1.25f);

  Learn(CardKind::Policy, TRENCHES, 2);
  Cast(TRENCHES, {}, Capital().Id());
  EXPECT_FLOAT_EQ(Capital().figures.defence, 1.5f);

  Cast(LEVY, {}, Capital().Id());
  EXPECT_EQ(FindUnit(me.commander.id, Kind::MILITIA).Count(), 200);

  // Fifty men in the ranks and fifty wounded: REPAIRS moves ten, giving 60 and 40, so the sum of
  // 100 is kept.
  Unit& own = Put(Kind::RIFLEMEN, At(0), Side::Own, 50);
  own.seen.objAttr.woundedNum = 50;
  Cast(REPAIRS, At(0));
  EXPECT_EQ(own.Count(), 60);
  EXPECT_EQ(own.seen.objAttr.woundedNum, 40);

  Learn(CardKind::Policy, BARRAGE, 1);
  // The strike at 10 costs the enemy at 30 twelve of its 100 men, while the player's own troop at
  // 0 keeps the 60 it had after the repairs.
  const Unit& enemy = Put(Kind::RIFLEMEN, At(30), Side::Enemy, 100);
  Cast(BARRAGE, At(10));
  EXPECT_EQ(enemy.Count(), 88);
  EXPECT_EQ(own.Count(), 60);
}

TEST_F(PolicyRulesTest, WhomAStrikeHitsSeesAndHearsOfIt) {
  Client rival(battle, NewRole("Bert"));
  Learn(CardKind::Policy, BARRAGE, 1);
  const Unit& victim = *battle.Place({rival.commander.id, Kind::RIFLEMEN, At(30), 100});
  // Taken before the strike, so that the log entry read afterwards is the one the strike caused.
  rival.Take<UpdateRoleLog>();
  Cast(BARRAGE, At(10));
  EXPECT_EQ(rival.Last<PolicyShowEffectRes>().targetId[0], victim.Id());
  const Log entry = rival.Last<UpdateRoleLog>().log;
  EXPECT_THAT(entry.title.Stored(), testing::HasSubstr("POLICY_BARRAGE"));
  EXPECT_THAT(rival.commander.role.State<Pushes>().kept.Last().content.Stored(), testing::HasSubstr("PUSH_STRUCK"));
}

TEST_F(PolicyRulesTest, AStrikeThatCanHitNoneOfTheBuildingsInSightIsRefused) {
  Client rival(battle, NewRole("Bert"));
  Learn(CardKind::Policy, BARRAGE, 1);
  Unit& city = *rival.commander.Capital();
  // With no relation set and no protection, the strike is allowed; this is the baseline for the
  // refusals below.
  EXPECT_EQ(Check(BARRAGE, city.Place()), Success);
  for (Unit* centre : {&city, &Capital()}) AddBuff(*centre, PROTECTION, 600);
  EXPECT_EQ(Check(BARRAGE, city.Place()), Protected);
  // The protection goes before the relations are tried, so that the next two refusals come from
  // the relation alone.
  RemoveBuff(city, PROTECTION);
  SetRelation(battle, me.commander.id, rival.commander.id, Relation::Neutral);
  EXPECT_EQ(Check(BARRAGE, city.Place()), StrikeAtPeace);
  SetRelation(battle, me.commander.id, rival.commander.id, Relation::Friend);
  EXPECT_EQ(Check(BARRAGE, city.Place()), StrikeAtAlly);
  // The two are still friends here, yet the cast is allowed, because the caster sees no building
  // at that spot that would rule it out.
  EXPECT_EQ(Check(BARRAGE, At(0)), Success) << "into the fog";
}

TEST_F(PolicyRulesTest, ACitysPoliciesReachItsWorksAndSmokeEnds) {
  constexpr int32_t SCRAP_DRIVE = 2005, OIL_RATIONING = 2006, VOLUNTEERS = 2008, SMOKE = 2011;
  for (const int32_t id : {OIL_RATIONING, VOLUNTEERS, SMOKE}) Learn(CardKind::Policy, id, 1);
  // Places a building of the player and ties it to the capital, through which a city's policy
  // reaches it.
  const auto build = [&](int32_t kind, const Vector2D& place) -> Unit& {
    Unit& works = *battle.Place({.owner = me.commander.id, .kind = kind, .place = place});
    works.home = Capital().Id().instance;
    return works;
  };
  const auto& plots = battle.ground.FindSite(Capital().territory)->plots;
  const Unit &steelworks = build(Kind::STEELWORKS, plots.at(4)), &well = build(Kind::OIL_WELL, plots.at(5));
  Cast(SCRAP_DRIVE, {}, Capital().Id());
  EXPECT_FLOAT_EQ(steelworks.figures.yield, 1.25f);
  EXPECT_EQ(well.figures.yield, 1);
  Cast(OIL_RATIONING, {}, Capital().Id());
  EXPECT_FLOAT_EQ(well.figures.yield, 1.25f);
  // Both policies were aimed at the capital, but their gain went to the steelworks and the well;
  // the capital's own yield is untouched.
  EXPECT_EQ(Capital().figures.yield, 1);

  // Empties the city's store of people, so that whatever is held after the cast must come from
  // VOLUNTEERS.
  Pay(Capital(), {{Good::PEOPLE, AmountHeld(Capital(), Good::PEOPLE)}});
  Cast(VOLUNTEERS, {}, Capital().Id());
  EXPECT_GT(AmountHeld(Capital(), Good::PEOPLE), 0);

  const Unit& troop = Put(Kind::RIFLEMEN, At(0));
  Cast(SMOKE, At(0));
  EXPECT_GT(troop.figures.defence, 1);
  Pass(301);
  EXPECT_EQ(troop.figures.defence, 1);
}

TEST_F(PolicyRulesTest, AScoutPlaneIsOnlyLent) {
  Learn(CardKind::Policy, PHOTO_FLIGHT, 1);
  Cast(PHOTO_FLIGHT, At(0));
  // Looked up before another STORCH is placed, so the search can only find the lent one.
  const Unit& plane = FindUnit(me.commander.id, Kind::STORCH);
  EXPECT_GE(plane.seen.objAttr.viewRadius, 199.9f);
  Unit& own = Put(Kind::STORCH, At(20), Side::Own, 1);
  EXPECT_EQ((me.Ask<MergeObjectReq, MergeObjectRes>({{own.Id()}, plane.Id()}).retCode), NotPossible)
      << "his own would leave with it";
  const Unit& base = Put(Kind::AIR_BASE, At(60));
  EXPECT_EQ((me.Ask<EnterReq, EnterRep>({plane.Id(), base.Id()}).code), CannotEnter) << "they could be combined there";
  // Removed so that the counts below concern the lent plane alone. It is still there after 290
  // seconds and gone after 302.
  battle.Remove(own);
  Pass(290);
  EXPECT_EQ(CountTroops(me.commander), 1);
  Pass(12);
  EXPECT_EQ(CountTroops(me.commander), 0);
}

// True claims the points, false only asks about them. A claim that is due brings 4: from 6 below
// the most to 2 below, and the next one stops at the most instead of going 2 over. The time told
// is in milliseconds, 600'000 for the 600 seconds between claims, and 0 once points are due.
TEST_F(PolicyRulesTest, PointsAreClaimedWhenDueAndUpToTheMost) {
  const auto claim = [&] { return me.Ask<ReceivePolicyReq, ReceivePolicyRep>({true}); };
  const int32_t most = MaxPolicyPoints(me.commander);
  AddPolicyPoints(me.commander, -6);
  EXPECT_EQ(claim().policyNum, most - 6);
  Pass(600);
  EXPECT_EQ((me.Ask<ReceivePolicyReq, ReceivePolicyRep>({false}).policyTime), 0);
  EXPECT_EQ(claim().policyNum, most - 2);
  EXPECT_EQ(claim().policyTime, 600'000);
  Pass(600);
  EXPECT_EQ(claim().policyNum, most);
  Pass(600);
  EXPECT_EQ(claim().policyTime, 0) << "they stay due";
  EXPECT_EQ(me.Complaint(), PolicyPointsFull);
}

TEST_F(PolicyRulesTest, PointsAreNotSoldInABattleThatIsOver) {
  AddPolicyPoints(me.commander, -6);
  const int32_t diamonds = me.commander.role.gem = 1000;
  me.Send<CheckPolicyItemReq>({true, Good::ORDERS_1});
  EXPECT_LT(me.commander.role.gem, diamonds);
  battle.End();
  // Read again after the first purchase, which did cost gems, so that the refused one can be shown
  // to cost none.
  const int32_t left = me.commander.role.gem;
  me.Send<CheckPolicyItemReq>({true, Good::ORDERS_1});
  EXPECT_EQ(me.Complaint(), NoBattle);
  EXPECT_EQ(me.commander.role.gem, left);
}

// The units are placed before the card is learnt, so the new level has to reach troops already in
// the field. The tank, whose card wasn't raised, stays at factor 1 and level 1. Four lorries carry
// 100 at first and 110 at level 3, which is 25 and then 27.5 apiece.
TEST_F(PolicyRulesTest, ACardsLevelCountsAtOnceForItsWeapon) {
  const Unit &rifles = Put(Kind::RIFLEMEN, At(0)), &tank = Put(Kind::STUART, At(40));
  Learn(CardKind::Tech, Kind::RIFLEMEN, 3);
  EXPECT_NEAR(rifles.figures.attack, 1.1f, 0.01f);
  EXPECT_NEAR(rifles.figures.defence, 1.11f, 0.01f);
  EXPECT_EQ(tank.figures.attack, 1);
  using namespace kx::ls::protocol::view;
  EXPECT_EQ((me.Ask<ShortcutInfoReq, ShortcutInfoRes>({.targetId = rifles.Id()}).techLevel), 3);
  EXPECT_EQ((me.Ask<ShortcutInfoReq, ShortcutInfoRes>({.targetId = tank.Id()}).techLevel), 1);

  const Unit& lorries = Put(Kind::LORRY, At(80), Side::Own, 4);
  EXPECT_EQ(CapacityOf(lorries), 100);
  Learn(CardKind::Tech, Kind::LORRY, 3);
  EXPECT_EQ(CapacityOf(lorries), 110);
}

TEST_F(PolicyRulesTest, AWeaponsCardOpensTheArsenalOnlyWhileItIsFree) {
  const CardOffers offers = OffersFor(world, me.commander.role, CardKind::Tech);
  const int32_t weapon = [&] {
    const auto& [id, period] = *offers.free.begin();
    return id;
  }();
  // Looks up the weapon in the arsenal's list and returns the state of its science condition, or
  // false if it has none. The weapon must be in that list, because the entry found is
  // dereferenced. The list is a named local so that the iterator stays valid.
  const auto hasCard = [&] {
    const auto weapons = ListWeapons(me.commander, FindUnit(me.commander.id, Kind::ARSENAL));
    for (const auto& condition : std::ranges::find(weapons, weapon, &CreateUnitInfo::type)->conditions) {
      if (condition.type.value == UnLockType::science) return condition.state;
    }
    return false;
  };
  EXPECT_TRUE(hasCard());
  // Moves the registration four days back, which ends the free offer for this role. Learning the
  // card then opens the weapon for good reason of its own, without an offer.
  me.commander.role.registerTime -= 4 * DAY;
  EXPECT_FALSE(hasCard());
  Learn(CardKind::Tech, weapon, 1);
  EXPECT_TRUE(hasCard());
}

// Study starts a study and returns its code; Node asks about the node a study belongs to. A
// study's id is its node's number followed by its step, so 111, 112 and 113 are the steps of node
// 11.
struct ResearchRulesTest : FieldTest {
  int32_t Study(int32_t id) { return me.Ask<StudyTechReq, StudyTechRes>({id}).code; }
  kx::protocol::common::TechStudyState Node(int32_t id) {
    return me.Ask<CheckStudyTechReq, CheckStudyTechRes>({id}).curTechStudyState;
  }
  TechState StateOf(int32_t node) { return TechState(Node(node).state); }
};

TEST_F(ResearchRulesTest, OneStudyAtATimeInItsOrderAndYear) {
  const Unit& rifles = Put(Kind::RIFLEMEN, At(0));
  const int32_t steel = AmountHeld(Capital(), Good::STEEL);
  EXPECT_EQ(StateOf(12), TechState::eGray);
  EXPECT_EQ(Study(121), StudyNeedsOthers);
  EXPECT_EQ(Study(112), NoSuchStudy);
  EXPECT_EQ(Study(111), Success);
  EXPECT_EQ(AmountHeld(Capital(), Good::STEEL), steel - 100);
  EXPECT_EQ(Study(211), StudyRunsAlready);
  // Node 21 is asked although the running study belongs to node 11: the reply names the study that
  // blocks this one.
  EXPECT_EQ(Node(21).studyingId, 111);
  me.Send<CancelCurTechReq>({111});
  me.Send<CancelCurTechReq>({111});
  EXPECT_EQ(AmountHeld(Capital(), Good::STEEL), steel) << "it comes back once";

  for (const int32_t id : {111, 112, 113}) {
    ASSERT_EQ(Study(id), Success);
    // Jumps the clock by the time left rather than passing through it, then lets one second run so
    // that the study is completed. The next step can be started only after that, as 112 was
    // refused before 111 was done.
    battle.seconds += Node(11).timeLeft;
    Pass(1);
  }
  EXPECT_EQ(StateOf(11), TechState::eOrangeAll);
  EXPECT_FLOAT_EQ(rifles.figures.attack, 1.15f);
  EXPECT_EQ((me.Ask<TechOverViewReq, TechOverViewRes>({}).techPoints.At(1)), 60);
  EXPECT_EQ(StateOf(12), TechState::eGreen);
  // Turns the clock back to the start of the battle. The studies that node 12 needs remain done,
  // so the refusal now comes from the date alone.
  battle.seconds = 0;
  EXPECT_EQ(StateOf(12), TechState::eRed);
  EXPECT_EQ(Study(121), StudyAheadOfItsTime);
}

TEST_F(ResearchRulesTest, WhoHasNoCityDoesntLoseTheCostsOfHisStudy) {
  ASSERT_EQ(Study(111), Success);
  battle.Remove(Capital());
  // With the capital gone there is no city to take the refund, so cancelling is refused and the
  // study runs on to its end.
  EXPECT_EQ((me.Ask<CancelCurTechReq, CancelCurTechRes>({111}).code), NoCity);
  Pass(Node(11).timeLeft + 1);
  EXPECT_TRUE(HasStudied(me.commander, 111));
}

TEST_F(ResearchRulesTest, AssemblyLinesSpeedUpTheArsenal) {
  // Reads the time of the first weapon listed, before and after the study, so both readings must
  // find the same weapon in front.
  const auto secondsForOne = [&] {
    return ListWeapons(me.commander, FindUnit(me.commander.id, Kind::ARSENAL)).begin()->time;
  };
  const auto before = secondsForOne();
  ASSERT_EQ(Study(411), Success);
  Pass(Node(41).timeLeft + 1);
  EXPECT_LT(secondsForOne(), before);
}

TEST_F(ResearchRulesTest, DrillingUnlocksTheMine) {
  // Looks for a centre without an owner whose site can hold the mine; if several fit, the last one
  // visited is kept. It is then handed to the player, who can build there.
  Unit* centre = nullptr;
  battle.ForEachUnit([&](Unit& unit) {
    if (!unit.IsCentre() || unit.Owner()) return;
    if (std::ranges::count(ListBuildable(unit), Kind::RARE_MINE, &CreateUnitInfo::type) > 0) centre = &unit;
  });
  ASSERT_TRUE(centre);
  HandOver(*centre, me.commander.id);
  const auto build = [&] {
    me.Send<CreateCommonBuildingReq>({Kind::RARE_MINE, battle.ground.FindSite(centre->territory)->plots.back()});
    return me.Complaint();
  };
  ASSERT_EQ(Study(431), Success);
  // The study takes about 120 seconds: after 119 the mine is still refused, and 2 seconds later
  // the same request succeeds.
  Pass(119);
  EXPECT_EQ(build(), ConditionUnmet);
  Pass(2);
  EXPECT_EQ(build(), Success);
}

}  // namespace
}  // namespace server
