// Alliances in a battle, with three commanders: Ada leads, Bo joins her, Cy stays outside.

#include "config/kinds.hpp"
#include "config/mission.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/buff.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/processes.hpp"
#include "protocol/ls/relation.hpp"
#include "protocol/ls/supply.hpp"
#include "server/battle/alliances/booty.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/reinforcements.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/battle/work/processes.hpp"
#include "server/lobby/pushes.hpp"
#include "server/missions/missions.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::battlearrange;
using namespace kx::ls::protocol::gang;
namespace relation = kx::ls::protocol::relation;

struct FieldGangsTest : FieldTest {
  // Founds by the client's request in the battle, whereas AddMember elsewhere changes the alliance
  // in the world. The default rule lets anybody in at once; with BY_APPROVAL an applicant has to
  // wait for an answer.
  int64_t Found(Client& chief, const char* name, int32_t rule = Alliance::OPEN) {
    chief.commander.role.battleScore = 1000;
    const auto reply =
        chief.Ask<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>({name, "gang_Badge_1002", rule, 0});
    EXPECT_EQ(reply.resultCode, 0);
    return reply.gangId;
  }
  // Bo is a member as soon as he asks, since Found leaves the alliance open. He has no rights
  // beyond a plain member's.
  void FormOtters() {
    otters = Found(me, "Otters");
    bo.Send<BattlefieldJoinGangApplyReq>({otters});
  }
  // Needs the Otters to exist already, and returns the code that is told to the one who appoints.
  int32_t Appoint(Client& by, const Client& member, uint8_t position) {
    by.Send<ChangeGangMemberDuty>({otters, member.commander.id, {position}});
    return by.Complaint();
  }
  Relation::Kind Between(const Client& one, const Client& other) const {
    return RelationOf(battle, one.commander.id, other.commander.id);
  }
  /// One of the computer's, with all that an alliance's building costs at hand.
  Unit& TakeRich(int32_t kind) {
    Unit* centre = nullptr;
    // Keeps the last match of the walk. The place then belongs to Ada, so a second call for the
    // same kind gives a different one; the battlefield must still have one without an owner.
    battle.ForEachUnit([&](Unit& unit) { centre = unit.kind.id == kind && !unit.Owner() ? &unit : centre; });
    HandOver(*centre, me.commander.id);
    Receive(*centre, {{Good::MONEY, 90'000}, {Good::PEOPLE, 5000}, {Good::STEEL, 50'000}});
    return *centre;
  }

  Client bo{battle, NewRole("Bo")}, cy{battle, NewRole("Cy")};
  // Stays 0 until a test founds the alliance.
  int64_t otters = 0;
};

TEST_F(FieldGangsTest, RelationsAndBordersFollowAnApprovalAndADismissal) {
  otters = Found(me, "Otters", Alliance::BY_APPROVAL);
  EXPECT_EQ((bo.Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>({otters}).result), 0);
  EXPECT_EQ((bo.Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>({otters}).result),
            AllianceCode::AlreadyApplied);
  Pass(1);
  // An application alone changes nothing between them, even after the battle has caught up.
  EXPECT_EQ(Between(me, bo), Relation::Enemy);
  EXPECT_TRUE(me.Last<LogicJoinGangApply>().haveNew);
  // Cy has no part in the alliance, so he can't let anybody in.
  EXPECT_NE((cy.Ask<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>({bo.commander.id, 1, otters}).result), 0);

  me.Send<BattlefieldApproveGangReq>({bo.commander.id, 1, otters});
  EXPECT_EQ(bo.Last<BattlefiedlApproveGangRes>().gangId, otters);
  EXPECT_EQ(bo.Last<SynGangRelationship>().gangId, otters);
  EXPECT_EQ(cy.Last<NotifyRoleGangChange>().roleId, bo.commander.id);
  // The border of Bo's capital carries the alliance's name for outsiders too, without any step by
  // Bo.
  EXPECT_EQ(cy.Told(*bo.commander.Capital()).gangName, "Otters");
  EXPECT_EQ(Between(me, bo), Relation::Friend);
  EXPECT_EQ(Between(cy, bo), Relation::Enemy);

  EXPECT_EQ((bo.Ask<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>({me.commander.id}).result),
            AllianceCode::NoRight);
  me.Send<BattlefieldKickOffGangReq>({bo.commander.id});
  EXPECT_EQ(bo.Last<SynGangRelationship>().gangId, NO_ALLIANCE);
  EXPECT_EQ(bo.commander.Capital()->seen.gangId, NO_ALLIANCE);

  // His troops may stand in her city: there is as much warning as of a declared war.
  EXPECT_THAT(bo.Last<relation::RelationChange>().addfriends, testing::Contains(otters));
  // He has left the alliance, but peace outlasts his membership, both with its members and with
  // the alliance as the owner of places.
  EXPECT_FALSE(AreEnemies(battle, otters, bo.commander.id));
  EXPECT_EQ(me.commander.role.State<Pushes>().kept.Last().Type(), PushMsgType::PersonalRelationWar);
  EXPECT_EQ(bo.commander.role.State<Pushes>().kept.Last().Type(), PushMsgType::PersonalRelationWar);
  const int64_t herons = Found(cy, "Herons");
  EXPECT_EQ((bo.Ask<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>({herons}).result),
            AllianceCode::CoolingDown)
      << "her enemies' alliance would end that at once";

  // Taken back and dismissed again, he has the whole time once more.
  Pass(300);
  // He comes back through the world and not by a request, so the battle learns of it in the next
  // second. By then the warnings must have been withdrawn from both.
  AddMember(world, *FindAlliance(world, otters), bo.commander.role);
  Pass(1);
  EXPECT_EQ(GangIdOf(battle, bo.commander.id), otters);
  for (const Client* member : {&me, &bo}) {
    const auto& news = member->commander.role.State<Pushes>().kept;
    EXPECT_EQ(std::ranges::count(news, PushMsgType::PersonalRelationWar, &KeptPush::Type), 0);
  }
  me.Send<BattlefieldKickOffGangReq>({bo.commander.id});
  // Had the first dismissal's clock gone on, the peace would have ended about 300 seconds after
  // this one. It still holds after 598 seconds and is over after 601, which is a whole 600 from
  // the second dismissal.
  Pass(598);
  EXPECT_EQ(Between(me, bo), Relation::Friend);
  Pass(3);
  EXPECT_EQ(Between(me, bo), Relation::Enemy);
  EXPECT_TRUE(AreEnemies(battle, otters, bo.commander.id));
}

TEST_F(FieldGangsTest, TheEndOfAnAllianceGivesItsAlliesAsMuchWarning) {
  otters = Found(me, "Otters");
  const int64_t herons = Found(bo, "Herons");
  // The friendship is between the alliances; Ada and Bo have none of their own.
  SetGangRelation(battle, otters, herons, Relation::Friend);
  // She is the only member, so her leaving ends the alliance. Its friendship with the Herons
  // passes to her for 600 seconds, while Cy stays the enemy that he was.
  me.Send<BattlefieldQuitGangReq>({});
  EXPECT_EQ(GangIdOf(battle, me.commander.id), NO_ALLIANCE);
  EXPECT_EQ(Between(me, bo), Relation::Friend);
  EXPECT_EQ(Between(me, cy), Relation::Enemy);
  EXPECT_EQ(bo.commander.role.State<Pushes>().kept.Last().Type(), PushMsgType::PersonalRelationWar);
  Pass(601);
  EXPECT_EQ(Between(me, bo), Relation::Enemy);
}

TEST_F(FieldGangsTest, HearOfMarksThatAnotherMemberSetsForAll) {
  using namespace kx::ls::protocol::globallist;
  FormOtters();
  // The first mark is for all and the second is hers alone. Bo then deletes the shared one.
  me.Send<PointMarkAddReq>({true, "Ford", PointMark::Hostile, At(5)});
  me.Send<PointMarkAddReq>({false, "My own", PointMark::Other, At(5)});
  bo.Send<PointMarkDeleteReq>({1, true});
  const auto pushed = [](const Client& member) { return member.commander.role.State<Pushes>().kept.Last().Type(); };
  // Had Bo been told of the private mark or of his own deletion, this wouldn't be the last push he
  // kept the way it is: each hears only what the other did for all.
  EXPECT_EQ(pushed(bo), PushMsgType::GangAddPoint);
  EXPECT_EQ(pushed(me), PushMsgType::GangDeletePoint);
  EXPECT_TRUE(cy.commander.role.State<Pushes>().kept.IsEmpty());
}

TEST_F(FieldGangsTest, FollowsTheLobbyAndRanksAlliancesByTheirPoints) {
  otters = Found(me, "Otters");
  const int64_t crows = Found(cy, "Crows");
  // Added in the world, so the battle has to catch up before Bo counts as a friend.
  AddMember(world, *FindAlliance(world, otters), bo.commander.role);
  Pass(1);
  EXPECT_EQ(Between(me, bo), Relation::Friend);
  EXPECT_EQ(StrongestRival(me.commander), &cy.commander);

  // The pauses give the gains different times, so that the log has a clear order: +20, +30 and
  // +10, the newest first.
  Earn(bo.commander, {10});
  Pass(1);
  Earn(me.commander, {30});
  Pass(1);
  Earn(bo.commander, {20});
  Earn(cy.commander, {50});
  const auto ranks = cy.Ask<LogicGangRankReq, LogicGangRankRep>({}).gangRankInfoList;
  ASSERT_EQ(ranks.Size(), 2u);
  // Ada's 30 and Bo's 10 and 20 make 60 for two members, which puts them above Cy's 50.
  EXPECT_EQ(std::tuple(ranks[0].gangId, ranks[0].score, ranks[0].battleNum), std::tuple(otters, 60, 2));
  const auto members = me.Ask<LogicGangMembersReq, LogicGangMembersRep>({}).gangMemberList;
  ASSERT_EQ(members.Size(), 2u);
  EXPECT_GT(members[0].rewardGold, 0);
  const auto allies = me.Ask<relation::GetMyAllyRolesReq, relation::GetMyAllyRolesRep>({}).relations;
  ASSERT_EQ(allies.Size(), 1u);
  EXPECT_EQ(std::pair(allies[0].roleName, allies[0].gangName), std::pair(kxio::Text("Bo"), kxio::Text("Otters")));
  const auto gains = cy.Ask<GangBattlefieldLogReq, GangBattlefieldLogRes>({otters}).logs;
  // Cy reads the log of an alliance that he doesn't belong to.
  ASSERT_EQ(gains.Size(), 3u);
  EXPECT_EQ(gains[0].paramMap[1].key, "{points}");
  EXPECT_EQ(gains[0].paramMap[1].value, "+20") << "the latest, whoever earned it";
  EXPECT_EQ(gains[1].paramMap[1].value, "+30");

  // What is set between two alliances holds for each of their members, so Bo is told although he
  // did nothing.
  SetGangRelation(battle, otters, crows, Relation::Neutral);
  EXPECT_EQ(bo.Last<NotifyGangRelationshipChange>().type, Relation::Neutral);
  EXPECT_EQ(Between(cy, bo), Relation::Neutral);

  Earn(me.commander, {100});
  battle.End();
  const auto end = bo.Last<kx::ls::protocol::battlefield::NotifyBattlefieldClose>();
  // Ada has now earned 130, Cy 50 and Bo 30. Bo is the third of three by himself, but his alliance
  // is the first of two.
  EXPECT_EQ(std::tuple(end.personalRank, end.gangRank, end.gangRankSize), std::tuple(3, 1, 2));
  EXPECT_EQ(end.result, BattleReport::WIN) << "the last by himself, but of the champion's alliance";
}

TEST_F(FieldGangsTest, OutsidersAreToldOfThemToo) {
  using namespace kx::ls::protocol::battlefield;
  FormOtters();
  const auto prospects = [](Client& client) {
    const auto told = client.Ask<BattlefieldSurrenderRewardInfoReq, BattlefieldSurrenderRewardInfoRep>({});
    return std::pair(told.gangRank, told.gangRankTop);
  };
  EXPECT_EQ(prospects(bo), std::pair(1, 1));
  // Rank 0 stands for having no alliance; the number of ranked alliances is told all the same.
  EXPECT_EQ(prospects(cy), std::pair(0, 1));
  Pass(1);
  EXPECT_EQ(cy.Last<UpdateBattlefieldSimpleInfo>().gangNum, 1);
  Surrender(me.commander);
  Surrender(bo.commander);
  Pass(1);
  EXPECT_EQ(cy.Last<UpdateBattlefieldSimpleInfo>().gangNum, 0) << "all its members gave up";

  battle.End();
  const auto end = cy.Last<NotifyBattlefieldClose>();
  // The count in the running battle fell to 0 when both had given up, but the final ranking still
  // has one alliance.
  EXPECT_EQ(std::pair(end.gangRank, end.gangRankSize), std::pair(0, 1));
  EXPECT_TRUE(end.otherGangVPointDetail.gangName.IsEmpty()) << "the champion has no alliance";
}

TEST_F(FieldGangsTest, OnlyTheLeaderAndThoseAboveHimAppoint) {
  FormOtters();
  EXPECT_EQ(Appoint(bo, bo, Position::Leader), AllianceCode::NoRight);
  EXPECT_EQ(Appoint(me, cy, Position::Adviser), GangCode::NotInBattle);
  // The leader can't simply step down: somebody has to take the command, as the next appointment
  // shows.
  EXPECT_EQ(Appoint(me, me, Position::Soldier), GangCode::NeedsCommander);
  // There is one leader at a time, so by naming Bo she becomes an adviser herself.
  EXPECT_EQ(Appoint(me, bo, Position::Leader), Success);
  EXPECT_EQ(me.Last<LogicGangMembersRep>().gangLeaderName, "Bo");
  EXPECT_EQ(PositionOf(me.commander), Position::Adviser);

  // In the battle she is only an adviser now, but in the lobby the alliance is still hers, and
  // that decides who may write its notice.
  me.Send<SetGangAfficheReq>({otters, "Hold the ford"});
  EXPECT_EQ(bo.Last<LogicGangMembersRep>().announcement, "Hold the ford");
  Pass(1);
  FindAlliance(world, otters)->notice = "To the bridge";
  Pass(1);
  EXPECT_EQ(bo.Last<LogicGangMembersRep>().announcement, "To the bridge") << "it was written in the lobby";
  bo.Send<SetGangAfficheReq>({otters, "Mine now"});
  EXPECT_EQ(bo.Complaint(), AllianceCode::NoRight) << "a battle's command gives no rights in the lobby";
  // For the same reason she can take the command back from below, which nobody else could do here.
  EXPECT_EQ(Appoint(me, me, Position::Leader), Success);
  EXPECT_EQ(PositionOf(bo.commander), Position::Adviser);
}

TEST_F(FieldGangsTest, ACityBecomesTheAlliancesWithItsStockAndIsGivenBack) {
  FormOtters();
  me.Send<CreateGangCityReq>({Capital().Id()});
  EXPECT_EQ(me.Complaint(), GangCode::CapitalStays);
  Unit& city = TakeRich(Kind::CITY);
  // Read before the request, so that the price shows in the stock afterwards.
  const int32_t territory = city.territory, steel = AmountHeld(city, Good::STEEL);
  me.Send<CreateGangCityReq>({city.Id()});
  ASSERT_EQ(me.Complaint(), Success);
  FinishProcess(city, MapObjState::RebuildingToCity);

  ASSERT_EQ(battle.UnitsOf(otters).size(), 1u);
  // The shared city is fetched from the alliance's units, and tests of the stock go on with that
  // one.
  Unit& shared = *battle.UnitsOf(otters)[0];
  // The founding costs 10,000 steel; the remainder of the stock moves over to the alliance.
  EXPECT_EQ(AmountHeld(shared, Good::STEEL), steel - 10'000);
  EXPECT_EQ(CountCitiesOfGang(battle, otters), 3) << "with the two capitals";
  const auto border = cy.Last<TerritoryChanged>();
  EXPECT_EQ(border.newOwnerGangId, otters);
  EXPECT_TRUE(AreFriends(battle, bo.commander.id, otters));
  EXPECT_TRUE(AreEnemies(battle, otters, cy.commander.id));

  const TransportLineAddReq::Data allotment{
      .srcCityId = shared.Id(), .destCityId = bo.commander.Capital()->Id(), .goodsList = {{Good::STEEL, 100}}};
  // One and the same line is asked for by an outsider, a plain member and the leader, and only the
  // last gets it. The two refusals must leave the stock alone, which the sum at the end would
  // show.
  for (const auto& [asker, result] :
       std::vector<std::pair<Client*, int32_t>>{{&cy, NotYours}, {&bo, AllianceCode::NoRight}, {&me, Success}}) {
    asker->Send<TransportLineAddReq>(allotment);
    EXPECT_EQ(asker->Complaint(), result);
  }

  bo.Send<ReturnCityAndMiracleToRoleReq>({shared.Id()});
  EXPECT_EQ(bo.Complaint(), AllianceCode::NoRight);
  Appoint(me, bo, Position::Adviser);
  bo.Send<ReturnCityAndMiracleToRoleReq>({shared.Id()});
  // Bo gives the city back, but it goes to Ada, who founded it.
  const Unit& back = *CitiesOf(me.commander).back();
  EXPECT_EQ(back.territory, territory);
  // The 10,000 for the founding and the 100 that left on the transport line are both gone.
  EXPECT_EQ(AmountHeld(back, Good::STEEL), steel - 10'100);
  Pass(600);  // what was on its way finds no sender
}

TEST_F(FieldGangsTest, AMiracleEarnsPointsAndIsAVillageAgainForWhoCapturesIt) {
  FormOtters();
  Unit &first = TakeRich(Kind::VILLAGE), &second = TakeRich(Kind::VILLAGE);
  me.Send<CreateGangMiracleReq>({first.Id()});
  // The second request meets a village that is already being rebuilt, and that is the one whose
  // answer is read next.
  me.Send<CreateGangMiracleReq>({first.Id()});
  EXPECT_EQ(me.Complaint(), BecomesCitadel);
  const int32_t money = AmountHeld(second, Good::MONEY);
  // A second miracle may be begun while the first isn't ready; which of them counts is settled
  // when one is finished.
  me.Send<CreateGangMiracleReq>({second.Id()});
  ASSERT_EQ(me.Complaint(), Success);
  me.commander.role.crystal = 10'000;
  // The current state goes into the request as it stands, without the shift that a bare state's
  // number would need.
  const int32_t state = first.seen.objAttr.curState.value;
  me.Send<kx::ls::protocol::quick::QuickProgressReq>({first.Id(), kx::ls::protocol::ProcessToFinish(state)});
  FinishProcess(second, MapObjState::MiracleRebuilding);
  // The first was finished before, so this one fails at its end and its price comes back.
  EXPECT_EQ(AmountHeld(second, Good::MONEY), money) << "an alliance has only one";
  me.Send<CreateGangMiracleReq>({second.Id()});
  EXPECT_EQ(me.Complaint(), GangCode::HasMiracle);
  // Ada's lead over Bo is measured and not her total, so that whatever both gain alike in that
  // minute cancels out. What remains is the miracle's, at least 30 points for its founder.
  const int32_t before = WinPointsOf(me.commander) - WinPointsOf(bo.commander);
  Pass(60);
  EXPECT_GE(WinPointsOf(me.commander) - WinPointsOf(bo.commander), before + 30);

  // In other hands it loses what the alliance made of it and is among Cy's centres as a village.
  HandOver(*battle.UnitsOf(otters).at(0), cy.commander.id);
  Pass(1);
  EXPECT_EQ(CentresOf(cy.commander).back()->kind.id, Kind::VILLAGE);
}

TEST_F(FieldGangsTest, WhatOneMemberBuildsAndHoldsCountsForTheGoalsOfAll) {
  using namespace kx::ls::protocol::mission;
  constexpr int32_t CITY_GOAL = 20101, FORTS_GOAL = 20102, MIRACLE_GOAL = 20103;
  // The tables of this world are changed so that the three goals belong to this battlefield. The
  // goals in the next list are taken off it by the battle id 0.
  for (const int32_t id : {CITY_GOAL, FORTS_GOAL, MIRACLE_GOAL})
    world.tables._configMission.GetToEdit(id)->battleId = GANNET_STRAIT;
  for (const int32_t id : {10109, 10103, 10110, 10101, 10102, 10104, 10105})
    world.tables._configMission.GetToEdit(id)->battleId = 0;
  const auto submit = [](Client& by, int32_t id) {
    return by.Ask<LogicSubmitMissionReq, LogicSubmitMissionRep>({id}).retCode;
  };
  FormOtters();
  Unit &city = TakeRich(Kind::CITY), &village = TakeRich(Kind::VILLAGE);
  me.Send<CreateGangCityReq>({city.Id()});
  me.Send<CreateGangMiracleReq>({village.Id()});
  // The rebuilding has begun but isn't finished, and a city in the making doesn't count.
  EXPECT_NE(submit(bo, CITY_GOAL), Success);
  FinishProcess(city, MapObjState::RebuildingToCity);
  FinishProcess(village, MapObjState::MiracleRebuilding);
  for (int fort = 0; fort < 5; ++fort) Put(Kind::FORTRESS, At(fort * 60.0f));

  EXPECT_NE(submit(cy, CITY_GOAL), Success);
  // Bo sent none of the requests for the city or the miracle, yet all three goals are reached for
  // him as well.
  for (const int32_t id : {CITY_GOAL, FORTS_GOAL, MIRACLE_GOAL}) EXPECT_EQ(submit(bo, id), Success);
}

TEST_F(FieldGangsTest, AVillageIsFortifiedAndAbandoned) {
  Unit& village = TakeRich(Kind::VILLAGE);
  const int32_t territory = village.territory;
  me.Send<CreateCenterBuildingReq>({.type = Kind::STRONGHOLD, .targetId = village.Id()});
  // Just over ten minutes, in which the rebuilding comes to its end. The stronghold is then looked
  // up anew, as the last of her centres.
  Pass(601);
  Unit& stronghold = *CentresOf(me.commander).back();
  EXPECT_EQ(std::pair(stronghold.kind.id, stronghold.territory), std::pair(Kind::STRONGHOLD, territory));
  bo.Send<AbandonCityAndMiracleToNpcReq>({stronghold.Id()});
  EXPECT_EQ(bo.Complaint(), NotYours);
  // An unusual strength, by which the place can be known again after it has changed hands.
  stronghold.SetStrength(7);
  me.Send<AbandonCityAndMiracleToNpcReq>({stronghold.Id()});
  EXPECT_EQ(CentresOf(me.commander).size(), 1u);
  int32_t left = 0;
  // Adds up the strength of all centres in the territory. A sum of 7 shows that the place was
  // handed on as it was, and that no second centre was left beside it.
  battle.ForEachUnit([&](Unit& unit) { left += unit.IsCentre() && unit.territory == territory ? unit.Strength() : 0; });
  EXPECT_EQ(left, 7);
}

TEST_F(FieldGangsTest, BootyGoesToTheApplicantWithMostPoints) {
  FormOtters();
  Earn(me.commander, {100});
  Earn(bo.commander, {200});
  Unit& tank = Put(Kind::STUART, At(0));
  Beat(FindUnit(VILLAGERS, Kind::VILLAGE), &tank);
  // The village beaten by her tank brings one lot, and both members hear of it.
  const BootyApply lot = me.Last<BootyApplyInfoRes>().applys.First();
  me.Send<BootyApplyReq>({otters, lot.id, true});
  // Bo hasn't applied yet: the single applicant he is told of is Ada.
  EXPECT_EQ(bo.Last<BootyApplyInfoRes>().applys.First().applylist.Size(), 1u);
  const auto applicants = bo.Ask<BootyApplyReq, BootyApplyInfoRes>({otters, lot.id, true}).applys.First().applylist;
  ASSERT_EQ(applicants.Size(), 2u);
  // He applied later but has 200 points against her 100, so he stands first.
  EXPECT_EQ(applicants[0].name, "Bo");

  const int32_t held = AmountHeld(*bo.commander.Capital(), lot.goodsId);
  Pass(121);
  // At least the lot's amount has come, for the city may have gained the same goods by itself in
  // those two minutes.
  EXPECT_GE(AmountHeld(*bo.commander.Capital(), lot.goodsId), held + lot.num);
  EXPECT_TRUE(me.Last<BootyApplyInfoRes>().applys.IsEmpty());
  for (const Client* each : {&me, &bo})
    EXPECT_EQ(each->commander.role.State<Pushes>().kept.Last().Type(), PushMsgType::ReceiveSpoils);

  // This second lot is still open when the battle ends. Nobody has applied for it, so it goes to
  // the store, while the first stays assigned with its two applicants.
  Beat(*cy.commander.Capital(), &Put(Kind::STUART, At(0)));
  battle.End();
  std::vector<std::pair<int32_t, int32_t>> sharedOut;
  for (const auto& [key, goods] : BootyOf(battle, otters).bootys) sharedOut.emplace_back(goods.state, goods.applyNum);
  using kx::lobby::protocol::gang::Booty;
  EXPECT_THAT(sharedOut, testing::UnorderedElementsAre(std::pair(+Booty::Assigned, 2), std::pair(+Booty::ToStore, 0)));
}

TEST_F(FieldGangsTest, BootyWaitsForAnApplicantWhoHasNoCapital) {
  FormOtters();
  Earn(bo.commander, {200});
  Beat(FindUnit(VILLAGERS, Kind::VILLAGE), &Put(Kind::STUART, At(0)));
  const BootyApply lot = bo.Last<BootyApplyInfoRes>().applys.First();
  bo.Send<BootyApplyReq>({otters, lot.id, true});
  Unit& city = *bo.commander.Capital();
  // Without a capital there is nowhere to deliver the goods, although he is the only applicant.
  HandOver(city, cy.commander.id);
  Pass(125);
  // The 125 seconds are more than a lot usually waits, and it is still on the list instead of
  // being lost.
  EXPECT_TRUE((bo.Ask<BootyApplyInfoReq, BootyApplyInfoRes>({}).applys.First().state));
  HandOver(city, bo.commander.id);
  Pass(2);
  EXPECT_TRUE((bo.Ask<BootyApplyInfoReq, BootyApplyInfoRes>({}).applys.IsEmpty()));
}

TEST_F(FieldGangsTest, ReinforcementsKeepToThePortionsAndWaitForAnAnswer) {
  constexpr int32_t STEEL = 5;  // two portions of a new city's eight
  FormOtters();
  const MapObjId city = bo.commander.Capital()->Id();
  me.Send<ReinforceModifyReq>({battle.id, city, {{0, STEEL}}});
  EXPECT_EQ(me.Complaint(), NotYours);
  bo.Send<ReinforceModifyReq>({battle.id, city, {{0, 99}}});
  EXPECT_EQ(bo.Complaint(), BadGoods);
  // Five entries of two portions make ten, more than the eight there are; four would just have
  // fitted. The whole request is refused, so nothing is open afterwards.
  bo.Send<ReinforceModifyReq>({battle.id, city, {{0, STEEL}, {0, STEEL}, {0, STEEL}, {0, STEEL}, {0, STEEL}}});
  EXPECT_EQ(bo.Complaint(), GangCode::NoPortions);
  EXPECT_FALSE(HasOpenRequests(battle, otters));

  bo.Send<ReinforceModifyReq>({battle.id, city, {{0, STEEL}}});
  // Time alone doesn't settle a request; it takes an answer, or the end of his membership as
  // below.
  Pass(120);
  EXPECT_TRUE(HasOpenRequests(battle, otters));
  me.Send<BattlefieldKickOffGangReq>({bo.commander.id});
  Pass(1);
  EXPECT_FALSE(HasOpenRequests(battle, otters));
}

TEST_F(FieldGangsTest, AskersAndTheirLeaderHearOfReinforcements) {
  constexpr int32_t FOOD = 1;
  FormOtters();
  const MapObjId city = bo.commander.Capital()->Id();
  const auto callsOfLeader = [&] {
    return std::ranges::count(me.commander.role.State<Pushes>().kept, PushMsgType::ReinforceApply, &KeptPush::Type);
  };
  bo.Send<ReinforceModifyReq>({battle.id, city, {{0, FOOD}}});
  const int32_t first = bo.Last<ReinforceModifyRep>().selected[0].id;
  // An entry with the id of an earlier one keeps it, and one with 0 is new. The list has grown,
  // but the leader isn't called a second time.
  bo.Send<ReinforceModifyReq>({battle.id, city, {{first, FOOD}, {0, FOOD}}});
  EXPECT_EQ(callsOfLeader(), 1);

  using kx::lobby::protocol::gang::CBReinforceApplyReq;
  // The leader grants it from the lobby, so the message needs a lobby session of hers as well as
  // the battle's and the city's ids.
  const CBReinforceApplyReq::Data grant{.sessionId = world.BeginSession(me.commander.role),
                                        .sceneId = battle.id,
                                        .instanceId = city.instance,
                                        .index = -1};
  Asker lobby{world};
  // Fails unless Bo has had news since the last call, then reads the list anew as his client
  // would. The call before the grant uses up the older news, so that the next one can only pass by
  // what the grant brought.
  const auto requestsAfterNews = [&] {
    EXPECT_FALSE(bo.Take<SynCityList>().empty());
    bo.Send<ReinforceListReq>({battle.id, city});
    return bo.Last<ReinforceListRep>().selected;
  };
  requestsAfterNews();
  // The grant is encoded and read by the handler registered for its type, the way a message from a
  // client is.
  FindHandler(CBReinforceApplyReq::PROTOCOL_TYPE)->read(kxio::Encode(grant).Used())(lobby);
  EXPECT_EQ(requestsAfterNews()[0].state, 1);
  // Granted goods are on their way for a while; once they are there, the request leaves the list.
  Pass(120);
  EXPECT_TRUE(requestsAfterNews().IsEmpty());
}

TEST_F(FieldGangsTest, TwoOfficersChangeTheirCityAtOnce) {
  constexpr int32_t FOOD = 1, FUEL = 2;
  FormOtters();
  Appoint(me, bo, Position::Adviser);
  Unit& city = TakeRich(Kind::CITY);
  me.Send<CreateGangCityReq>({city.Id()});
  FinishProcess(city, MapObjState::RebuildingToCity);
  const MapObjId shared = battle.UnitsOf(otters)[0]->Id();

  // Each has now seen the list while it was empty. What an officer has been shown decides how his
  // next list is understood.
  for (Client* officer : {&me, &bo}) officer->Send<ReinforceListReq>({battle.id, shared});
  me.Send<ReinforceModifyReq>({battle.id, shared, {{0, FOOD}}});
  bo.Send<ReinforceModifyReq>({battle.id, shared, {{0, FUEL}}});
  const auto both = bo.Last<ReinforceModifyRep>().selected;
  // Bo's list lacks Ada's entry, but he had never seen it, so its absence doesn't withdraw it.
  ASSERT_EQ(both.Size(), 2u);
  // The last reply has shown him both, so leaving one out now does withdraw it.
  bo.Send<ReinforceModifyReq>({battle.id, shared, {{both[1].id, FUEL}}});
  EXPECT_EQ(bo.Last<ReinforceModifyRep>().selected.Size(), 1u) << "what he has seen he can withdraw";

  using namespace kx::ls::protocol::supply;
  for (Client* officer : {&me, &bo}) officer->Send<SupplyListReq>({shared});
  me.Send<SupplySwitchReq>({shared, false, true});
  bo.Send<SupplySwitchReq>({shared, true, false});
  const auto switches = bo.Last<SupplySwitchRes>();
  // Each switched one thing off and sent the other as he had last seen it. Bo's "on" must not undo
  // what Ada has just switched off, so both are off in the end.
  EXPECT_FALSE(switches.autotoggle || switches.airdropToggle);
}

TEST_F(FieldGangsTest, TechnologyCountsWhileOneIsAMemberAndItsUpkeepIsPaid) {
  constexpr int32_t COMMON_CAUSE = 1, SHARED_YARDS = 2, MAUS_STUDY = 11;
  FormOtters();
  const Unit& tank = Put(Kind::STUART, At(0));
  // Finds what the client's arsenal offers of one weapon. If it isn't offered, an empty entry
  // comes back whose type isn't the weapon's, which is what the checks for MAUS rely on. The
  // client must own an arsenal.
  const auto offerOf = [](const Client& client, int32_t weapon) {
    const auto units = client.commander.battle.UnitsOf(client.commander.id);
    const auto offers = ListWeapons(
        client.commander, **std::ranges::find(units, Kind::ARSENAL, [](const Unit* unit) { return unit->kind.id; }));
    const auto found = std::ranges::find(offers, weapon, &CreateUnitInfo::type);
    return found == offers.end() ? CreateUnitInfo() : *found;
  };
  // Measured before any research, as the base for the factors below.
  const float attack = tank.figures.attack, time = offerOf(bo, Kind::RIFLEMEN).time;
  EXPECT_NE(offerOf(bo, Kind::MAUS).type, Kind::MAUS);

  AllianceResearch& research = FindAlliance(world, otters)->research;
  research.studied = {COMMON_CAUSE, SHARED_YARDS, MAUS_STUDY};
  // The study of the MAUS is only among those studied: it unlocks a weapon and needs no running
  // effect.
  research.effects = {COMMON_CAUSE, SHARED_YARDS};
  Pass(1);
  // One effect adds 3 per cent to the attack, the other makes production 5 per cent faster, so the
  // time is divided by 1.05 and not cut by 5 per cent.
  EXPECT_FLOAT_EQ(tank.figures.attack, attack * 1.03f);
  EXPECT_FLOAT_EQ(offerOf(bo, Kind::RIFLEMEN).time, time / 1.05f);
  EXPECT_EQ(offerOf(bo, Kind::MAUS).type, Kind::MAUS);
  EXPECT_TRUE(HasBlueprint(bo.commander, Kind::MAUS));
  EXPECT_FALSE(HasBlueprint(cy.commander, Kind::MAUS));

  me.Send<BattlefieldKickOffGangReq>({bo.commander.id});
  Pass(1);
  // The dismissed member loses the benefits within a second, although peace with his former allies
  // goes on for a while.
  EXPECT_FLOAT_EQ(offerOf(bo, Kind::RIFLEMEN).time, time);
  EXPECT_NE(offerOf(bo, Kind::MAUS).type, Kind::MAUS);
  EXPECT_TRUE(bo.Last<kx::ls::protocol::buff::RoleBuffList>().nbuffs.IsEmpty());

  research.isUpkeepPaid = false;
  Pass(1);
  // Ada is still a member, so here it is the unpaid upkeep alone that takes the bonus from her
  // tank.
  EXPECT_FLOAT_EQ(tank.figures.attack, attack);
}

}  // namespace
}  // namespace server
