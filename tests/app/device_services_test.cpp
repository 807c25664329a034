// The log that is kept on the device, and its name for push messages.

#include "analytics/LogHandler.hpp"
#include "app/CommonConfig.hpp"
#include "app/device/NotifySystem.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "resources/Downloads.hpp"
#include "server/world.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

struct LogHandlerTest : OnlineTest {
  // Uploads go to the fixture's own server, which the base class has constructed by now.
  LogHandlerTest() { CommonConfig::Instance().Set("logServer", server.LogUrl()); }

  /// Once the upload is done.
  std::string Read(const std::string& url) {
    // The page is missing until the upload has arrived, so an error means another try, a frame
    // later. After 1000 tries the text "nothing" makes the comparison fail instead of hanging the
    // test.
    for (int i = 0; i < 1000; ++i) {
      Frame();
      const auto page = Downloads::Client().Get(url);
      while (!page->IsDone()) Frame();
      if (page->Error().empty()) return page->Bytes();
    }
    return "nothing";
  }
  static std::string Kept() { return GetFiles().Read(LogHandler::DEV_LOG); }

  Ref<LogHandler> log = LogHandler::Instance();
};

TEST_F(LogHandlerTest, KeepsErrorsAlone) {
  ExpectFault("it leaks");
  log->Init();
  EXPECT_THAT(Kept(), StartsWith("Game Version: 1."));
  Log::Info("the sun shines");
  Log::Warning("there are clouds");
  // Errors may come from any thread. The join makes sure that this one is logged before the next
  // line runs.
  std::thread([] { Log::Error("it rains"); }).join();
  Guard("roof", [] { throw std::runtime_error("it leaks"); });
  // A second start neither empties the file nor forgets the count: the plain error and the
  // exception caught by the guard make two.
  log->Init();
  EXPECT_EQ(log->LogCount(), 2);
  EXPECT_THAT(Kept(), HasSubstr("\nit rains\n\n"));
  EXPECT_THAT(Kept(), EndsWith("\nroof: it leaks\n\n"));
  EXPECT_THAT(Kept(), Not(HasSubstr("sun")));
  EXPECT_THAT(Kept(), Not(HasSubstr("clouds")));
}

TEST_F(LogHandlerTest, UploadsOneLogAtATime) {
  EXPECT_EQ(log->UploadLastLog(LogHandleType::dev), "") << "there is none yet";
  log->Init();
  Log::Error("it rains");
  // The user's id becomes part of the name under which the log is uploaded.
  GameLobbyManager::EnterBattleData.userId = 123456;
  const std::string url = log->UploadLastLog(LogHandleType::dev);
  EXPECT_THAT(url, StartsWith(server.LogUrl() + "logs/dev_123456_"));
  // While one upload is under way, asking for another kind only gives the address of the first.
  EXPECT_EQ(log->UploadLastLog(LogHandleType::hlp), url);
  EXPECT_EQ(Read(url), Kept());

  CommonConfig::Instance().Set("logServer", "http://127.0.0.1:1/");
  const auto waitUntil = [&](const std::function<bool()>& isSo) { Wait(isSo); };
  // Asking is also what starts the next upload. As long as the first one runs, the old address
  // comes back, so this asks until it changes.
  waitUntil([&] { return log->UploadLastLog(LogHandleType::dwn) != url; });
  waitUntil([] { return Kept().find("Upload log failed") != std::string::npos; });
  EXPECT_THAT(Kept(), HasSubstr("Upload log failed, ")) << "and the next one may begin";
}

TEST_F(LogHandlerTest, StopsBeforeTheLogIsTooLongToSend) {
  log->Init();
  // Keeps 2200 long lines off the console. The handler still counts them.
  Log::SetConsoleLevel(LogLevel::Exception);
  const std::string line(1000, 'x');
  for (int i = 0; i < 2200; ++i) Log::Error("{}", line);
  EXPECT_EQ(log->LogCount(), 2200);
  const std::string url = log->UploadLastLog(LogHandleType::dev);
  // 2200 lines of 1000 characters are over 2.2 million bytes, so some 200 lines may be left out
  // and this still holds.
  EXPECT_GT(Read(url).size(), 2'000'000u);
}

TEST_F(OnlineTest, TellsTheLobbyHowToReachTheDeviceOnceThatIsKnown) {
  const auto token = [&] {
    std::string token;
    server.Visit([&](server::World& world) { token = world.roles.at(player.roleId).pushToken.Stored(); });
    return token;
  };
  // The device has no token yet, so nothing reaches the server. Once there is one, it is sent
  // without registering again.
  NotifySystem::Instance()->Register();
  Pass(6);
  EXPECT_EQ(token(), "");
  world.Service<Device>().pushToken = "tulip";
  Pass(6);
  Wait([&] { return !token().empty(); });
  EXPECT_EQ(token(), "tulip");
}

}  // namespace
}  // namespace kx
