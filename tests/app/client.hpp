#pragma once

#include <filesystem>
#include <functional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "server/practice_server.hpp"
#include "tests/driver/driver.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace server {
class World;
struct Role;
}  // namespace server

namespace kx {

/// The whole client on a disk of its own, started again and again, and a practice server that comes and goes. Others
/// join without a client: `server::Player other{*server}`.
///
///     TEST_F(MailTest, ComesFromAFriend) {
///       ASSERT_TRUE(EnterLobby());
///       Tap("Mail");
struct ClientTest : Driver {
  ClientTest() = default;
  ~ClientTest() override;

  /// Starts the client, and a server unless one was started, and brings a new player to the home screen.
  bool EnterLobby(Caller caller = Caller::current());

  /// On the same address each time, with what it kept on the disk.
  void StartServer(std::string settings = R"({"pauseTime": 15.0})");
  /// As after a double click: nothing is left of the time before but the disk. The first one starts a server, too.
  void Start(const std::string& gateways = {});
  /// New players say who they are on the way.
  bool WaitForLobby(Caller caller = Caller::current());
  /// The events window opens by itself once a day for who has been in a battle. Waiting for a scene closes it.
  bool CloseTodaysEvents(Caller caller = Caller::current());
  /// For a message box, also one that comes only when all patience is at its end. Gives what it says.
  std::string WaitForBox(Caller caller = Caller::current());

  /// Looks at the player's role on the server or changes it, while the server stands still.
  void OnRole(const std::function<void(server::World&, server::Role&)>& visit);
  /// How many of these goods it has there.
  int32_t Owned(int32_t goods);
  /// Lets frames pass until the waiting mask is gone, and what was answered is shown.
  void WaitForAnswers(Caller caller = Caller::current());

  // To be set before the start.
  bool hasFirstBattles = false;                      ///< otherwise new players come straight to the lobby
  bool offersAlliance = false;                       ///< otherwise no battle begins with the box that offers one
  std::string assets = server::DataBesideProgram();  ///< what the server hands out
  double speed = 1;                                  ///< of the server's time
  int width = 1280, height = 720;
  std::string language;  ///< "tc"; otherwise the player's choice

  TempFolder disk;
  std::string gateway;
  std::unique_ptr<server::PracticeServer> server;

 private:
  uint16_t _port = 0;
};

}  // namespace kx
