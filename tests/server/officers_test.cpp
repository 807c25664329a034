/*
 * Checks officers from hiring to drill: what they cost, what the chosen staff adds to troops, how
 * one of them leads a single troop, and how a drill ties them up and pays. Two channels are used
 * on one world: AskLobby hands requests for the lobby straight to their handlers, while me sends
 * those of the battle. Both act for the same role, so officers hired in the lobby are at hand on
 * the field.
 */
#include "server/battle/commanders/officers.hpp"
#include "config/kinds.hpp"
#include "config/officer.hpp"
#include "protocol/lobby/drill.hpp"
#include "protocol/ls/officer.hpp"
#include "protocol/ls/view.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::drill;
using namespace kx::lobby::protocol::officer;
using namespace kx::ls::protocol::officer;
using namespace kx::ls::protocol::role;

struct OfficersServerTest : FieldTest {
  static constexpr int32_t ADLER = 1, TENNANT = 2, HARGREAVE = 6, STROM = 8;

  // Goes without the network: the handler for the type of the request reads the encoded data, runs
  // for this world and returns a frame that is decoded again. A handler that gives no reply makes
  // value() throw, which fails the test.
  template <class Request, class Reply>
  typename Reply::Data AskLobby(typename Request::Data ask) {
    ask.sessionId = session;
    Asker asker{world};
    const auto frame = FindHandler(Request::PROTOCOL_TYPE)->read(kxio::Encode(ask).Used())(asker);
    return kxio::Decode<typename Reply::Data>(frame.value().body);
  }
  kx::ls::protocol::view::PAttackInfo AttackOf(const Unit& troop) {
    return me.Ask<kx::ls::protocol::view::CLMapObjInfoReq, kx::ls::protocol::view::LCMapObjInfoRes>({troop.Id()})
        .attackInfo;
  }
  // An officer is known by his owner together with his number, so equal numbers of two players
  // stay apart.
  MapObjId IdOf(int32_t officer) const { return {role.id, officer}; }

  Role& role = me.commander.role;
  // Comes after role, from which it is made; members are initialised in the order in which they
  // are declared.
  const std::string session = world.BeginSession(role);
};

TEST_F(OfficersServerTest, AnOfficerCostsWhatHeIsPaidInAndNothingElse) {
  enum { GOLD = 1, DIAMONDS = 2, GOODS = 4 };
  const auto buy = [&](int32_t officer, int32_t type) {
    return AskLobby<LobbyBuyOfficerReq, LobbyBuyOfficerRep>({.buyType = type, .oid = officer}).retCode;
  };
  EXPECT_EQ(NotOnSale, buy(101, DIAMONDS));
  EXPECT_EQ(NotOnSale, buy(108, GOLD)) << "he is sold for money";
  EXPECT_EQ(NotEnoughGoods, buy(107, GOODS));
  // An end of sale that lies in the past takes the officer off the market.
  world.tables.GetConfig<kx::path::TOfficerInfoNew>().GetToEdit(102)->endTime = "2001/1/1 00:00:00";
  EXPECT_EQ(NotOnSale, buy(102, GOLD));

  Grant(world, role, {{Good::TRAINING_BOOK, 4}});
  const int32_t gold = role.money, diamonds = role.gem;
  EXPECT_EQ(Success, buy(107, GOODS));
  EXPECT_EQ(Success, buy(101, GOLD));
  EXPECT_EQ(OfficerHiredAlready, buy(101, GOLD));
  // Of four books three are paid for officer 107, which leaves one. Officer 101 costs 2000 gold
  // once, as the repeated purchase is refused, and the diamonds are untouched.
  EXPECT_EQ(std::tuple(gold - 2000, diamonds, 1), std::tuple(role.money, role.gem, Owned(role, Good::TRAINING_BOOK)));
  EXPECT_EQ(2, CountOf(role, Deed::RecruitOfficer));
}

TEST_F(OfficersServerTest, FiveOfTheStaffCountAndLearn) {
  for (int32_t id = 101; id <= 106; ++id) Hire(world, role, id);
  Unit& rifles = Put(Kind::RIFLEMEN, At(0), Side::Own, 100);
  const int32_t food = RationOf(rifles, Good::FOOD).capacity;
  // Six are one too many. The whole choice is refused, so not even the first five have an effect.
  me.Send<LogicOfficerModifyReq>({.officerList = {101, 102, 103, 104, 105, 106}});
  EXPECT_EQ(TooManyOfficers, me.Complaint());
  EXPECT_EQ(0, AttackOf(rifles).extInfantryAttack);

  me.Send<LogicOfficerModifyReq>({.officerList = {102}});
  // Officer 102 gives 2 percent on level 1 and, as the end of the test shows, 4 percent on level
  // 2. He helps infantry and not armour, and adds 3 percent to the food that the troop can carry.
  EXPECT_FLOAT_EQ(1.02f, OfficersEdge(rifles, 1));
  EXPECT_GT(AttackOf(rifles).extInfantryAttack, 0);
  EXPECT_EQ(0, AttackOf(rifles).extArmorAttack);
  EXPECT_EQ(food * 103 / 100, RationOf(rifles, Good::FOOD).capacity);

  Pass(601);
  const auto staff = me.Ask<LogicOfficerReq, LogicOfficerRep>({}).officerList;
  // Time teaches those in use: the second of the list has reached level 2, while the first was
  // left out and stays on level 1.
  EXPECT_EQ(std::tuple(false, 1, true, 2), std::tuple(staff[0].use, staff[0].level, staff[1].use, staff[1].level));
  EXPECT_FLOAT_EQ(1.04f, OfficersEdge(rifles, 1));
}

TEST_F(OfficersServerTest, AnOfficerLeadsOneTroopUntilItIsGone) {
  Unit& base = FindUnit(role.id, Kind::BARRACKS);
  Unit &first = Put(Kind::STUART, At(0)), &second = Put(Kind::STUART, At(40));
  // The officers are given out in the base, so both troops have to be inside it first.
  for (Unit* troop : {&first, &second}) TakeIn(base, *troop);
  const auto appoint = [&](kxio::Map<MapObjId, MapObjId> officers) {
    me.Send<OfficerDistributeReq>({base.Id(), officers});
    return me.Complaint();
  };
  EXPECT_EQ(NoSuchOfficer, appoint({{first.Id(), IdOf(HARGREAVE)}}));
  EXPECT_EQ(OfficerLeadsAnother, appoint({{first.Id(), IdOf(ADLER)}, {second.Id(), IdOf(ADLER)}}));
  // An empty id means that the troop has no officer. The refused request before it must have
  // appointed nobody, not even for the first troop.
  EXPECT_EQ(Success, appoint({{first.Id(), IdOf(ADLER)}, {second.Id(), {}}}));
  // The two troops are alike but for the officer, so the quotient is his share alone: 6 percent.
  EXPECT_FLOAT_EQ(1.06f, first.figures.attack / second.figures.attack);
  EXPECT_GT(first.figures.defence, second.figures.defence);

  // Once the troop has left the base its officer is bound to it, and he cannot be given to another
  // until it is gone.
  battle.PutOutside(first, At(0));
  EXPECT_EQ(1, (me.Ask<OfficerDistributeInfoReq, OfficerDistributeInfoRep>({base.Id()}).allOfficers[0].status));
  EXPECT_EQ(OfficerLeadsAnother, appoint({{second.Id(), IdOf(ADLER)}}));
  battle.Remove(first);
  EXPECT_EQ(Success, appoint({{second.Id(), IdOf(ADLER)}}));

  // Who is sent home leaves his troop.
  EXPECT_EQ(Success, (me.Ask<SaveAdjustBattleReq, SaveAdjustBattleRep>({battle.id, {TENNANT}}).retCode));
  // The list names those who stay. Adler is not on it, so the troop that he led has no officer
  // now.
  EXPECT_EQ(0, second.seen.objAttr.officerPrototypeId);
}

TEST_F(OfficersServerTest, AnOfficerLeadsOnWhoeverHisTroopJoins) {
  Unit& base = FindUnit(role.id, Kind::BARRACKS);
  Unit &led = Put(Kind::RIFLEMEN, At(0), Side::Own, 10), &other = Put(Kind::RIFLEMEN, At(20), Side::Own, 20);
  TakeIn(base, led);
  me.Send<OfficerDistributeReq>({base.Id(), {{led.Id(), IdOf(ADLER)}}});
  battle.PutOutside(led, At(0));
  me.Send<MergeObjectReq>({{led.Id()}, other.Id()});
  // Joining takes time on the field, so the test waits for 10 + 20 = 30 men before it looks for
  // the officer.
  ASSERT_TRUE(PassUntil([&] { return other.Count() == 30; }));
  EXPECT_EQ(ADLER, other.seen.objAttr.officerPrototypeId);

  Unit& joiner = Put(Kind::RIFLEMEN, At(0), Side::Own, 40);
  for (Unit* troop : {&other, &joiner}) TakeIn(base, *troop);
  me.Send<QuickConsolidationArmy>({base.Id(), {other.Id(), joiner.Id()}});
  // Which of the two troops survives does not matter here: one must be left, and Adler must lead
  // it.
  const auto troops = me.Ask<OfficerDistributeInfoReq, OfficerDistributeInfoRep>({base.Id()}).allTroops;
  ASSERT_EQ(1u, troops.Size());
  EXPECT_EQ(IdOf(ADLER), troops[0].officerId);
}

TEST_F(OfficersServerTest, ADrillKeepsItsOfficersAndPaysOnce) {
  const auto choose = [&](int32_t drill, kxio::List<int32_t> officers) {
    return AskLobby<LobbyDrillSetOfficerReq, LobbyDrillSetOfficerRes>({.drillId = drill, .officers = officers}).retCode;
  };
  const auto start = [&](int32_t id) {
    return AskLobby<LobbyDrillStartReq, LobbyDrillStartRes>({.drillId = id}).retCode;
  };
  const auto collect = [&] { return AskLobby<LobbyDrillRewardReq, LobbyDrillRewardRes>({.drillId = 1}); };
  EXPECT_EQ(DrillIsLocked, choose(1, {ADLER}));
  role.level = 3;
  EXPECT_EQ(DrillLacksOfficers, start(1));
  EXPECT_EQ(DrillIsFull, choose(1, {ADLER, TENNANT, STROM}));
  EXPECT_EQ(NoSuchOfficer, choose(1, {HARGREAVE}));
  EXPECT_EQ(Success, choose(1, {ADLER}));
  // Adler may be chosen for two drills as long as neither has begun. When the first starts he is
  // taken, and the second cannot start.
  EXPECT_EQ(Success, choose(2, {ADLER, STROM}));
  EXPECT_EQ(Success, start(1));
  EXPECT_EQ(OfficerIsDrilling, start(2));
  EXPECT_EQ(DrillHasBegun, choose(1, {}));
  EXPECT_EQ(DrillIsNotDone, collect().retCode);
  // The attempts that were refused do not count as drills.
  EXPECT_EQ(1, CountOf(role, Deed::TrainTimes));

  battle.End();  // so that the time passes quickly
  world.Skip(30 * MINUTE);
  const int32_t gold = role.money;
  const auto reward = collect();
  EXPECT_THAT(reward.additiveGold, testing::AllOf(testing::Ge(15), testing::Le(47)));  // of a strength of 220
  // The reward is a fixed 50 gold with the additional gold on top.
  EXPECT_EQ(gold + 50 + reward.additiveGold, role.money);
  // The reward has been collected, so the drill counts as not done again, and Adler is free for
  // the second one.
  EXPECT_EQ(DrillIsNotDone, collect().retCode);
  EXPECT_EQ(Success, start(2));
}

}  // namespace
}  // namespace server
