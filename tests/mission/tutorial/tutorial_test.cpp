// The tutorial, through the whole client.

#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/random.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/kinds.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelPolicyGuideRoot.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "mission/tutorial/BuildListReqHandle.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "resources/Localization.hpp"
#include "tests/app/client.hpp"
#include "tests/mission/hand.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace tutorial;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Starts each test in the tutorial's first mission, reached through the lobby as a player would.
// From there a test either follows the guide's hand or sends requests of its own.
struct TutorialTest : ClientTest {
  void SetUp() override {
    ASSERT_TRUE(EnterLobby());
    EnterTutorial();
  }

  // Also called from the middle of tests, to enter a second time. An ASSERT that fails in here
  // ends this method only.
  void EnterTutorial() {
    // A fixed seed, so that each run draws the same numbers.
    Random::Main().Seed(1);
    Picture("tutorial_lobby");
    Tap(Localization::Get("HOME_TUTORIAL"));
    ASSERT_TRUE(Wait([] { return bool(ActorManager::Instance()); }));
    SocketWorker::IsTracing = true;
    // Cleared only once the battlefield is up, so what the lobby has sent before doesn't count as
    // sent by the tutorial.
    ClearLog();
    ASSERT_TRUE(WaitFor(Localization::Get("BTN_START_GAME")));
    Tap(Localization::Get("BTN_START_GAME"));
    ASSERT_TRUE(Wait([] { return Goal() != 0; }));
  }

  // The id of the current mission, or 0 while there is none, so it can be polled before the battle
  // begins and between missions.
  static int32_t Goal() {
    const auto missions = BattleMissionManager::Instance();
    return missions && missions->CurGoalMission() ? missions->CurGoalMission()->Id() : 0;
  }
  static bool ShowsResult() {
    return bool(UIManager::Instance()->_anchorCenter->Find("panelNewBattlefieldResult(Clone)"));
  }
  static Ref<Actor> ActorOf(const MapObjId& id) { return ActorManager::Instance()->TryGetActor(id); }
  /// The sizes of the player's troops or buildings of a kind.
  static std::vector<int32_t> Own(int32_t weapon) {
    std::vector<int32_t> sizes;
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->WeaponType() == weapon) sizes.push_back(actor->Attr().curNum);
    }
    return sizes;
  }

  /// Money, people and steel, as the player knows them.
  static std::vector<int64_t> Stocks() {
    // The order is fixed, since the tests compare the three by position. Only the first city is
    // looked at.
    const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
    const auto& inCity = player._cityinfos.First().resMap;
    return {player._money, inCity.At(Good::PEOPLE).num, inCity.At(Good::STEEL).num};
  }
  static std::vector<int64_t> Spent(std::vector<int64_t> before) {
    // Before minus now, so what was paid is positive and a gain would be negative. The parameter
    // is a copy, which leaves the caller's own figures alone.
    std::ranges::transform(before, Stocks(), before.begin(), std::minus());
    return before;
  }

  /// Game time stands still while the ground is being painted, since no actor comes to life meanwhile.
  void Watch(float seconds) {
    // The loader is looked up anew at each check, because it may go away during the wait.
    if (TerrainLoader::Instance()) Wait([] { return !TerrainLoader::Instance() || TerrainLoader::IsIdle(); });
    Pass(seconds);
  }

  /// Taps what the hand shows, and nothing else. A mission has two minutes.
  bool FollowTheHandUntil(const std::function<bool()>& isDone) {
    constexpr int MOST_LOOKS = 240;
    // 240 looks of half a second make the two minutes. The count starts again with each new
    // mission, so a long tutorial doesn't run out of time.
    for (int looks = 0; looks < MOST_LOOKS; ++looks) {
      // Where the hand was half a second ago. It is tapped only if it has moved less than 2 pixels
      // since, as a tap at a hand still gliding would miss its target.
      const std::optional<Vec2> before = HandPixels();
      Watch(0.5f);
      if (isDone()) return true;
      // Notes a mission when it first appears and skips the 0 in between, so each change is listed
      // once.
      if (Goal() != 0 && (goals.empty() || goals.back() != Goal())) {
        goals.push_back(Goal());
        looks = 0;
      }
      const std::optional<Vec2> hand = HandPixels();
      const bool isShown = hand && before && (*hand - *before).Length() < 2;
      // A picture before each tap, and of every tenth look without one (6, 16, 26), so that a long
      // wait can be seen too.
      if (isShown || looks % 10 == 6) Picture(fmt::format("tutorial_{:03}", ++pictures));
      if (isShown) Tap(*hand);
    }
    Picture("tutorial_stuck");
    return false;
  }

  // Grows across calls of FollowTheHandUntil, so a test may stop on the way and still compare the
  // whole course at the end.
  std::vector<int32_t> goals;
  int pictures = 0;
};

struct AnyScreenTutorialTest : TutorialTest, testing::WithParamInterface<std::pair<int, int>> {
  // The size must be set in the constructor, because SetUp already starts the client with it.
  AnyScreenTutorialTest() { std::tie(width, height) = GetParam(); }
};

// 16:9 and 4:3, as the places the hand points at depend on the layout.
INSTANTIATE_TEST_SUITE_P(WideAndNarrow, AnyScreenTutorialTest,
                         testing::Values(std::pair(1280, 720), std::pair(1024, 768)));

TEST_P(AnyScreenTutorialTest, IsFinishedByFollowingTheHandAndAsksNoServer) {
  const std::string sent = "<<-- Send";
  ASSERT_TRUE(FollowTheHandUntil([] { return PanelPolicyGuideRoot::isInit && HandPixels(); })) << "stuck in " << Goal();
  EXPECT_TRUE(CanTap("Skip")) << "also during the lesson about policies";
  ASSERT_TRUE(FollowTheHandUntil(ShowsResult));
  EXPECT_THAT(goals, ElementsAre(DESTROY_CENTRE, CAPTURE_CENTRE, BUILD_BASE, FORM_TROOP, BUILD_TOWER, USE_POLICY));
  EXPECT_TRUE(ActorOf(OWN_CENTRE) && ActorOf(FACTORY) && !ActorOf(ENEMY_CENTRE));
  EXPECT_THAT(Own(Kind::RIFLEMEN), testing::Contains(200));
  EXPECT_EQ(Own(Kind::GUN_TOWER).size(), 1u);
  // 40 to 60 percent of its full strength: damaged, but not destroyed.
  EXPECT_THAT(ActorOf({ENEMY, 3008})->Hp(), testing::AllOf(testing::Ge(240), testing::Le(360))) << "of 600";
  EXPECT_TRUE(Shows(Localization::Get("BATTLE_FIELD_RESULT_WIN")));
  EXPECT_FALSE(Shows(Localization::Get("MAIL_COLLECT"))) << "no server would pay it";
  EXPECT_THAT(Logged(), Not(HasSubstr(sent)));
  EXPECT_TRUE(SocketWorker::Instance()->IsBattleLost());

  ASSERT_TRUE(FollowTheHandUntil([] { return !ActorManager::Instance(); }));
  ASSERT_TRUE(WaitForLobby());
  // The same trace does show up once the lobby is back, which proves that its absence before was
  // no failure of the log.
  EXPECT_THAT(Logged(), HasSubstr(sent));
  EnterTutorial();
  EXPECT_EQ(Goal(), DESTROY_CENTRE) << "it can be played again";
}

TEST_F(TutorialTest, GoesOnWhereItWasLeftAndCanBeSkipped) {
  ASSERT_TRUE(FollowTheHandUntil([] { return Goal() == FORM_TROOP; }));
  GameDataManager::BattleInstanceId = 1;
  EXPECT_FALSE(GameDataManager::IsInBattle()) << "the next start would lead to his last battle";
  // Starts the client anew without leaving the tutorial first, so only the saves can lead back to
  // the mission.
  Start();
  ASSERT_TRUE(WaitForLobby());
  ASSERT_TRUE(CloseTodaysEvents());
  EnterTutorial();
  EXPECT_EQ(Goal(), FORM_TROOP);
  EXPECT_TRUE(ActorOf(OWN_CENTRE) && ActorOf(FACTORY));
  EXPECT_TRUE(engine::GetFiles().Has(GetPathByPid(ls::protocol::army::StockInfoReq::PROTOCOL_TYPE)));
  ASSERT_TRUE(FollowTheHandUntil([] { return Shows(Localization::Get("FORM_TROOP_FORM")); }));
  for (const char* service : {"TROOP_INFO_TAB_FILL_UP", "TROOP_LIST_OFFICERS"})
    EXPECT_FALSE(Shows(Localization::Get(service))) << "nobody would answer";
  ASSERT_TRUE(FollowTheHandUntil([] { return Goal() == BUILD_TOWER && HandPixels(); }));
  // Troops only, without buildings: the number that the top bar sets against its limit of 100.
  const auto troops = std::ranges::count_if(ActorManager::Instance()->Actors(), [](const auto& entry) {
    return entry.second->IsMy() && entry.second->IsTroop();
  });
  EXPECT_TRUE(Shows(fmt::format("{}/100", troops))) << "in the top bar";

  const std::string question = Localization::Get("SKIP_TEACH_BATTLE_TIP");
  Tap("Skip");
  EXPECT_TRUE(Shows(question));
  Picture("tutorial_skip");
  Tap("Cancel");
  // Cancelling must leave the guide as it was.
  EXPECT_TRUE(PanelGuide::Instance());
  Tap("Skip");
  Tap("OK");
  // Skipping has to do both: show the result and take down the tutorial's manager.
  ASSERT_TRUE(Wait([] { return ShowsResult() && !TeachBattleManager::Instance(); }));
  ASSERT_TRUE(FollowTheHandUntil([] { return !ActorManager::Instance(); }));
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(TutorialTest, ShowsTheWayAgainToWhoCallsOffHisAttack) {
  const auto isAiming = [] { return CommandManager::Instance()->isShowCancel; };
  // Stops in the middle of an attack, when the target is still to be chosen. Once that is called
  // off, the hand must lead back to an earlier step, or the mission's two minutes run out.
  ASSERT_TRUE(FollowTheHandUntil([&] { return isAiming() && HandPixels(); }));
  CommandManager::Instance()->StopCurrentCommand();
  EXPECT_TRUE(FollowTheHandUntil([] { return Goal() == CAPTURE_CENTRE; }));
}

/// He captures the town without a shot, builds before he is asked to, and lets all work take its time.
TEST_F(TutorialTest, StandsAPlayerWhoGoesHisOwnWay) {
  using namespace ls::protocol;
  const auto isTold = [this](int32_t code) { return WaitFor(Localization::GetErrMsg(code)); };
  // Long times go by in frames of a quarter second: 50 seconds are 200 frames.
  const auto letPass = [this](int seconds) { Frame(seconds * 4, 0.25f); };
  const auto submitUpTo = [this](int32_t goal) {
    const std::string reward = Localization::Get("MISSION_OP_GET_REWARDS");
    // Does without the hand, as the guide has ended by then: collects a reward whenever one is
    // offered and otherwise lets half a second pass. Gives up after 120 looks.
    for (int looks = 0; Goal() != goal && looks < 120; ++looks) Shows(reward) ? Tap(reward) : Watch(0.5f);
    return Goal() == goal;
  };
  ASSERT_TRUE(FollowTheHandUntil([] { return bool(HandPixels()); }));
  PanelGuide::FinshGuideByTask();
  for (const char* figure : {"head", "info/3LabelTroops", "info/4LabelLeadPoint"}) {
    Tap(guide_paths::HUD.Find(std::string("TopLeft/") + figure));
    // These figures must not open a wait for a server's answer, which would block the screen.
    EXPECT_FALSE(UIManager::IsWaiting()) << figure;
  }

  constexpr Vector2D IN_THE_SEA{3800, 300};
  SocketWorker::Send<client::protocol::MoveFindPathReq>(
      {OCCUPIER, {}, ActorOf(OCCUPIER)->ServerPosLogic(), IN_THE_SEA});
  EXPECT_TRUE(isTold(19));
  SocketWorker::Send<army::OccupyReq>({OCCUPIER, ENEMY_CAMP});
  EXPECT_TRUE(isTold(131));
  SocketWorker::Send<army::OccupyReq>({OCCUPIER, ENEMY_CENTRE});
  // No frame has passed since the request, so it is handled within Send itself.
  EXPECT_TRUE(MoveToEnterHandle::isOccypying);
  Watch(4);
  std::vector<int64_t> before = Stocks();
  // The barracks is accepted and becomes FACTORY. The tower ordered right behind it is refused
  // with 143 and must cost nothing.
  SocketWorker::Send<army::CreateCommonBuildingReq>({Kind::BARRACKS, {2081, 2644}});
  SocketWorker::Send<army::CreateCommonBuildingReq>({Kind::GUN_TOWER, {2129, 2631}});
  EXPECT_TRUE(isTold(143));
  letPass(50);
  EXPECT_THAT(Spent(before), ElementsAre(110, 0, 100)) << "for the one that wasn't refused";
  EXPECT_TRUE(ActorOf(FACTORY)->HasState(MapObjState::Buiding));
  // Unfinished after 50 seconds and finished after 12 more.
  letPass(12);
  EXPECT_FALSE(ActorOf(FACTORY)->HasState(MapObjState::Buiding));
  ASSERT_TRUE(submitUpTo(FORM_TROOP));

  const auto formed = [] {
    std::vector<int32_t> sizes = Own(Kind::RIFLEMEN);
    std::erase_if(sizes, [](int32_t size) { return size > 200; });  // he came with a larger troop
    return sizes;
  };
  before = Stocks();
  // 30 and 171 would make 201, so the second is refused. The other three make 150, and only those
  // are paid for: 708 money and 332 people a man, no steel.
  for (const int32_t count : {30, 171, 50, 70}) {  // of 200 rifles, so the second order is too large
    SocketWorker::Send<army::CreateArmy>({.factoryId = FACTORY, .type = Kind::RIFLEMEN, .num = count});
  }
  letPass(470);
  EXPECT_THAT(Spent(before), ElementsAre(150 * 708, 150 * 332, 0));
  EXPECT_THAT(formed(), ElementsAre());
  // The orders are worked off one after another: nothing is ready after 470 seconds, and after 200
  // more only the 30 are.
  letPass(200);
  EXPECT_THAT(formed(), ElementsAre(30));
  // Finishes all that is still queued at once, so the 50 and the 70 appear together and in no
  // fixed order.
  BuildListReqHandle::diamondSpend();
  Watch(1);
  EXPECT_THAT(formed(), testing::UnorderedElementsAre(30, 50, 70));
  EXPECT_TRUE(submitUpTo(BUILD_TOWER));
  // At least 670 seconds under fire have brought it down to 1 and not to 0.
  EXPECT_EQ(ActorOf(OWN_CENTRE)->Hp(), 1) << "the garrison has fired at it all the while";

  // Guns do as well as a tower, once they are set up.
  const auto world = TeachBattleManager::GetTeachBattleProtocol<MoveToEnterHandle>();
  Random::Main() = Random(1);  // where they muster
  world->UpdateArmyActor(Kind::FIELD_GUN, 20);
  // The new troop is the last in the list, so its id has to be read before another one is added.
  const MapObjId guns = world->Data().enterList.Last().id;
  Watch(12);
  SocketWorker::Send<client::protocol::AttackToReq>({.id = guns, .dest = {2215, 2655}});
  const auto areSetUp = [&] { return ActorOf(guns)->HasState(MapObjState::SpecialBehavior1); };
  // Looks every tenth of a second, for a minute at most.
  for (int looks = 0; !areSetUp() && looks < 600; ++looks) Pass(0.1f);
  EXPECT_TRUE(areSetUp());
  EXPECT_TRUE(submitUpTo(USE_POLICY));
}

}  // namespace
}  // namespace kx
