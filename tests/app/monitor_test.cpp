/*
 * Checks what Monitor reports to analytics by listening to the log. The fixture's sink keeps the
 * rest of each line that starts with "analytics: ", and Told() hands over what has gathered and
 * empties the list, so each check sees only what was reported since the one before. Monitor,
 * Cheater and EnterBattleData are reached without an object, so the fixture sets up a known player
 * and battle before each test and resets the battle data afterwards.
 */
#include "app/Monitor.hpp"

#include <gmock/gmock.h>

#include "app/Cheater.hpp"
#include "app/GameLobbyManager.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// AddCoords() is given an enum that belongs to this test and still reports the enumerator's name,
// here "Friend".
enum class Mark { None, Friend };

struct MonitorTest : testing::Test {
  MonitorTest() {
    Cheater::Init();
    GameLobbyManager::EnterBattleData = {.userId = 7, .roleId = 70, .battleId = 3};
    sink = Log::AddSink([this](LogLevel, const std::string& line) {
      constexpr std::string_view Start = "analytics: ";
      if (line.starts_with(Start)) told.push_back(line.substr(Start.size()));
    });
  }
  ~MonitorTest() override {
    // The sink's function holds `this`, so it must be gone before the fixture is.
    Log::RemoveSink(sink);
    GameLobbyManager::EnterBattleData = {};
  }

  /// What was told since the last call.
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  // Members are built before the constructor's body runs, so a World exists by the time
  // Cheater::Init() is called.
  World world;
  std::vector<std::string> told;
  int sink;
};

TEST_F(MonitorTest, WritesValuesAsAnalyticsKnowsThem) {
  Monitor::Attack(5, true);
  Monitor::BuildOrUpgradeBuilding(std::string("12"), 2);
  Monitor::BuildOrUpgradeBuilding(std::string("Tank"), 2);
  Monitor::AddCoords(Mark::Friend);
  Monitor::ExamineChallenge(false);
  Monitor::Move();
  // Numbers, and texts made of digits such as "12", get the prefix "id_", while "Tank" stays as it
  // is. Move() adds no line.
  EXPECT_THAT(Told(), ElementsAre("Attack_new battleId=id_3 targetType=id_5 hasSpecialTarget=1",
                                  "Build battleId=id_3 buildType=id_12 level=lv_2",
                                  "Build battleId=id_3 buildType=Tank level=lv_2", "AddCoords tagType=Friend",
                                  "ExamineChallenge_new result=denied"));
  Cheater::SetValue(Cheater::KEY_UseMonitor, false);
  Monitor::Supply();
  Monitor::Login();
  EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(MonitorTest, TellsTheFirstSignInOfANewInstallationFromLaterOnes) {
  // Reports success twice after the given number of tries; one sign-in must still yield only one
  // LoginSuccess.
  const auto signIn = [&](int tries) {
    for (int i = 0; i < tries; ++i) Monitor::BeginLogin("Device");
    Monitor::LoginSuccess();
    Monitor::LoginSuccess();
    return Told();
  };
  // The flag marks a new installation. What this call itself reports is thrown away by Told().
  Monitor::BeginDownloadConfig(true);
  Told();
  EXPECT_THAT(signIn(1), ElementsAre("NewInstall_Login_Start LoginType=Device", "BeginLogin LoginType=Device",
                                     "NewInstall_Login_Success LoginType=Device", "LoginSuccess LoginType=Device"));
  EXPECT_THAT(signIn(1), ElementsAre("BeginLogin LoginType=Device", "LoginSuccess LoginType=Device"));
  Monitor::BeginDownloadConfig(true);
  Told();
  // With two tries the start counts as that of a new installation once, and the late success no
  // longer does.
  EXPECT_THAT(signIn(2), ElementsAre("NewInstall_Login_Start LoginType=Device", "BeginLogin LoginType=Device",
                                     "BeginLogin LoginType=Device", "LoginSuccess LoginType=Device"));
}

TEST_F(MonitorTest, CountsAnOrderAndItsSuccessOnce) {
  // A success without a request before it is not reported.
  Monitor::ChargeSuccess("a");
  for (int i = 0; i < 2; ++i) Monitor::ChargeRequest("a", "chest", 0.99, "USD", 60, "debug");
  for (int i = 0; i < 2; ++i) Monitor::ChargeSuccess("a");
  EXPECT_THAT(Told(), ElementsAre("charge a chest at 0.99 USD for 60 diamonds by debug", "charge a succeeded"));
}

}  // namespace
}  // namespace kx
