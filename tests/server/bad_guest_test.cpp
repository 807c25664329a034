/*
 * Opens raw loopback lines to a practice server, leaves them silent or half written or sends odd
 * requests, and checks that an ordinary player is still served. Call only connects, Ask also
 * writes a request and reads until the line ends, and SignIn times a newcomer as the measure of
 * how well the server still answers. The flooding tests keep their sockets in a list that lives
 * until the test ends, so the lines stay open while the real request is answered.
 */
#include <chrono>
#include <list>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>

#include "tests/server/soldier.hpp"

namespace server {
namespace {

namespace asio = boost::asio;
using Clock = std::chrono::steady_clock;

/// Somebody who writes what he likes to the server's ports, while another plays.
struct BadGuest : testing::Test {
  // Only the port is taken from the address, from what follows its last colon; the host is ignored
  // in favour of loopback. A refused connection throws.
  asio::ip::tcp::socket Call(const std::string& address) {
    asio::ip::tcp::socket line(network);
    const auto port = static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1)));
    line.connect({asio::ip::address_v4::loopback(), port});
    return line;
  }
  /// All that comes back until the server ends the line.
  std::string Ask(const std::string& address, const std::string& request) {
    auto line = Call(address);
    // Neither call may throw: the server can end the line before the request is all written, and
    // read reports even an ordinary end of the stream as an error. What came before that is still
    // returned.
    boost::system::error_code error;
    asio::write(line, asio::buffer(request), error);
    std::string reply;
    asio::read(line, asio::dynamic_buffer(reply), error);
    return reply;
  }
  /// Seconds until a player who has just come is in the lobby.
  double SignIn() {
    const auto start = Clock::now();
    Player other(server);
    other.SignIn("D@2");
    return std::chrono::duration<double>(Clock::now() - start).count();
  }
  // Split at slashes, a URL gives its scheme, an empty piece and then host with port, which is the
  // form that Call takes.
  std::string Web() const { return base::Split(server.GatewayUrl(), "/")[2]; }

  // The player is built from the server, so the server must be declared first; it is then also
  // destroyed after him.
  PracticeServer server{{.speed = 0}};
  Player player{server};
  asio::io_context network;
};

TEST_F(BadGuest, SlowLinesHoldUpNobody) {
  std::list<asio::ip::tcp::socket> lines;
  for (int i = 0; i < 60; ++i) {
    for (const std::string& address : {player.lobby, Web()}) {
      lines.push_back(Call(address));
      // Up to 29 of the 36 characters are cut from the front, so the server sees broken starts as
      // well as good ones. No piece ends with the empty line that would close a header.
      asio::write(lines.back(), asio::buffer(std::string("POST / HTTP/1.1\r\nContent-Length: 9\r\n").substr(i % 30)));
    }
  }
  EXPECT_LT(SignIn(), 2);
}

TEST_F(BadGuest, WhoOnlyCallsTakesNobodysAnswer) {
  server.Break("Gateway", {.delay = std::chrono::milliseconds(300)});
  web::Client web;
  const auto answer = web.Post(server.GatewayUrl(), "");
  OneTime::Settle();
  std::list<asio::ip::tcp::socket> lines;
  for (int i = 0; i < 400; ++i) lines.push_back(Call(Web()));
  EXPECT_EQ(player.Wait(web.Get("http://" + Web() + "/pages/help.html"))->Status(), 200) << "who comes after them";
  // Shows that the delayed answer was still owed while the 400 lines came in; otherwise the last
  // check would prove nothing.
  EXPECT_FALSE(answer->IsDone());
  OneTime::Pass(0.3);
  EXPECT_EQ(answer->Status(), 200);
}

TEST_F(BadGuest, WhoOnlyCallsKeepsNobodyOutOfHisBattle) {
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  soldier.Send<MapDataURLReq>({.battlefieldId = copy.battleId});
  soldier.Await<MapDataURLRep>();  // now his client loads the map
  std::list<asio::ip::tcp::socket> lines;
  for (int i = 0; i < 400; ++i) lines.push_back(Call(copy.ip.Stored() + ":" + copy.port.Stored()));
  soldier.Send<EnterBattleFromLobbyReq>({.roleId = player.roleId, .id = copy.id, .battleId = copy.battleId});
  EXPECT_EQ(soldier.Await<EnterBattleFromLobbyRep>().retCode, 0);
}

TEST_F(BadGuest, OnlyRequestsOfAGamesSizeAreRead) {
  const auto post = [](size_t size) {
    return "POST / HTTP/1.1\r\nContent-Length: " + std::to_string(size) + "\r\n\r\n" + std::string(size, 'x');
  };
  EXPECT_THAT(Ask(player.lobby, post(1000)), testing::StartsWith("HTTP/1.1 400"));
  for (const std::string& address : {player.lobby, Web()}) {
    // A body of 1 << 20 is 1,048,576 bytes. A line that is ended without a reply passes too, for
    // an empty text holds no 200 OK.
    EXPECT_THAT(Ask(address, post(1 << 20)), testing::Not(testing::HasSubstr("200 OK")));
  }
  EXPECT_LT(SignIn(), 2);
}

// Asks for 1500 ranges of one byte each, 0-0 to 1499-1499. The reply has to be a plain 200 with
// the whole page, not a 206 in pieces.
TEST_F(BadGuest, AskingForAThousandPiecesOfAFileGivesTheFile) {
  std::string ranges = "0-0";
  for (int i = 1; i < 1500; ++i) ranges += "," + std::to_string(i) + "-" + std::to_string(i);
  const std::string reply = Ask(Web(), "GET /pages/help.html HTTP/1.1\r\nRange: bytes=" + ranges + "\r\n\r\n");
  EXPECT_THAT(reply, testing::AllOf(testing::StartsWith("HTTP/1.1 200"), testing::HasSubstr("</html>")));
  EXPECT_LT(SignIn(), 2);
}

}  // namespace
}  // namespace server
