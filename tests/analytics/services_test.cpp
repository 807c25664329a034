/*
 * Checks how the client reaches beyond the game: help pages and the log sent to support, the tags
 * that describe a player, the location, achievements and files over FTP. The support test goes
 * through the real lobby windows, the others call the services directly. For FTP, a small server
 * listens on the loopback address and answers from a thread of its own, so client and server talk
 * over real sockets within one process.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "analytics/HelpManager.hpp"
#include "analytics/services/BasicFTPClient.hpp"
#include "analytics/services/GPSLocationManager.hpp"
#include "analytics/services/GameCenterAchiveManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/device/device.hpp"
#include "tests/account/accounts.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

struct SupportTest : AccountTest {};

TEST_F(SupportTest, LeadsToTheHelpPagesAndSendsTheLog) {
  StartBuild("device");
  CommonConfig::Instance().Set("logServer", server->LogUrl());
  ASSERT_TRUE(WaitForLobby());
  std::string visited;
  World::Current().Service<Device>().browser = [&](const std::string& url) { visited = url; };
  // The two ids lie on either side of a limit: 99 still leads to a section, 100 to a question.
  for (const auto& [id, place] : {std::pair{99, "help.html#section-99"}, {100, "help.html#question-100"}}) {
    HelpManager::ShowSingleFAQ(id);
    EXPECT_THAT(visited, testing::EndsWith(place));
  }

  Tap(Named("9_btMore"));
  Tap("Support");
  const std::string box = WaitForBox();
  Picture("support");
  std::smatch address;
  // Everything below needs the address found here, so the test stops if the box shows none.
  ASSERT_TRUE(std::regex_search(box, address, std::regex("http://\\S+/hlp_\\S+\\.log"))) << box;
  web::Client browser;
  auto log = browser.Get(address.str());
  EXPECT_TRUE(Wait([&] {
    // The log may still be on its way when the box appears. Each finished answer other than 200 is
    // followed by a new request, until Wait gives up.
    if (log->IsDone() && log->Status() != 200) log = browser.Get(address.str());
    return log->IsDone() && log->Status() == 200;
  }));
  EXPECT_TRUE(HelpManager::IsShowing());
  Tap("Copy address");
  EXPECT_FALSE(HelpManager::IsShowing());
}

struct DeviceServicesTest : OnlineTest {};

TEST_F(DeviceServicesTest, SupportLearnsWhatKindOfPlayerAsks) {
  // Rows sit at the limits: 299 hours give no tag and 300 give "old", while 200 paid adds
  // "dolphin". At 1000 "whale" takes the place of "dolphin", and without any tag the field is
  // null.
  const std::tuple<double, int32_t, const char*> cases[] = {{0, 299, "null"},
                                                            {0, 300, R"(["old"])"},
                                                            {150, 0, R"(["paid"])"},
                                                            {200, 0, R"(["paid","dolphin"])"},
                                                            {1000, 300, R"(["paid","whale","old"])"}};
  for (const auto& [paid, hours, tags] : cases) {
    GameLobbyManager::RoleData.totalPayDollor = paid;
    GameLobbyManager::RoleData.totalOnlineHour = hours;
    Json player = HelpManager::GetCustomMetaData(false);
    EXPECT_EQ(player["tags"].dump(), tags);
    EXPECT_EQ(player["battle instance id"], -1);
  }
}

TEST_F(DeviceServicesTest, OnlyAKnownPlaceIsSent) {
  using enum PlatformLocation::Status;
  // Makes sent messages show up in the log, where the loop below looks for the request.
  SocketWorker::IsTracing = true;
  Frame();
  CommonConfig::Instance().Set("location", "0,12.5");
  PlatformLocation& location = World::Current().Service<PlatformLocation>();
  const std::tuple<PlatformLocation::Status, float, bool> cases[] = {
      {Running, 12.5f, true}, {Running, 0, false}, {Failed, 12.5f, false}, {Initializing, 12.5f, false}};
  for (const auto& [status, longitude, isSent] : cases) {
    ClearLog();
    location.statusOnceStarted = status;
    location.longitude = longitude;
    GPSLocationManager::Instance()->GPSStart();
    // This status does not settle by itself, so time has to pass until the manager gives up and
    // stops the service, as checked below.
    if (status == Initializing) Pass(22);
    EXPECT_EQ(Logged().find("Send LobbyLBSReq") != std::string::npos, isSent);
    EXPECT_EQ(location.status, Stopped);
  }
}

TEST_F(DeviceServicesTest, ReportedAchievementsAreNeverUpdated) {
  const auto manager = GameCenterAchiveManager::Instance();
  manager->ReportProgress({{1, false, 1}, {2, false, 1}});
  // Achievement 2 was reported before, so its step stays 1 and the 2 is ignored; achievement 3 is
  // new and makes the third entry.
  manager->ReportProgress({{2, false, 2}, {3, false, 1}});
  ASSERT_EQ(manager->States().size(), 3u);
  EXPECT_EQ(manager->States()[1].step, 1);
}

/// Keeps one file for whoever knows the password "secret".
class TinyFtpServer {
 public:
  ~TinyFtpServer() {
    // Makes the accept that Serve is blocked in fail, which ends its loop. Without it join would
    // wait forever, and a thread not joined would end the program when destroyed. The sockets
    // themselves are closed later, by ~Port.
    shutdown(_control.socket, SHUT_RDWR);
    _thread.join();
  }
  std::string Host() const { return "ftp://127.0.0.1:" + std::to_string(_control.port); }

 private:
  struct Port {
    // Binds to port 0, so the system picks a free one, and getsockname then tells which. Nothing
    // depends on a fixed port being free.
    Port() {
      sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
      socklen_t size = sizeof address;
      EXPECT_EQ(bind(socket, reinterpret_cast<sockaddr*>(&address), size), 0);
      listen(socket, 1);
      getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
      port = ntohs(address.sin_port);
    }
    ~Port() { close(socket); }
    // Opened by its initializer, before the constructor's body binds it. The :: is needed because
    // the member hides the function's name.
    int socket = ::socket(AF_INET, SOCK_STREAM, 0), port = 0;
  };

  // MSG_NOSIGNAL turns writing to a closed connection into an error; otherwise SIGPIPE would end
  // the whole test program.
  static void Say(int line, const std::string& bytes) { send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  // Reads up to end, which is dropped, or until the connection closes. end is an int so that 256,
  // which no char can equal, means reading to the very end.
  static std::string Hear(int line, int end) {
    std::string bytes;
    for (char byte; recv(line, &byte, 1, 0) == 1 && byte != end;) bytes += byte;
    return bytes;
  }
  std::string Obey(int line, const std::string& command) {
    if (command.starts_with("USER")) return "331 password";
    // Hear cuts the line at the newline, so the carriage return is still part of the command.
    if (command.starts_with("PASS")) return command == "PASS secret\r" ? "230 in" : "530 no";
    // Names the port for the data connection. That socket listens from construction on, so the
    // client can connect before accept is called.
    if (command.starts_with("EPSV")) return "229 (|||" + std::to_string(_data.port) + "|)";
    if (!command.starts_with("STOR") && !command.starts_with("RETR")) return "200 fine";
    Say(line, "150 go\r\n");
    // Waits for the client's data connection. For STOR its closing marks the end of the file, for
    // RETR the close below does.
    const int data = accept(_data.socket, nullptr, nullptr);
    if (command.starts_with("STOR")) _file = Hear(data, 256);
    if (command.starts_with("RETR")) Say(data, _file);
    close(data);
    return "226 done";
  }
  void Serve() {
    for (int line; (line = accept(_control.socket, nullptr, nullptr)) >= 0; close(line)) {
      Say(line, "220 hello\r\n");
      // An empty command means that the client hung up, and the next one can be accepted. Clients
      // are served one after another.
      for (std::string command; !(command = Hear(line, '\n')).empty();) Say(line, Obey(line, command) + "\r\n");
    }
  }

  Port _control, _data;
  std::string _file;
  // Declared last, because Serve starts at once and uses the sockets and the file above.
  std::thread _thread{[this] { Serve(); }};
};

TEST_F(DeviceServicesTest, FilesGoByFtpAndComeBack) {
  const TinyFtpServer ftp;
  const TempFolder folder;
  const std::string path = folder / "report";
  std::ofstream(path) << "all quiet";
  const BasicFTPClient client("anna", "secret", ftp.Host());
  EXPECT_TRUE(client.UploadFile("report", path));
  EXPECT_EQ(client.DownloadData("/report"), "all quiet");
  // The slash before the name matters: without it, what precedes the @ would be read as user and
  // password, and elsewhere would become the host.
  EXPECT_EQ(client.BuildServerUri("@elsewhere/x"), ftp.Host() + "/@elsewhere/x");
  EXPECT_FALSE(BasicFTPClient("anna", "wrong", ftp.Host()).UploadFile("report", path));
  // The file at this path exists, so the exception is not about a missing file.
  EXPECT_THROW(BasicFTPClient("", "", "file://").DownloadData(path), std::runtime_error);
}

}  // namespace
}  // namespace kx
