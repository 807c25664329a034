/*
 * Plays lobby missions from three sides: by tapping through the client's windows, by sending bare
 * requests to the server, and by calling client code with made-up data. Deeds are counted straight
 * on the server's role, so no battle has to be fought. The client learns of them later, through an
 * answer or its next poll, which is why most steps wait for a text before they check a number.
 * Packets handed to SocketWorker put the client into states that the server itself does not hold.
 */
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/kinds.hpp"
#include "engine/data/storage.hpp"
#include "mission/CachedMissionData.hpp"
#include "mission/MissionTargets.hpp"
#include "mission/lobby/PanelDayMissions.hpp"
#include "mission/lobby/mission_shortcuts.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/missions/missions.hpp"
#include "tests/app/client.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::mission;
using server::Deed;

// Runs the client in its lobby. A deed counted here changes the server's role alone; the windows
// show it once the client has asked again.
struct LobbyMissionsTest : ClientTest {
  void Did(Deed deed, int32_t amount = 1) {
    OnRole([&](server::World& world, server::Role& role) { Count(world, role, deed, {.amount = amount}); });
  }
  // Looks below the topmost popup, so a window has to be open when this is called.
  static Ref<Object> InWindow(std::string_view name) { return UIManager::TopPopup()->FindDeep(name); }
};

TEST_F(LobbyMissionsTest, DailyOnesBringStarsAndAChestAndAreRefreshedFirstFreeThenForCrystals) {
  OneTime::PassMidnight();
  ASSERT_TRUE(EnterLobby());
  Did(Deed::JoinBattleTimes);
  Did(Deed::KillArmy, 700);
  Did(Deed::Build);
  const int32_t gold = Owned(Good::GOLD), crystals = Owned(Good::CRYSTALS);
  Tap("Missions");
  // The 700 killed are shown capped at the goal, 500/500, while one building of two leaves the
  // next mission open at 1/2.
  ASSERT_TRUE(WaitFor("Destroy enemies 500/500"));
  EXPECT_TRUE(Shows("Put up buildings 1/2"));
  // Finished missions bring their stars when they are submitted, so the chest isn't ready yet.
  EXPECT_FALSE(Shows("Ready"));
  Picture("daily");

  // Two of the three deeds finish a mission: the battle joined and the 700 killed. After a
  // submission the list is sorted again, so row "0" is looked up afresh in the second round.
  for (int i = 0; i < 2; ++i) {
    Tap(InWindow("0")->FindDeep("Submit"));  // what is finished stands first
    WaitForAnswers();
  }
  // 220 is what the two submitted missions pay together; the gold was noted before the first of
  // them.
  EXPECT_EQ(Owned(Good::GOLD), gold + 220);
  Tap("Ready");
  ASSERT_TRUE(WaitFor("Collected"));
  EXPECT_EQ(Owned(1001), 1);

  // Each free refresh has to change the texts of the window, and the crystals are compared after
  // the last one, so a charge in any round would show.
  for (int i = 0; i < PanelDayMissions::FreeRefreshCount(); ++i) {
    const auto before = ShownTexts(UIManager::TopPopup());
    Tap("Refresh");
    WaitForAnswers();
    EXPECT_NE(ShownTexts(UIManager::TopPopup()), before);
  }
  EXPECT_EQ(Owned(Good::CRYSTALS), crystals);
  EXPECT_TRUE(Shows("Destroy 500 enemies")) << "what was submitted stays";
  Picture("daily-refreshed");
  // With the free ones used up, the same button asks first. The 10 crystals are gone only after
  // the OK, and the wait allows for the answer.
  Tap("Refresh");
  Tap(Localization::Get("OK"));
  ASSERT_TRUE(Wait([&] { return Owned(Good::CRYSTALS) == crystals - 10; }));
}

TEST_F(LobbyMissionsTest, ARefreshWhoseAnswerIsLostShowsTheNewOnes) {
  ASSERT_TRUE(EnterLobby());
  Tap("Missions");
  ASSERT_TRUE(WaitFor("Refresh"));
  WaitForAnswers();
  // Taken after the answers are in; otherwise the first list arriving late would pass for a
  // refreshed one.
  const auto before = ShownTexts(UIManager::TopPopup());
  // The answer is what gets lost, not the request: the server has made its new list, and the
  // client must still come to show it after the box is closed.
  server->Break("RefreshDayMissionReq", {.loss = server::Trouble::Loss::Answer});
  Tap("Refresh");
  WaitForBox();
  Tap("OK");
  EXPECT_TRUE(Wait([&] { return !UIManager::IsWaiting() && ShownTexts(UIManager::TopPopup()) != before; }));
}

TEST_F(LobbyMissionsTest, MainOnesComeInTurnAndShowTheirRewards) {
  const Newcomer newcomer;
  // Made before the lobby is entered, so that the role arrives there with its first main mission
  // still open.
  ASSERT_TRUE(EnterLobby());
  ASSERT_TRUE(WaitFor("Join a battle"));
  EXPECT_FALSE(UIManager::Popuping());
  Pass(0.5f);
  Picture("lobby-flag");

  Tap("Join a battle");
  ASSERT_TRUE(WaitFor("1/9"));
  WaitForAnswers();
  Picture("missions");
  Tap(InWindow("Close"));
  // Noted before the deeds are counted, so that the difference below is the reward of the one
  // mission collected, 300.
  const int32_t gold = Owned(Good::GOLD);
  for (const Deed deed : {Deed::JoinBattleTimes, Deed::WinBattleTimes, Deed::FinishBattleTimes}) Did(deed);
  ASSERT_TRUE(WaitLong([] { return Shows("Mission complete"); })) << "the next poll tells of it";
  Picture("complete");
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Recruit an officer"));
  EXPECT_EQ(Owned(Good::GOLD), gold + 300);
  // An absence can't be waited for, so two seconds are left in which a second window could appear.
  Pass(2);
  EXPECT_FALSE(Shows("Mission complete")) << "one window after a first victory is enough";

  Did(Deed::RecruitOfficer);
  ASSERT_TRUE(WaitLong([] { return Shows("Mission complete"); }));
  Pass(0.3f);
  // The window is left without a tap on its button. That the mission was collected shows in the
  // flag going on from "Recruit an officer".
  Key("Escape");
  EXPECT_TRUE(Wait([] { return !Shows("Recruit an officer"); })) << "the back key collects, too";
}

TEST_F(LobbyMissionsTest, GoLeadsToAWindowOrSaysWhatIsMissing) {
  ASSERT_TRUE(EnterLobby());
  // The level is raised on the server and then asked for, as the client keeps its own copy in
  // RoleData and would otherwise go on with the old level.
  OnRole([](server::World&, server::Role& role) { role.level = 4; });
  GameLobbyManager::RequestSynRoleInfo();
  ASSERT_TRUE(Wait([] { return GameLobbyManager::RoleData.level == 4; }));
  // Walks the configured missions, so a new row is tested without a change here. Rows of other
  // types and those whose first target has no shortcut are passed over.
  for (const path::Mission& row : ResourceLoader::ConfigSets()._configMission) {
    const ExtMissionTarget target = ExtMission(row).Targets()[0];
    const bool isOfLobby = row.misType == ExtMission::Main || row.misType == ExtMission::Day;
    if (!isOfLobby || !HasShortcut(target.Type)) continue;
    FollowShortcut(target);
    WaitForAnswers();
    // This means something only if no popup is left from the row before, which is why the round
    // ends by removing them all.
    EXPECT_TRUE(UIManager::Popuping() || Shows(Localization::GetErrMsg(111))) << row.name.Get();
    Picture(fmt::format("go-{}", row.id));
    while (UIManager::TopPopup()) UIManager::RemovePopupPanel();
  }
}

TEST_F(LobbyMissionsTest, ARefusedOneIsOfferedAgain) {
  const Newcomer newcomer;
  ASSERT_TRUE(EnterLobby());
  ASSERT_TRUE(WaitFor("Join a battle"));
  // The client is told that mission 2 is finished (state 1) while the server has counted nothing
  // for it, so "Collect" is offered and then refused.
  SynMissionDataRep::Data tooEarly{.curMainMissionList = {{.id = 2, .state = 1}}};
  SocketWorker::ProcessProtocol(Encode(tooEarly).Used(), SynMissionDataRep::PROTOCOL_TYPE);
  ASSERT_TRUE(Wait([] { return CanTap("Collect"); }));
  Tap("Collect");
  ASSERT_TRUE(WaitFor("This mission is not finished yet."));
  // Now the server agrees. The refusal must not have marked the mission as dealt with, or its
  // window would stay away.
  Did(Deed::JoinBattleTimes);
  EXPECT_TRUE(WaitLong([] { return Shows("Mission complete"); }));
}

// Talks to the server by requests and looks at the return codes, where 0 is success; a window is
// opened just where its text or layout matters.
struct DayMissionsTest : OnlineTest {
  // Fills in the player's session id over whatever the caller passed, so requests can be written
  // with their own fields alone.
  template <class Request, class Reply>
  typename Reply::Data Ask(typename Request::Data ask = {}) {
    ask.sessionId = player.role.sessionId;
    return player.Ask<Request, Reply>(ask);
  }
  int32_t Submit(int32_t id) {
    return Ask<SubmitMissionReq, SubmitMissionRep>({.missionId = id, .isMain = false}).retCode;
  }
  int32_t Pick(int32_t id) { return Ask<PickChestReq, PickChestRep>({.chestId = id}).retCode; }
  // Asks anew at each call, so it tells how the server sees the reward mark at that moment.
  bool IsMarked() {
    using namespace lobby::protocol::common;
    return RemindKey::IsOn(Ask<LobbySynPoolReq, LobbySynPoolRep>().remindMap, RemindKey::MissionReward);
  }
};

TEST_F(DayMissionsTest, NothingIsPaidTwiceAndTomorrowAllBeginsAnew) {
  EXPECT_EQ(Submit(301), server::MissionUnfinished);
  EXPECT_EQ(Pick(1001), server::TooFewStars);
  server.Visit([](server::World& world) {
    server::Role& role = world.roles.begin()->second;
    // Three deeds are counted, but 309 is not on today's list: being done is not enough to be
    // paid.
    for (const Deed deed : {Deed::JoinBattleTimes, Deed::WinBattleTimes, Deed::SendMail}) Count(world, role, deed);
    role.crystal = 100;  // diamonds make up for the rest
  });
  EXPECT_EQ(Submit(309), server::NoSuchMission) << "it is done, but not among today's";
  for (const int32_t id : {301, 302}) EXPECT_EQ(Submit(id), 0);
  EXPECT_TRUE(IsMarked()) << "a chest can be opened";
  // The same chest was refused above for too few stars; the two submissions have brought what it
  // needs.
  EXPECT_EQ(Pick(1001), 0);
  EXPECT_FALSE(IsMarked());
  int32_t refreshes = 0;
  while (Ask<RefreshDayMissionReq, RefreshDayMissionRep>().retCode == 0) ++refreshes;
  // The server refused after this many refreshes, and the client's own table must have no price
  // for a further one, so both keep the same limit.
  EXPECT_FALSE(PanelDayMissions::GetRefreshCost(refreshes));
  // The refreshes in between must not make a paid mission or an opened chest payable again.
  EXPECT_EQ(Submit(301), server::MissionSubmitted);
  EXPECT_EQ(Pick(1001), server::ChestPicked);
  OpenPopup("panelDayMissions");
  ASSERT_TRUE(WaitFor("No more refreshes today."));

  server.Visit([](server::World& world) { world.Skip(server::DAY); });
  const auto tomorrow = Ask<SynDailyMissionDataReq, SynDailyMissionDataRep>();
  // One sum checks both: neither count is below zero, so 0 means that the stars and the refreshes
  // were both reset.
  EXPECT_EQ(tomorrow.totalStarCount + tomorrow.refreshCount, 0);
  EXPECT_TRUE(tomorrow.pickedChest.IsEmpty());
  // Unfinished, not submitted: the new day has cleared the progress of the mission as well as its
  // payment.
  EXPECT_EQ(Submit(301), server::MissionUnfinished);
}

TEST_F(DayMissionsTest, AnyNumberOfChestsLeavesRoomForTheRefresh) {
  OpenPopup("panelMissions");
  WaitForAnswers();
  SocketWorker::ProcessProtocol(Encode(SynMissionDataRep::Data{.curMainMissionList = {{.id = 2, .state = 1}}}).Used(),
                                SynMissionDataRep::PROTOCOL_TYPE);
  // Six chests, with 99 stars to cover even the last one at 66. So many don't fit side by side,
  // and the row has to scroll.
  SynDailyMissionDataRep::Data today{.totalStarCount = 99, .chestConf = "1:1001|2:1002|3:8017|4:8031|5:8086|66:9001"};
  SocketWorker::ProcessProtocol(Encode(today).Used(), SynDailyMissionDataRep::PROTOCOL_TYPE);
  Frame(2);
  EXPECT_TRUE(CanTap("Refresh"));
  ScrollTo("66");
  Picture("chests");
  EXPECT_TRUE(CanTap("66"));
}

using MissionTextsTest = PanelTest;

TEST_F(MissionTextsTest, TargetsReadWithTheirSubjectsAndTotals) {
  LoadTables();
  const std::tuple<int32_t, int32_t, int32_t, int32_t, const char*> cases[] = {
      {32, 20, 0, 3, "Destroy enemies 3/20"},
      {49, Kind::RIFLEMEN, 10, 3, "Form troops: Riflemen 3/10"},
      {42, Kind::CITY, 5, 0, "City: reach level 5 0/1"},
      {70, Kind::CITY, 5, 1, "Have at level 5: City 1/1"},
      {167, 2, 0, 1, "Hold 2 cities 1/2"},
      {111, 1, 30, 31, "Hold ?? --"},
      {35, 77, 2, 0, "Destroy: ?? 0/2"}};
  for (const auto& [type, first, second, progress, text] : cases)
    EXPECT_EQ(MissionTargets::GetTargetText(5, type, first, second, 0, progress), text);
  for (const path::Mission& row : ResourceLoader::ConfigSets()._configMission)
    EXPECT_NE(MissionTargets::GetTargetText(row.id, row.tOne, row.tOnePOne, row.tOnePTwo, 0), "") << row.id;
}

using SeenMissionsTest = PanelTest;

TEST_F(SeenMissionsTest, BelongToOneRoleAndStandDamage) {
  auto& entry = GameLobbyManager::EnterBattleData;
  // Changes the role and has the list looked up again for it, as at an entry into battle.
  const auto become = [&](int64_t role) {
    entry.roleId = role;
    CachedMissionData::Config();
  };
  entry.id = 9;
  become(1);
  EXPECT_FALSE(CachedMissionData::CheckIsNewInLobby(2)) << "nothing is new before anything was seen";
  CachedMissionData::SetLobbyMissionOld(1);
  CachedMissionData::SetBattleMissionOld(101);
  CachedMissionData::SaveConfig();
  const std::string whole = GetFiles().Read("old_mission_list");
  // The length is given because the text begins with a zero byte, where a string made from the
  // bare literal would end.
  EXPECT_EQ(whole, std::string("\0\0\0\0\0\0\0\1"
                               "\0\0\0\1\0\0\0\1"
                               "\0\0\0\1\0\0\0\11\0\0\0\1\0\0\0\145",
                               32));

  become(2);
  // Role 1 has seen this mission, but that doesn't count for role 2, and the visit of role 2 must
  // not cost role 1 its list.
  EXPECT_TRUE(CachedMissionData::CheckIsNewInLobby(1));
  become(1);
  EXPECT_FALSE(CachedMissionData::CheckIsNewInLobby(1) || CachedMissionData::CheckIsNewInBattle(101));
  EXPECT_TRUE(CachedMissionData::CheckIsNewInBattle(102));

  // Keeps the first 24 of 32 bytes and puts four others in place of the last eight. The lobby's
  // part has to survive this, and the battle's part is dropped.
  GetFiles().Write("old_mission_list", whole.substr(0, 24) + "\177\377\377\377");
  // Goes by way of another role so that role 1 is looked up in the damaged file, not in what was
  // still held for it.
  become(2);
  become(1);
  EXPECT_FALSE(CachedMissionData::CheckIsNewInLobby(1));
  EXPECT_TRUE(CachedMissionData::Config()->_battleData.empty());
}

}  // namespace
}  // namespace kx
