// The lobby that a player has come to.

#include "account/DeepLinkManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/content.hpp"
#include "engine/data/files.hpp"
#include "engine/device/device.hpp"
#include "protocol/lobby/common.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/app/client.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::common::RemindKey;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

struct LobbyTest : ClientTest {
  // A fatal failure here keeps the test's body from running without a lobby.
  void SetUp() override { ASSERT_TRUE(EnterLobby()); }
};

/// Writes down what the lobby tells its screens.
class LobbyEar : public Component {
 public:
  void OnRoom(bool isNews) { heard.push_back(isNews ? "room" : "?"); }
  void OnBattles() { heard.push_back("battles"); }
  void OnNotice(const std::string& notice) { heard.push_back("notice " + notice); }
  void OnAnnouncement() { heard.push_back("announcement"); }
  void OnRemind(const Map<int32_t, bool>& map) {
    for (const auto& [key, isOn] : map) heard.push_back(std::to_string(key) + (isOn ? " on" : " off"));
  }
  // Empties the list, so that each check sees only what came since the last one.
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }

  std::vector<std::string> heard;
};

TEST_F(LobbyTest, PassesOnWhatIsNew) {
  const auto ear = Object::Create("ear")->Add<LobbyEar>();
  GameLobbyManager::OnRefreashRoom.Add(ear.Get(), &LobbyEar::OnRoom);
  GameLobbyManager::OnBattlesChange.Add(ear.Get(), &LobbyEar::OnBattles);
  GameLobbyManager::OnVersionNotice.Add(ear.Get(), &LobbyEar::OnNotice);
  GameLobbyManager::OnNewAnnouncement.Add(ear.Get(), &LobbyEar::OnAnnouncement);
  GameLobbyManager::OnRemindMapChange.Add(ear.Get(), &LobbyEar::OnRemind);
  // Hands an encoded message to the socket's own dispatcher, as if it had just arrived, with the
  // id of the running session. The server has no part in it, so the test decides exactly what the
  // news are.
  const auto tell = [&](LobbySynPoolRep::Data news) {
    news.sessionId = GameLobbyManager::SessionId;
    SocketWorker::ProcessProtocol(Encode(news).Used(), LobbySynPoolRep::PROTOCOL_TYPE);
    return ear->Heard();
  };

  LobbySynPoolRep::Data news{.isRefreshRoom = 1, .isRefreshRoleActiveBattles = 1, .noticeTime = 5, .pushMessage = true};
  news.remindMap.Set(RemindKey::Push, true);
  news.remindMap.Set(RemindKey::Mail, true);
  news.versionNotcie.Set(3, "New maps|and more");
  // Only the part of the notice before `|` is passed on. Entry 100 is off here, where
  // `totalPushNum` isn't set, and on below, where it is 2.
  EXPECT_THAT(tell(news),
              ElementsAre("battles", "room", "notice New maps", "announcement", "100 off", "9 on", "23 on"));
  EXPECT_TRUE(RemindKey::IsOn(GameLobbyManager::RemindMap, RemindKey::Mail));

  GameLobbyManager::CloseNotice();
  // Closing a notice is told as an empty one.
  EXPECT_THAT(ear->Heard(), ElementsAre("notice "));
  // The whole message is replaced, so the room, the battles and the reminders are unset again. The
  // notice has the same number and time as the one just closed, and therefore stays closed.
  news = {.totalPushNum = 2, .noticeTime = 5};
  news.versionNotcie.Set(3, "New maps");
  EXPECT_THAT(tell(news), ElementsAre("notice ", "100 on", "23 off"));
}

TEST_F(LobbyTest, KnowsItsBattlefields) {
  std::filesystem::create_directory(disk / "tables");
  WriteFile(disk / "tables/tbattlefield.json",
            R"([{"id": 11, "missiongoalisOpen": 1, "missionGuide": 1}, {"id": 12, "missiongoalisOpen": 2}])");
  WriteFile(disk / "tables/tinit_g_config.json",
            R"([{"battlefieldId": 11, "eNPCStrengthShow": 1, "eNPCStrengthNum": "0.3|0.6"},
                {"battlefieldId": 12, "eNPCStrengthNum": "0.3"}])");
  // A new set is filled from the two files above and takes the place of the client's tables, so
  // what follows depends on these rows alone.
  const auto tables = std::make_shared<ConfigSets>();
  ReadTables(disk / "tables", *tables);
  ResourceLoader::SetConfigSets(tables);

  // `missiongoalisOpen` decides: 1 makes battlefield 11 one for newcomers, 2 makes battlefield 12
  // a fast one.
  EXPECT_TRUE(GameLobbyManager::IsNewbieBattlefield(11));
  EXPECT_FALSE(GameLobbyManager::IsFastBattlefield(11));
  EXPECT_TRUE(GameLobbyManager::IsFastBattlefield(12));
  EXPECT_FALSE(GameLobbyManager::IsNewbieBattlefield()) << "the role is in none";
  EXPECT_EQ(GameLobbyManager::GetNewBieCannotWinShowPercent(11), std::pair(0.3f, 0.6f));
  // The row of 12 has neither the switch nor a second number, so both shares fall back to 1.
  EXPECT_EQ(GameLobbyManager::GetNewBieCannotWinShowPercent(12), std::pair(1.0f, 1.0f));
  // No row recommends troops, and callers get null.
  EXPECT_EQ(GameLobbyManager::GetNewBieRecommondTroops(11, 1, 1), nullptr);

  // Without an argument, the battlefield is the one the role has entered.
  GameLobbyManager::EnterBattleData.battleId = 11;
  EXPECT_TRUE(GameLobbyManager::IsNewbieBattlefield());
  // The hint is due three times. Each turn asks first and counts afterwards, so the fourth
  // question is the first to get a no.
  for (int times = 0; times < 3; ++times) {
    EXPECT_TRUE(GameLobbyManager::IsCureentShowMissionFinge());
    GameLobbyManager::AddCureentUserFingeTime();
  }
  EXPECT_FALSE(GameLobbyManager::IsCureentShowMissionFinge());

  // A known number gives the country's name, an unknown one keeps its number, and what is no
  // number is returned as it is.
  const std::pair<const char*, const char*> countries[] = {{"1", "country_usa"}, {"9", "country_9"}, {"usa", "usa"}};
  for (const auto& [country, sprite] : countries) EXPECT_EQ(GameLobbyManager::GetOfficerCountry(country), sprite);
}

TEST_F(LobbyTest, GivesTheCompanionAppATokenWhenThePlayerAgrees) {
  std::string opened;
  // Takes the place of the browser and notes the address that would be opened.
  World::Current().Service<Device>().browser = [&](const std::string& url) { opened = url; };
  const auto links = World::Current().First<DeepLinkManager>();
  // The link arrives as a message by name. It is refused the first time, which must leave no
  // request behind, and sent again to be accepted.
  links->GetObject().Send("_DeepLinkCallback", {{}, std::string("game://")});
  Tap("Cancel");
  EXPECT_FALSE(links->HaveRequest());
  links->GetObject().Send("_DeepLinkCallback", {{}, std::string("game://")});
  Tap("OK");
  ASSERT_TRUE(Wait([&] { return !opened.empty(); }));
  EXPECT_THAT(opened, StartsWith("com.quorvantis.parlane://api?token="));
  // The token gives access to the account, so it must not appear in the log.
  EXPECT_THAT(Logged(), Not(HasSubstr("token=")));
}

}  // namespace
}  // namespace kx
