/*
 * Calls the static reporting functions of Monitor and compares the log lines they write with the
 * exact text expected. The fixture's log sink collects the lines that carry the analytics prefix,
 * and Told hands them over and empties the list, so each check sees just what was written since
 * the one before. The ids in the lines come from static session data that the fixture sets anew,
 * and what Monitor remembers about earlier reports lies partly in preferences, which the fixture
 * clears.
 */
#include "analytics/Monitor.hpp"

#include <gmock/gmock.h>

#include "app/session/GameLobbyManager.hpp"
#include "app/testers/Cheater.hpp"
#include "config/battlefield.hpp"
#include "engine/data/storage.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// AddCoords takes an enum declared here in the test and writes the name of its value, so
// Mark::Friend becomes "Friend".
enum class Mark { None, Friend };

struct MonitorTest : testing::Test {
  MonitorTest() {
    // These keys keep the last role and battle told to attribution. Left over from an earlier run,
    // they could silence the first report that a test waits for.
    for (const char* key : {"PREF_LAST_FRESHMAN_ID", "LastRoleBattleId"}) GetPreferences().Remove(key);
    Cheater::SetValue(Cheater::KEY_UseMonitor, true);
    // The whole struct is replaced, so fields not named here go back to their defaults. The values
    // differ on purpose of the checks: 3 shows up as "id_3" in events, while 70 and 300 are what
    // the preferences keep.
    GameLobbyManager::EnterBattleData = {.userId = 7, .roleId = 70, .id = 300, .battleId = 3};
    sink = Log::AddSink([this](LogLevel, const std::string& line) {
      constexpr std::string_view Start = "analytics: ";
      if (line.starts_with(Start)) told.push_back(line.substr(Start.size()));
    });
  }
  // The sink writes to told through this, so it has to go before the members are destroyed. The
  // destructor's body runs ahead of that.
  ~MonitorTest() override { Log::RemoveSink(sink); }

  /// What was told since the last call.
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  // Built before the constructor's body runs, so it is there when the preferences are first
  // touched.
  World world;
  std::vector<std::string> told;
  int sink;
};

// The cases pin down the form of each value: ids get "id_", levels "lv_", some diamonds "D_" and
// the time left "T_59s", while RefillPolicyPoint keeps its 30 a bare number. Text that is a number
// is treated as an id, so "012" becomes "id_12", but "Tank" stays as it is. An event without
// values carries a "null" pair, and a whole price is still written with a decimal, 3.0.
TEST_F(MonitorTest, WritesValuesAsAnalyticsKnowsThem) {
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[] { Monitor::Attack(5, true); }, R"(Attack_new {"battleId":"id_3","targetType":"id_5","hasSpecialTarget":1})"},
      {[] { Monitor::BuildOrUpgradeBuilding(std::string("012"), 2); },
       R"(Build {"battleId":"id_3","buildType":"id_12","level":"lv_2"})"},
      {[] { Monitor::BuildOrUpgradeBuilding(std::string("Tank"), 2); },
       R"(Build {"battleId":"id_3","buildType":"Tank","level":"lv_2"})"},
      {[] { Monitor::AddCoords(Mark::Friend); }, R"(AddCoords {"tagType":"Friend"})"},
      {[] { Monitor::ChooseChatTab(int64_t{1} << 40); }, R"(ChooseChatTab {"channel":"1099511627776"})"},
      {[] { Monitor::SaleDiamondUnlock(4, 30, 59); },
       R"(SaleDiamondUnlockTechAndPolicy {"unlockId":"id_4","diamonds":"D_30","leftTime":"T_59s"})"},
      {[] { Monitor::DiamondLevelUpTechAndPolicy(4, 30, 2); },
       R"(DiamondLevelUpTechAndPolicy {"id":"id_4","diamonds":"D_30","level":"lv_2"})"},
      {[] { Monitor::RefillPolicyPoint(30, 0); }, R"(RefillTacticPoint {"diamonds":30})"},
      {[] { Monitor::ExamineChallenge(false); }, R"(ExamineChallenge_new {"result":"denied"})"},
      {[] { Monitor::ConnectError("a\n\"b\""); }, R"(ConnectError {"errorMsg":"a\n\"b\""})"},
      {[] { Monitor::Supply(); }, R"(Supply {"null":"null"})"},
      {[] { Monitor::Purchase(17, 1, 2.5); }, R"(purchase {"item":"17","count":1,"price":2.5})"},
      {[] { Monitor::Purchase(Monitor::PurchaseType::finishBuild, 1, 3); },
       R"(purchase {"item":"finishBuild","count":1,"price":3.0})"},
  };
  for (const auto& [report, line] : cases) {
    report();
    EXPECT_THAT(Told(), ElementsAre(line));
  }
}

// Move, CmdBomb and Move_new stay silent even with the switch on. The calls after it is turned off
// would otherwise be told.
TEST_F(MonitorTest, IsSilentAboutEventsThatAreOffAndWithoutItsSwitch) {
  Monitor::Move();
  Monitor::CmdBomb();
  Monitor::AddAnalyticsEvent(MonitorEvent::Move_new);
  Cheater::SetValue(Cheater::KEY_UseMonitor, false);
  Monitor::Supply();
  Monitor::Login();
  Monitor::ChangeName();
  // A request made while the switch is off is not remembered, so its success stays silent even
  // after the switch is on again.
  Monitor::ChargeRequest({.orderId = "off"});
  Cheater::SetValue(Cheater::KEY_UseMonitor, true);
  Monitor::ChargeSuccess("off");
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(MonitorTest, KeepsTheAccountUpToDate) {
  // A user id of 0 means that nobody has signed in, and Login then writes nothing at all.
  GameLobbyManager::EnterBattleData.userId = 0;
  Monitor::Login();
  EXPECT_THAT(Told(), IsEmpty()) << "nobody has signed in";

  GameLobbyManager::EnterBattleData.userId = 7;
  GameLobbyManager::EnterBattleData.userName = "Ann";
  GameLobbyManager::RoleData.battleScoreLevel = 4;
  Monitor::Login();
  EXPECT_THAT(Told(), ElementsAre(R"(account {"id":"7","type":"ANONYMOUS","name":"Ann","level":4})",
                                  R"(account {"server":"battle_lobby"})", R"(OpenGame {"null":"null"})"));
  // Without force, the level is told only when it differs from the last one told. Login has just
  // told 4, so this is silent; true repeats the 4, and the change to 5 is then told without force.
  Monitor::UpdateAccount(false);
  EXPECT_THAT(Told(), IsEmpty());
  Monitor::UpdateAccount(true);
  GameLobbyManager::RoleData.battleScoreLevel = 5;
  Monitor::UpdateAccount(false);
  EXPECT_THAT(Told(), ElementsAre(R"(account {"level":4})", R"(account {"level":5})"));
}

TEST_F(MonitorTest, TellsTheFirstSignInOfANewInstallationFromLaterOnes) {
  // Makes the given number of attempts and reports success twice, so the expected lists also prove
  // that the second LoginSuccess adds no line.
  const auto signIn = [&](int tries) {
    for (int i = 0; i < tries; ++i) Monitor::BeginLogin("Device");
    Monitor::LoginSuccess();
    Monitor::LoginSuccess();
    // Cuts the common ending to keep the expected lists short. Where it is missing, find gives
    // npos and substr keeps the whole line.
    for (std::string& line : told) line = line.substr(0, line.find(R"( {"LoginType":"Device"})"));
    return Told();
  };
  // Makes the next sign-in count as the first of a new installation. Told then drops whatever this
  // call itself wrote.
  Monitor::BeginDownloadConfig(true);
  Told();
  EXPECT_THAT(signIn(1),
              ElementsAre("NewInstall_Login_Start", "BeginLogin", "NewInstall_Login_Success", "LoginSuccess"));
  EXPECT_THAT(signIn(1), ElementsAre("BeginLogin", "LoginSuccess"));
  Monitor::BeginDownloadConfig(true);
  Told();
  // With two tries the start of the new installation's sign-in is told once, and its success is
  // not told, unlike after a single try.
  EXPECT_THAT(signIn(2), ElementsAre("NewInstall_Login_Start", "BeginLogin", "BeginLogin", "LoginSuccess"));
}

TEST_F(MonitorTest, CountsAnOrderAndItsSuccessOnce) {
  // A success for an order not yet requested writes nothing and does not use up the later one.
  Monitor::ChargeSuccess("a");
  for (int i = 0; i < 2; ++i) Monitor::ChargeRequest({"a", "chest", 0.99, "USD", 60, "debug"});
  // ChargeSuccess gets only the order's id, so the 0.99 and USD in the attribution line come from
  // the request remembered under "a".
  for (int i = 0; i < 2; ++i) Monitor::ChargeSuccess("a");
  EXPECT_THAT(Told(), ElementsAre(R"(charge requested {"order":"a","product":"chest","price":0.99,"currency":"USD",)"
                                  R"("diamonds":60.0,"payment":"debug"})",
                                  R"(charge succeeded {"order":"a"})",
                                  R"(attribution Revenue {"Amount":0.99,"Currency":"USD"})"));
}

TEST_F(MonitorTest, FollowsNewcomersThroughTheirFirstBattle) {
  // Battle 10 is told as a step of a new installation without its id, battle 12 as an ordinary
  // download.
  Monitor::BeginDownloadBattle(10);
  Monitor::BeginDownloadBattle(12);
  EXPECT_THAT(Told(), ElementsAre(R"(NewInstall_DownloadBattle_Success {"null":"null"})",
                                  R"(BeginDownloadBattle {"battleId":"id_12"})"));
  // The mission's begin and its completion are written together at this point.
  Monitor::CompleteBattleMission(7, 10);
  EXPECT_THAT(Told(), ElementsAre(R"(CompleteBattleTask_new {"missionId":"id_7","battleId":"id_10"})",
                                  R"(mission begins {"mission":"7"})", R"(mission completed {"mission":"7"})",
                                  R"(GuideMissionCompleted-7 {"null":"null"})"));
  Monitor::GuideStepFinished(2);
  EXPECT_THAT(Told(), IsEmpty()) << "outside of missions";
  // GuideStepFinished asks this hook for the current mission. With mission 7 and step 2 the
  // mission is named "7-2"; before the hook was set, the same call wrote nothing.
  Monitor::CurGoalMission = [] { return 7; };
  Monitor::GuideStepFinished(2);
  EXPECT_THAT(Told(), ElementsAre(R"(GuideMissionStep-7-2 {"null":"null"})", R"(mission begins {"mission":"7-2"})",
                                  R"(mission completed {"mission":"7-2"})"));
}

TEST_F(MonitorTest, TellsAttributionOnceAboutARoleAndABattle) {
  Monitor::FreshmanClickStart();
  EXPECT_EQ(Told().size(), 3);
  Monitor::FreshmanClickStart();
  // One line fewer than the first time, because role 70 is already kept in the preferences as
  // told.
  EXPECT_EQ(Told().size(), 2);
  EXPECT_EQ(GetPreferences().GetText("PREF_LAST_FRESHMAN_ID"), "70");

  const auto tables = std::make_shared<ConfigSets>();
  // The key is the battleId 3 of the fixture, by which the battlefield being entered is looked up.
  tables->GetConfig<path::TBattlefieldLegacy>().battlefieldMap.Set(3, {.id = 3, .memberType = 1});
  ResourceLoader::SetConfigSets(tables);
  for (int i = 0; i < 2; ++i) Monitor::EnterGameScene();
  EXPECT_THAT(Told(), ElementsAre("attribution EnterPersonBattle {}"));
  // What is remembered is the id of the running battle, 300, and not its battleId, 3.
  EXPECT_EQ(GetPreferences().GetInt("LastRoleBattleId"), 300);
}

TEST_F(MonitorTest, TellsWhatIsUsedWhileItIsFree) {
  Monitor::ProduceWeapon(5);
  // Only id 5 is free from here on. The second ProduceWeapon therefore adds a UseFreelimitTech
  // line, while the policy with id 6 gets just its own event.
  Monitor::IsFreelimit = [](int32_t id) { return id == 5; };
  Monitor::ProduceWeapon(5);
  Monitor::UsePolicy("Raid", 6);
  EXPECT_THAT(Told(), ElementsAre(R"(ProduceWeapon {"battleId":"id_3","weaponType":"id_5"})",
                                  R"(ProduceWeapon {"battleId":"id_3","weaponType":"id_5"})",
                                  R"(UseFreelimitTech {"battleId":"id_3","techId":"id_5"})",
                                  R"(UseTactic {"tacticTypeName":"Raid"})"));
}

}  // namespace
}  // namespace kx
