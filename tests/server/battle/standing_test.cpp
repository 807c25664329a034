// Places, exile, victory points and ranks.

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/prizepool.hpp"
#include "protocol/ls/situation.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/mail.hpp"
#include "server/words.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::area;
using namespace kx::ls::protocol::battlearrange;
using namespace kx::ls::protocol::prizepool;
using namespace kx::ls::protocol::situation;

struct StandingTest : FieldTest {};

// The loop admits roles until HasRoomFor(0) says no, and none of them asks for a place meanwhile.
// Each admitted commander counts against the free starts although he has no capital yet, so the
// battle closes at 8 commanders and nobody who settles late finds the map full.
TEST_F(StandingTest, StartsAreKeptForThoseWhoHaveNotAskedYet) {
  // The table's player limit is raised far above 8, so that it can't be what ends the loop below.
  world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.At(GANNET_STRAIT).playerLimit = 50;
  std::vector<Commander*> waiting;
  while (battle.HasRoomFor(0)) waiting.push_back(&battle.Admit(NewRole("Bo")));
  EXPECT_EQ(battle.commanders.size(), 8u);
  Pass(2);
  // The commanders settle one after another in the same battle, so each call must succeed with the
  // places of the earlier ones already taken. Waiting without a capital isn't exile either.
  for (Commander* commander : waiting) {
    EXPECT_FALSE(commander->Capital() || IsInExile(*commander));
    EXPECT_TRUE(Settle(*commander));
  }
}

TEST_F(StandingTest, TheSituationTellsWhereTheTownIsStillToCome) {
  const auto sites = battle.ground.Sites();
  // The result of the search is used without a check, so the field must have at least one free
  // start.
  const Site& free = *std::ranges::find_if(sites, [&](const Site& site) { return IsFreeStart(battle, site); });
  const auto nameAt = [&](int32_t territory) {
    return me.Ask<CityBelongInfoReq, CityBelongInfoRes>({territory}).cityName;
  };
  // A start that nobody has taken is described by the open-ground words around the site's name,
  // while a territory with a capital answers with the name of that town.
  EXPECT_EQ(nameAt(free.territory), Words("SITUATION_OPEN_GROUND", free.name));
  EXPECT_EQ(nameAt(Capital().territory), Capital().seen.name);
}

// The capital is lost twice. The first time Ada chooses a new area and gets a capital there; the
// second time she lets the time run out and is put out of the battle for good.
TEST_F(StandingTest, AnExileBeginsAnewWhereThereIsRoomOrIsOutInTheEnd) {
  HandOver(Capital(), RAIDERS);
  EXPECT_TRUE(me.Last<SynCityList>().born);
  me.Send<AreaJoinReq>({99});
  EXPECT_EQ(me.Complaint(), AreaIsFull);
  // These 300 must not count towards the second exile. If they did, 300 + 590 would be past the
  // limit and the check after Pass(590) would fail.
  Pass(300);
  me.Send<AreaJoinReq>({3});
  EXPECT_EQ(battle.ground.FindSite(Capital().territory)->area, 3);

  ClearStage(battle);
  HandOver(Capital(), RAIDERS);
  // The limit lies between 590 and 605 after the loss: she is still in the battle at the first
  // check and has given up at the second.
  Pass(590);
  EXPECT_FALSE(me.commander.hasGivenUp);
  Pass(15);
  EXPECT_TRUE(me.commander.hasGivenUp);
  EXPECT_EQ(me.Take<NotifyURKicked>().size(), 1u);
  // Once a commander has given up, Settle refuses him, even if there is room.
  EXPECT_FALSE(Settle(me.commander));
}

TEST_F(StandingTest, LandAndFightsEarnWhatTheTableSays) {
  Unit& village = FindUnit(VILLAGERS, Kind::VILLAGE);
  // The name is copied before the village changes hands, because the log is compared with it at
  // the end.
  const kxio::Text name = village.seen.name;
  HandOver(village, me.commander.id);
  Pass(121);
  // The capture pays 10 once, and 121 is long enough for two payments for land of 5 + 2 each,
  // which makes 24 for building.
  EXPECT_EQ(ScoreOf(me.commander).building, 10 + 2 * (5 + 2));
  Unit& enemy = Put(Kind::RIFLEMEN, At(0), Side::Enemy);
  const kxio::Text land = Words("POINTS_FOR_LAND"), troop = Words("POINTS_FOR_TROOP", enemy.kind.name);
  Beat(enemy, &Put(Kind::STUART, At(50)));
  Pass(1);
  EXPECT_EQ(ScoreOf(me.commander).fighting, 2);
  // The progress message adds both kinds of points: 24 for building and 2 for fighting give 26.
  EXPECT_EQ(me.Last<BattlefieldVictoryProgressRes>().ownerWinPoint, 26);

  std::vector<kxio::Text> deeds;
  // The words for a deed are the last parameter of its log entry.
  for (const auto& gain : me.Ask<PersonalBattlefieldLogReq, PersonalBattlefieldLogRes>({}).logs)
    deeds.push_back(gain.paramMap.Last().value);
  // The newest entry comes first, and each payment for land has a single entry, however many
  // places it pays for.
  EXPECT_EQ(deeds, (std::vector{troop, land, land, Words("POINTS_FOR_CAPTURE", name)}));
}

TEST_F(StandingTest, ListsAndMapTellWhoLeadsAndWhoGaveUp) {
  Commander &second = battle.Join(NewRole("Bo")), &quitter = battle.Join(NewRole("Cy"));
  Pass(2);
  Earn(second, {.fighting = 5});
  // Cy gets ten times Bo's points, so he would lead if points alone decided. Having surrendered,
  // he comes last all the same, and his change of rank stays 0.
  Earn(quitter, {.fighting = 50});
  Surrender(quitter);
  const auto list = me.Ask<LogicAllMemberRankReq, LogicAllMemberRankRep>({}).allMemberList;
  std::vector<std::tuple<std::string, int32_t, bool>> lines;
  for (const auto& member : list) lines.emplace_back(member.name.Stored(), member.rankChange, member.isQuit);
  EXPECT_EQ(lines, (decltype(lines){{"Bo", 1, false}, {"Ada", -1, false}, {"Cy", 0, true}}));
  EXPECT_EQ((me.Ask<LogicRankReq, LogicRankRep>({}).roleRank), 2);

  // The cities are keyed by the territory of their capital. Cy's capital is looked up after his
  // surrender, so giving up must leave it standing.
  const auto cities = me.Ask<SituationDiagramReq, SituationDiagramRes>({}).cities;
  EXPECT_EQ(cities.At(Capital().territory), 0x21);
  EXPECT_EQ(cities.At(second.Capital()->territory), 0x01);
  EXPECT_EQ(cities.At(quitter.Capital()->territory), 0x75);
}

TEST_F(StandingTest, AStagesPrizeIsGivenOnceAndOnlyWhenReached) {
  const auto collect = [&](int32_t stage) {
    return me.Ask<SingleBattleGainCampStagePrizeReq, SingleBattleGainCampStagePrizeRep>({stage}).result;
  };
  const int32_t money = me.commander.role.money;
  // 100 points reach stage 1 but not stage 2, so the same helper shows all three answers: not
  // earned, paid, and paid before.
  Earn(me.commander, {.building = 100});
  EXPECT_EQ(me.Last<SingleBattleCheckCampStagePrizeRep>().serverCurStage, 1);
  EXPECT_EQ(collect(2), NotEarnedYet);
  EXPECT_EQ(collect(1), Success);
  EXPECT_EQ(collect(1), CollectedAlready);
  EXPECT_EQ(me.commander.role.money, money + 100);

  Earn(me.commander, {.building = 300});
  // At its end the battle mails the prize of a stage that was reached but not collected, and
  // counts it as collected. Asking for stage 2 afterwards therefore can't pay it a second time.
  battle.End();
  EXPECT_EQ(collect(2), CollectedAlready);
  EXPECT_EQ(CountIn(me.commander.role.State<Mailbox>().mails.Last().goods, Good::GOLD), 200);
}

}  // namespace
}  // namespace server
