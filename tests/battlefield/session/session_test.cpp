/*
 * Checks how the managers of a battle session turn messages of the server into state and events.
 * Most tests enter a battle, push messages by hand and then read the managers; a small counter
 * hooked to an event shows how often it was raised, which catches events that are raised twice or
 * without a change. The last test needs no battle and drives the stages of the frame updates
 * directly.
 */
#include "app/scenes/Game.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "battlefield/session/GameManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "tests/battlefield/battle.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace ls::protocol::gang;
using namespace ls::protocol::login;
using namespace ls::protocol::relation;
using client::protocol::SynCityList;
using testing::ElementsAre;

// The kind sits in the top four bits and the number below them, so IdOf(2, 1) is 2 * 2^60 + 1. The
// number has to stay below 2^60, or it would change the kind.
constexpr int64_t IdOf(int64_t kind, int64_t number) { return kind << 60 | number; }

/// Counts how often an event is raised.
struct Tally : Referable {
  void Count() { ++count; }
  // For events that hand over an argument, which is ignored here; the caller names its type, as in
  // CountWith<int32_t>.
  template <class Argument>
  void CountWith(Argument) {
    ++count;
  }
  int count = 0;
};

// Every test starts inside a battle. If entering fails, the assertion in SetUp() ends the test
// before its body runs.
struct BattleSessionTest : BattleTest {
  void SetUp() override { ASSERT_TRUE(EnterBattle()); }
  static PlayerInfo& Me() { return PlayerManager::Instance()->MainPlayer(); }
};

TEST_F(BattleSessionTest, IsLeftAndFoundAgain) {
  const Vec3 elsewhere = Capital() + Vec3{300, 0, 0};
  const std::string name = Me()._name;
  EXPECT_TRUE(GameDataManager::IsInBattle());
  LookAt(elsewhere, 2);
  // Several visits, so that objects left behind by one of them would add up and exceed the count
  // taken before leaving.
  for (int visit = 0; visit < 3; ++visit) {
    const size_t objects = World::Current().Roots().size();
    Game::ReturnLobby();
    ASSERT_TRUE(EnterBattle());
    EXPECT_EQ(Me()._name, name);
    EXPECT_EQ(Eye().TargetLogicPos(), elsewhere);
    EXPECT_EQ(Eye().LayerIndex(), 2);
    EXPECT_LE(World::Current().Roots().size(), objects);
  }
  server->EndSessions();  // he has signed in elsewhere
  EXPECT_THAT(WaitForBox(), testing::HasSubstr("You were signed out"));
}

TEST_F(BattleSessionTest, EntersTheWorldOnce) {
  Tally entries;
  Game::OnEnterWorld.Add(&entries, &Tally::Count);
  // The world was already entered in SetUp(). A second view moves the camera and the map id, with
  // the two coordinates becoming x and z, but must not raise the event again.
  Push<SynRoleView>({.mapId = {7, 8}, .view = {.target = {900, 800}, .distance = 1}});
  Pass(1);
  EXPECT_EQ(Eye().TargetLogicPos(), (Vec3{900, 0, 800}));
  EXPECT_EQ(Game::Instance()->CurrentMapId().instance, 8);
  EXPECT_EQ(entries.count, 0);
}

TEST_F(BattleSessionTest, KeepsTheRolesCurrencies) {
  Tally syncs, diamonds;
  PlayerManager::Instance()->OnSynMainPlayer.Add(&syncs, &Tally::Count);
  Me().OnDiamondChanged.Add(&diamonds, &Tally::CountWith<int32_t>);
  // An empty update and one that repeats the present amount: together they raise one sync and no
  // change of diamonds.
  Push<SynRoleInfoDynamic>({});
  Push<SynRoleInfoDynamic>({{{1, Me()._diamond()}}});
  EXPECT_EQ(syncs.count, 1);
  EXPECT_EQ(diamonds.count, 0);

  // Key 2 feeds two places, the player's gold and the money of the lobby's role, hence the 2 that
  // is expected twice. Key 3 is the player's money, 4 his crystal and 5 the VIP level.
  Push<SynRoleInfoDynamic>({{{1, 12345}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {6, 6}}});
  EXPECT_EQ(diamonds.count, 1);
  const auto& role = GameLobbyManager::RoleData;
  EXPECT_THAT((std::array{Me()._diamond(), Me()._gold, role.money, Me()._money, Me()._crystal, role.vipLevel}),
              ElementsAre(12345, 2, 2, 3, 4, 5));
}

TEST_F(BattleSessionTest, TellsOfACityThatHasLostItsProtection) {
  // A city under protection buff 2 for the given seconds; zero means that it has run out.
  const auto city = [](int32_t instance, int64_t seconds) {
    return CityAttr{.id = {Me()._id, instance},
                    .name = "City" + std::to_string(instance),
                    .nbuffs = {{.buffId = 2, .lifetime = seconds}}};
  };
  PlayerManager::SetProtectIds({});
  // Of the three cities one belongs to a gang: it counts in _cities but not in _citiesMine. City 3
  // is sent last and still comes first, as the own cities are ordered by instance.
  Push<SynCityList>({Me()._id, {city(5, 60), {.id = {IdOf(MapObjId::GANG, 1), 4}}, city(3, 60)}});
  EXPECT_THAT(PlayerManager::GetProtectIds(), ElementsAre(3, 5));
  EXPECT_TRUE(Me().HasProtectCity());
  EXPECT_EQ(Me()._cities.Size(), 3);
  EXPECT_EQ(Me()._citiesMine.Size(), 2);
  EXPECT_EQ(Me()._citiesMine.First().id.instance, 3);

  Push<SynCityList>({Me()._id + 1, {city(9, 0)}});
  EXPECT_EQ(Me()._cities.Size(), 3) << "another role's list";

  // City 3 was among the protected ones and now has no time left, so the box names it and only 5
  // remains.
  Push<SynCityList>({Me()._id, {city(5, 60), city(3, 0)}});
  EXPECT_THAT(WaitForBox(), testing::HasSubstr("City3"));
  EXPECT_THAT(PlayerManager::GetProtectIds(), ElementsAre(5));
}

TEST_F(BattleSessionTest, FindsTheCityOfABuilding) {
  const int64_t me = Me()._id, stranger = me + 1;
  Me()._cityinfos = {{.id = {me, 1}, .affiliatedBuilds = {2}},
                     {.id = {me, 3}, .terBuildIdSet = {{4, {5}}}},
                     {.id = {stranger, 6}, .affiliatedBuilds = {7}}};
  // Expected is the instance of the city, with 0 for none. A building is found as the city itself,
  // among its affiliated builds, or as key or member of terBuildIdSet: 4 and 5 both lead to city
  // 3. The owner has to match, so {me, 6} finds nothing, and a stranger's city is found by its own
  // id but not by its affiliated building 7.
  const std::pair<MapObjId, int32_t> cases[] = {{{me, 1}, 1},       {{me, 2}, 1},      {{me, 4}, 3},
                                                {{me, 5}, 3},       {{me, 6}, 0},      {{stranger, 6}, 6},
                                                {{stranger, 7}, 0}, {{stranger, 2}, 0}};
  for (const auto& [building, expected] : cases) {
    const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(building);
    EXPECT_EQ(city ? city->id.instance : 0, expected) << building.instance;
  }
}

TEST_F(BattleSessionTest, KnowsFriendFromFoe) {
  using enum DiplomacyType;
  DiplomacyManager& relations = *DiplomacyManager::Instance();
  const int64_t npc = IdOf(MapObjId::NPC, 1), ours = IdOf(MapObjId::GANG, 1), theirs = ours + 1, third = ours + 2;
  const auto of = [&](int64_t player, int64_t gang = -1) { return relations.GetDiplomacy(player, gang, 0); };
  Tally changes;
  relations.OnDiplomacyChange.Add(&changes, &Tally::CountWith<DiplomacyManager&>);

  // Some ids stand in two lists to show which one wins: 1 is friend before enemy, and 2 is enemy
  // before neutral. The player himself remains Owner although he is listed under surrenders, the
  // NPC remains an enemy although listed as a friend, and 5, who is in no list, falls back to
  // Enemy.
  Push<SynRelationship>({.enemies = {1, 2}, .friends = {1, npc}, .neutrals = {2, 3}, .surrenders = {4, Me()._id}});
  EXPECT_THAT((std::array{of(Me()._id), of(1), of(2), of(3), of(4), of(5), of(npc), of(3, theirs)}),
              ElementsAre(Owner, Friend, Enemy, Neutral, Surrender, Enemy, Enemy, Neutral));
  EXPECT_EQ(changes.count, 0);

  // Player 3 is both added to and removed from the friends and ends up as one, so removals have to
  // be applied before additions. Player 2 is still in the list of neutrals once he is no enemy,
  // the unknown 99 does no harm, and surrender outweighs the friendship with 1.
  Push<RelationChange>({.remenemies = {2, 99}, .addfriends = {3}, .remfriends = {3}, .addsurrenders = {1}});
  EXPECT_THAT((std::array{of(1), of(2), of(3)}), ElementsAre(Surrender, Neutral, Friend));

  // A gang's relation goes before the personal one: 3 is a friend by himself, neutral as a member
  // of theirs and an enemy as a member of third, which is not listed. Surrender still outweighs
  // the gang, as 4 shows, and the own gang is friendly even when listed among its enemies.
  Push<SynGangRelationship>({.gangId = ours, .enemies = {ours}, .neutrals = {theirs}});
  EXPECT_THAT((std::array{of(5, ours), of(3, theirs), of(3, third), of(3), of(4, ours)}),
              ElementsAre(Friend, Neutral, Enemy, Friend, Surrender));

  Push<NotifyGangRelationshipChange>({theirs, third, 2});
  EXPECT_EQ(of(5, theirs), Neutral) << "a matter between others";
  Push<NotifyGangRelationshipChange>({theirs, ours, 2});
  EXPECT_EQ(of(5, theirs), Friend);
  // The own gang may stand on either side of the notice. 9 is no known relation, so the entry
  // falls back to the default.
  Push<NotifyGangRelationshipChange>({ours, theirs, 9});
  EXPECT_EQ(of(5, theirs), Enemy) << "back to the battlefield's default";
  // Five messages have followed the first list, but only three changes are reported.
  EXPECT_EQ(changes.count, 3);

  EXPECT_EQ(DiplomacyManager::ParseDefaultRelation("2,1"), Friend);
  EXPECT_EQ(DiplomacyManager::ParseDefaultRelation("4"), Neutral);
  EXPECT_EQ(DiplomacyManager::ParseDefaultRelation(""), Neutral);
}

TEST_F(BattleSessionTest, CountsDownTheTimeLeftAndKnowsTheStages) {
  GameManager& game = *GameManager::Instance();
  ASSERT_TRUE(Wait([&] { return game.RankData().leftTime > 0; })) << "it asks by itself";
  // The time is kept in coarse steps: 70'000 is stored as 60'000, and eleven seconds later, with
  // about 59'000 left, it stands at 30'000. Pushing while a countdown is already running also
  // shows that the new one replaces it.
  Push<GameManager::LogicRankRep>({.roleRank = 4, .leftTime = 70'000});
  EXPECT_EQ(game.RankData().leftTime, 60'000);
  Pass(11);
  EXPECT_EQ(game.RankData().leftTime, 30'000) << "it changes with the minute, and only one countdown runs";
  Push<GameManager::VictoryProgress>({.leftTime = 20'000});
  EXPECT_EQ(game.RankData().leftTime, 20'000) << "the race and the ranks stand side by side";

  Tally syncs;
  game.OnSynLogicRankData.Add(&syncs, &Tally::Count);
  // The rank is already 4 from the message above, so just one of these two calls brings anything
  // new.
  game.SetRankData(4, 0);
  game.SetRankData(4, 2);
  EXPECT_EQ(syncs.count, 1);

  game.StagePrizeMap = GameManager::GetStagePrizeMap(-1);
  EXPECT_EQ(game.GetCurStage(500), 1);
  // The stages need 100, 200 and 300 points. With 150 the first is done and the second is current;
  // exactly 300 completes the third, and the result is then one past the last stage.
  for (const int32_t stage : {1, 2, 3}) game.StagePrizeMap.Add(stage, {.needVPoint = stage * 100});
  EXPECT_THAT((std::array{game.GetCurStage(0), game.GetCurStage(150), game.GetCurStage(300)}), ElementsAre(1, 2, 4));
}

TEST(FrameUpdateManager, HoldsBackLaterStagesUntilEachHasHadItsTurn) {
  using enum UpdaterLevel;
  FrameUpdateManager stages;
  // Only level3 is ever set and released. The later levels report busy all the same, because their
  // turn has not come yet, while level2 lies before it and is free.
  stages.SetState(level3, true);
  stages.SetState(level3, false);
  const auto isBusy = [&](UpdaterLevel level) { return stages.GetLevelState(level); };
  EXPECT_THAT((std::array{isBusy(level2), isBusy(level3), isBusy(level4), isBusy(level5)}),
              ElementsAre(false, false, true, true));
}

}  // namespace
}  // namespace kx
