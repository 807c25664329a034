/*
 * Runs a SocketWorker inside a stepped World against scripted peers and checks what reaches
 * listeners, the log and the player. The peers' scripts run beside the test, so a test steps
 * frames until a condition holds and then compares what was gathered. Battle messages travel as
 * frames over a lasting connection, while lobby messages are HTTP posts with a frame as the reply.
 * Listeners are added before the traffic that they are to hear. Lost connections, malformed frames
 * and a change of scene are staged the same way, by what a script sends and when it ends.
 */
#include "app/session/SocketWorker.hpp"

#include <gmock/gmock.h>

#include <future>
#include <mutex>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/testers/Cheater.hpp"
#include "base/under_way.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/auth.hpp"
#include "protocol/gate.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/role.hpp"
#include "tests/net/hub/bad_peer.hpp"

namespace kx {
namespace {

using namespace std::chrono_literals;
using namespace gate::protocol::gate;
using namespace ls::protocol::battlefield;
using ls::protocol::role::EnterBattleFromLobbyRep;
using ls::protocol::role::EnterBattleFromLobbyReq;
using protocol::auth::AuthRep;
using protocol::auth::AuthReq;
using testing::ElementsAre;
using testing::HasSubstr;
using Line = BadPeer::Line;

// Gives the exact bytes of a message on the wire: the encoded body, framed with its type number.
// Tests compare whole requests with it and take its size as the length to receive.
template <class Message>
std::string Bytes(const typename Message::Data& data = {}) {
  // The frame is built from a pointer into this buffer, so the buffer needs a name that lives
  // through the next statement.
  const Octets body = Encode(data);
  return FrameBytes(Message::PROTOCOL_TYPE, {reinterpret_cast<const char*>(body.Used().data()), body.Size()});
}

/// Hears messages and writes them down.
class Ear : public Component {
 public:
  // Each of these writes a short word and one field, so a test can check order and content in one
  // comparison.
  void OnChallenge(const Challenge::Data& data) { heard.push_back("challenge " + data.nonce.Stored()); }
  void OnInfo(const ErrorInfo::Data& data) { heard.push_back("info " + std::to_string(data.errcode)); }
  // Takes the data by shared pointer where the others take a reference; listeners may have either
  // form.
  void OnAuth(std::shared_ptr<AuthRep::Data> data) { heard.push_back("auth " + std::to_string(data->userId)); }
  void Throw(const Challenge::Data&) { throw std::runtime_error("broken listener"); }
  // Sends from within a listener, so a reply goes out while the challenge is still being handed
  // round.
  void Login(const Challenge::Data&) { SocketWorker::Send<EnterBattleFromLobbyReq>({.roleId = 5}); }

  // Grows through the whole test and is not cleared, so counts to wait for are totals.
  std::vector<std::string> heard;
};

// Gives each test a fresh world with one hub and one ear, and gathers log lines by level.
struct SocketWorkerTest : testing::Test {
  SocketWorkerTest() {
    sink = Log::AddSink([this](LogLevel level, const std::string& line) {
      // A line may be logged beside the test's own thread, so the texts are written under the
      // lock.
      std::lock_guard hold(lock);
      (level == LogLevel::Info ? infos : errors) += line + "\n";
      // Such a line stands in `errors` or `infos` as well.
      if (line.starts_with("ConnectError_")) told.push_back(line);
    });
    SocketWorker::_ServerIP = "127.0.0.1";
  }
  // The sink writes into members of this fixture. It has to go before they do, as their own end
  // may still log something.
  ~SocketWorkerTest() override { Log::RemoveSink(sink); }

  /// Lets frames pass until `condition` holds.
  bool Wait(const std::function<bool()>& condition) {
    // At least ten seconds pass before this gives up, as every round sleeps a millisecond. The
    // condition is looked at after a step, so one frame passes even if it held before.
    for (int i = 0; i < 10'000; ++i) {
      world.Step(0.001f);
      if (condition()) return true;
      std::this_thread::sleep_for(1ms);
    }
    return false;
  }
  bool WaitForHeard(size_t count) {
    return Wait([&] { return ear->heard.size() >= count; });
  }
  // Returns a copy made under the lock, so the caller can search it while more lines come in.
  std::string Errors() {
    std::lock_guard hold(lock);
    return errors;
  }
  std::string Infos() {
    std::lock_guard hold(lock);
    return infos;
  }

  // A failed ASSERT_TRUE leaves this helper but not the test that called it.
  void Connect(const BadPeer& peer) {
    hub->ConnectBattleField(peer.Address());
    ASSERT_TRUE(Wait([&] { return hub->BattleConnected(); }));
  }

  // Stands before the hub and the ear, so that it exists when they are created and is destroyed
  // after their refs.
  World world;
  Ref<SocketWorker> hub = Object::Create("hub")->Add<SocketWorker>();
  Ref<Ear> ear = Object::Create("ear")->Add<Ear>();
  std::vector<std::string> told;  ///< what the player would be shown: without a screen it goes to the log
  std::mutex lock;
  std::string errors, infos;
  int sink = 0;
};

// A listener is known by its object and method together. Messages are handed to ProcessProtocol
// directly, so neither a peer nor a frame is needed.
TEST_F(SocketWorkerTest, KeepsListenersOnceInOrderAndWithTheirObjects) {
  const auto call = [] {
    SocketWorker::ProcessProtocol(Encode(Challenge::Data{.nonce = "n"}).Used(), Challenge::PROTOCOL_TYPE);
  };
  auto other = Object::Create("other")->Add<Ear>();
  SocketWorker::AddProtListener<Challenge>(ear.Get(), &Ear::OnChallenge);
  SocketWorker::AddProtListener<Challenge>(ear.Get(), &Ear::OnChallenge);
  SocketWorker::AddProtListener<Challenge>(other.Get(), &Ear::OnChallenge);
  call();
  EXPECT_THAT(ear->heard, ElementsAre("challenge n"));
  EXPECT_EQ(other->heard.size(), 1u);
  SocketWorker::RemoveProtListener<Challenge>(ear.Get(), &Ear::OnChallenge);
  // Its listener is not removed by hand; the next call has to pass over it without an error.
  other->GetObject().Destroy();
  call();
  // One removal was enough although the same listener had been added twice.
  EXPECT_EQ(ear->heard.size(), 1u);
  // No message has this number, yet adding and removing a listener for it must log nothing.
  SocketWorker::AddProtListener(-1, ProtocolDelegate(ear.Get(), &Ear::OnChallenge));
  SocketWorker::RemoveProtListener(-1, ProtocolDelegate(ear.Get(), &Ear::OnChallenge));
  EXPECT_EQ(Errors(), "");
}

TEST_F(SocketWorkerTest, AnswersTheBattleServersChallenge) {
  std::string login;
  const BadPeer peer([&](Line& line) {
    line.Send(Bytes<Challenge>());
    login = line.Receive(Bytes<EnterBattleFromLobbyReq>({.roleId = 5}).size());
    line.Send(Bytes<ErrorInfo>({.errcode = 1}));
    line.Stall();
  });
  SocketWorker::AddProtListener<Challenge>(ear.Get(), &Ear::Login);
  SocketWorker::AddProtListener<ErrorInfo>(ear.Get(), &Ear::OnInfo);
  EXPECT_FALSE(hub->BattleConnected());
  Connect(peer);
  // The peer sends ErrorInfo after it has stored `login`, so once that is heard the string can be
  // read.
  ASSERT_TRUE(WaitForHeard(1));
  EXPECT_EQ(login, Bytes<EnterBattleFromLobbyReq>({.roleId = 5}));
}

// Six frames go out in one piece, and the good ones at both ends must be heard despite those
// between. An unknown number, a body of three bytes that is too short for its int, and a throwing
// listener cost one error line each. KeepAlive has no listener here and costs none.
TEST_F(SocketWorkerTest, AWrongMessageCostsNothingButItself) {
  const BadPeer peer([&](Line& line) {
    line.Send(Bytes<ErrorInfo>({.errcode = 1}) + FrameBytes(0x7FFFFFFF, "?") +
              FrameBytes(ErrorInfo::PROTOCOL_TYPE, "cut") + Bytes<Challenge>() + Bytes<KeepAlive>() +
              Bytes<ErrorInfo>({.errcode = 2}));
    line.Stall();
  });
  SocketWorker::AddProtListener<ErrorInfo>(ear.Get(), &Ear::OnInfo);
  // Comes ahead of OnChallenge on purpose: the exception ends the round for this message, so
  // "challenge" is missing from what is heard.
  SocketWorker::AddProtListener<Challenge>(ear.Get(), &Ear::Throw);
  SocketWorker::AddProtListener<Challenge>(ear.Get(), &Ear::OnChallenge);
  Connect(peer);
  ASSERT_TRUE(WaitForHeard(2));
  EXPECT_THAT(ear->heard, ElementsAre("info 1", "info 2"));
  EXPECT_EQ(Errors(), "Can't found protocol of id 2147483647\nErrorInfo: Unmarshal_int\nChallenge: broken listener\n");
}

// Whether a loss is told depends on what the server said before the line closed. It is told
// between a successful entry and the end of the battle or a granted exit; a `needTime` of 60 means
// that the player is still inside.
TEST_F(SocketWorkerTest, ALostBattleIsToldAndOneThatIsOverIsNot) {
  const std::string enter = Bytes<EnterBattleFromLobbyRep>();
  const struct {
    const char* name;
    std::string messages;
    bool isTold;
  } cases[] = {
      {"asked for something from the lobby", Bytes<KeepAlive>(), false},
      {"refused", Bytes<EnterBattleFromLobbyRep>({.retCode = 7}), false},
      {"in battle", enter, true},
      {"in battle, by nonsense", enter + std::string(8, '\xFF'), true},
      {"battle over", enter + Bytes<NotifyBattlefieldClose>(), false},
      {"must stay", enter + Bytes<QuitBattlefieldRes>({.needTime = 60}), true},
      {"left", enter + Bytes<QuitBattlefieldRes>(), false},
  };
  for (const auto& c : cases) {
    told.clear();
    const BadPeer peer([&](Line& line) {
      // Waits for the request sent below. Otherwise the peer could send and close before Connect
      // has seen the connection, and Connect would fail.
      line.Receive(8);
      line.Send(c.messages);
    });
    Connect(peer);
    SocketWorker::Send<BattlefiledDayRewardReq>({});
    EXPECT_TRUE(Wait([&] { return !hub->BattleConnected(); })) << c.name;
    // The flag counts as 0 or 1 here, so a loss must be told exactly once.
    EXPECT_EQ(told.size(), c.isTold) << c.name;
    // Sending on the lost connection is logged with code 10054, but must not tell the player a
    // second time.
    SocketWorker::Send<KeepAlive>({});
    world.Step(0.1f);
    EXPECT_EQ(told.size(), c.isTold) << c.name;
  }
  EXPECT_THAT(Errors(), HasSubstr("Battle [KeepAlive] BeginSend error: the connection is lost code:10054 at tiem "));
}

// Before any attempt to connect, a failed send is just logged. After one, the player is told as
// well.
TEST_F(SocketWorkerTest, SendingWithoutAConnectionIsToldOnceOneWasTried) {
  SocketWorker::Send<KeepAlive>({});
  world.Step(0.1f);
  EXPECT_THAT(Errors(), HasSubstr("Battle [KeepAlive] BeginSend error: there is no connection code:-1 at tiem "));
  EXPECT_TRUE(told.empty());

  hub->ConnectBattleField("127.0.0.1:1");
  SocketWorker::Send<KeepAlive>({});
  // Fails for the same reason as the message before it, so it adds neither a notice nor a log
  // line.
  SocketWorker::Send<ErrorInfo>({});
  world.Step(0.1f);
  EXPECT_THAT(told, ElementsAre("ConnectError_NoConnection"));
  EXPECT_THAT(Errors(), HasSubstr("[KeepAlive] BeginSend error: not connected code:10057"));
  EXPECT_THAT(Errors(), testing::Not(HasSubstr("[ErrorInfo]")));
}

// The credit is sent while no connection stands yet, which for the KeepAlive in the test above was
// told to the player. Here it must stay quiet.
TEST_F(SocketWorkerTest, ACreditOnTheWayIntoABattleIsNoLostConnection) {
  Object::Create("players")->Add<PlayerManager>();
  const DeafPeer deaf;
  hub->ConnectBattleField(deaf.Address());
  GameUtils::SynPlayerGem();
  world.Step(0.1f);
  EXPECT_TRUE(told.empty());
}

// One hub goes through a refused port, an address that can't be read and a peer that doesn't
// answer, and must still connect to a good one afterwards.
TEST_F(SocketWorkerTest, AFailedConnectionLeavesNothingBehind) {
  const BadPeer good([](Line& line) { line.Stall(); });
  const DeafPeer deaf;
  hub->ConnectBattleField("127.0.0.1:1");
  ASSERT_TRUE(Wait([&] { return !Errors().empty(); }));
  EXPECT_THAT(Errors(), HasSubstr("Battle [] ConnectCallback error, Connection refused code:10061"));
  hub->ConnectBattleField("nonsense");
  // The log already holds the refusal, so this waits for its own text and not for just any error.
  ASSERT_TRUE(Wait([&] { return Errors().find("BeginConnect to nonsense error code:-1") != std::string::npos; }));
  hub->ConnectBattleField(deaf.Address());
  EXPECT_FALSE(hub->BattleConnected());
  Connect(good);
  hub->DisconnectBattleField();
  EXPECT_FALSE(hub->BattleConnected());
  // Covers the failed attempts and the wanted disconnect alike: none of them is a lost battle.
  EXPECT_TRUE(told.empty());
}

TEST_F(SocketWorkerTest, AsksTheLobby) {
  std::string head;
  const BadPeer lobby([&](Line& line) {
    const std::string request = line.ReceivePost(&head);
    // Answers the expected bytes alone. Any other request gets an empty body, which the last send
    // of this test uses to provoke "Bad size".
    line.SendReply(request == Bytes<AuthReq>({.username = "坦"}) ? Bytes<AuthRep>({.userId = 7}) : "");
  });
  SocketWorker::_ServerPort = lobby.Port();
  SocketWorker::AddProtListener<AuthRep>(ear.Get(), &Ear::OnAuth);
  SocketWorker::Send<AuthReq>({.username = "坦"});
  ASSERT_TRUE(WaitForHeard(1));
  EXPECT_THAT(head, testing::StartsWith("POST / HTTP/1.1\r\n"));
  EXPECT_FALSE(hub->LobbyConnected());
  // Needs no frame and no traffic: the lobby counts as connected at once, and later posts carry
  // the role in their path.
  hub->ConnectLobby("12");
  EXPECT_TRUE(hub->LobbyConnected());
  SocketWorker::Send<AuthReq>({.username = "坦"});
  ASSERT_TRUE(WaitForHeard(2));
  EXPECT_THAT(head, testing::StartsWith("POST /?roleid=12 HTTP/1.1\r\n"));
  SocketWorker::Send<AuthReq>({});
  ASSERT_TRUE(Wait([&] { return !Errors().empty(); }));
  EXPECT_THAT(Errors(), testing::StartsWith("Lobby [AuthReq] Http error response: Bad size code:-1 at tiem "));
}

// In the tutorial the hook takes lobby, battle and chat messages before they reach the net, and it
// does so within the call, as no frame is stepped before the check.
TEST_F(SocketWorkerTest, TheTutorialAnswersInPlaceOfTheServers) {
  std::vector<int32_t> taken;
  GameLobbyManager::IsTeachBattle = true;
  SocketWorker::CheckSendProtocol = [&](int32_t pid, const SharedRecord&) { taken.push_back(pid); };
  SocketWorker::Send<AuthReq>({});
  SocketWorker::Send<EnterBattleFromLobbyReq>({});
  hub->SendHttpChat(KeepAlive::Data(), KeepAlive::PROTOCOL_TYPE);
  EXPECT_THAT(taken,
              ElementsAre(AuthReq::PROTOCOL_TYPE, EnterBattleFromLobbyReq::PROTOCOL_TYPE, KeepAlive::PROTOCOL_TYPE));
  // This one is not taken by the hook. It goes out as usual, and its failure in the log proves
  // that.
  SocketWorker::Send<lobby::protocol::common::LobbySynPoolReq>({});
  ASSERT_TRUE(Wait([&] { return !Errors().empty(); }));
  EXPECT_THAT(Errors(), testing::StartsWith("LobbySync [LobbySynPoolReq] Http error sending: "));
}

// ShowLog by itself traces nothing; together with DoubleTapUpgrade it traces replies. Sent
// messages appear once IsTracing is set.
TEST_F(SocketWorkerTest, TracesWhatTestersMaySee) {
  const BadPeer lobby([&](Line& line) {
    line.ReceivePost();
    line.SendReply(Bytes<AuthRep>({.username = "me"}));
  });
  SocketWorker::_ServerPort = lobby.Port();
  SocketWorker::AddProtListener<AuthRep>(ear.Get(), &Ear::OnAuth);
  Cheater::SetValue("ShowLog", true);
  world.Step(0.1f);
  SocketWorker::Send<AuthReq>({});
  ASSERT_TRUE(WaitForHeard(1));
  // The shortened name covers both AuthReq and AuthRep.
  EXPECT_THAT(Infos(), testing::Not(HasSubstr("AuthRe")));
  Cheater::SetValue("DoubleTapUpgrade", true);
  world.Step(0.1f);
  SocketWorker::Send<AuthReq>({});
  // Handed in while tracing is on, to show that KeepAlive is left out of the trace.
  SocketWorker::ProcessProtocol(Encode(KeepAlive::Data()).Used(), KeepAlive::PROTOCOL_TYPE);
  ASSERT_TRUE(WaitForHeard(2));
  EXPECT_THAT(Infos(), testing::Not(HasSubstr("AuthReq")));
  EXPECT_THAT(Infos(), HasSubstr("-->> Recive AuthRep at time "));
  EXPECT_THAT(Infos(), testing::Not(HasSubstr("KeepAlive")));

  Cheater::SetValue("ShowLog", false);
  world.Step(0.1f);
  // A world refuses a second SocketWorker, as AnotherSceneStartsAfresh shows, so the old one goes
  // first.
  hub->GetObject().Destroy();
  SocketWorker::IsTracing = true;
  hub = Object::Create("next")->Add<SocketWorker>();
  // Traced within the call, before any step. The password and the wid must come out as "***",
  // while the name stays readable.
  SocketWorker::Send<AuthReq>({.username = "before any frame", .password = "hidden", .wid = "D@hidden"});
  EXPECT_THAT(Infos(), HasSubstr("<<-- Send AuthReq at time "));
  EXPECT_THAT(Infos(), HasSubstr(R"({"username":"before any frame","password":"***","wid":"***","type":0,)"));
  EXPECT_THAT(Infos(), testing::Not(HasSubstr("hidden")));
}

TEST_F(SocketWorkerTest, AsksForOneReplyAlone) {
  // Counts the posts, and so picks the reply for each. The ask with id 5 fails before it is sent;
  // there is no fifth reply for it.
  std::atomic<int> requests = 0;
  const BadPeer lobby([&](Line& line) {
    line.ReceivePost();
    const std::string replies[] = {Bytes<AuthRep>({.userId = 1}), Bytes<AuthRep>({.userId = 2}), FrameBytes(-1, "x"),
                                   "?"};
    line.SendReply(replies[requests++]);
  });
  SocketWorker::_ServerPort = lobby.Port();
  SocketWorker::AddProtListener<AuthRep>(ear.Get(), &Ear::OnAuth);
  std::vector<std::string> got;
  const auto ask = [&](int32_t pid, SocketWorker::ReplyCallback callback) {
    // Waits for the end of each request before the next begins, which keeps requests and replies
    // in step.
    const Task task = ear->Run(SocketWorker::SendWWWProtocol(AuthReq::Data(), pid, NetChannelType::Lobby, callback));
    EXPECT_TRUE(Wait([&] { return task.IsDone(); }));
  };
  // An empty record means failure, and then the error says why.
  const auto write = [&](const SharedRecord& reply, const std::string& error) {
    got.push_back(reply ? reply.ToString() : error);
  };
  ask(AuthReq::PROTOCOL_TYPE, write);
  // A callback takes the reply for itself, so the listener for the same message hears nothing.
  EXPECT_TRUE(ear->heard.empty());
  // Without a callback the reply goes to the listeners, here the second one with user 2. It
  // therefore leaves no entry in `got`, which has four entries for five asks.
  ask(AuthReq::PROTOCOL_TYPE, nullptr);
  EXPECT_THAT(ear->heard, ElementsAre("auth 2"));
  ask(AuthReq::PROTOCOL_TYPE, write);
  ask(AuthReq::PROTOCOL_TYPE, write);
  ask(5, write);
  EXPECT_THAT(got, ElementsAre("(,0,1,True,)", "Can't found protocol of id -1",
                               "Bad receive size when sending " + std::to_string(AuthReq::PROTOCOL_TYPE),
                               "Can't found protocol of id 5"));
  EXPECT_THAT(Errors(), HasSubstr("Send www protocol error ,pid:5, pName:Unkonwn,channel:Lobby,error:Can't found"));
}

TEST_F(SocketWorkerTest, BringsOneMessageToABattle) {
  std::promise<std::string> received;
  const BadPeer peer([&](Line& line) {
    line.Send(Bytes<Challenge>());
    received.set_value(line.Receive());
  });
  hub->SendOnceProtocol(KeepAlive::Data{.time = 3}, KeepAlive::PROTOCOL_TYPE, peer.Address());
  // Blocks without stepping the world, so the message has to go out without the help of a frame.
  EXPECT_EQ(received.get_future().get(), Bytes<KeepAlive>({.time = 3}));
  EXPECT_FALSE(hub->KickConnected());
  hub->SendOnceProtocol(KeepAlive::Data(), KeepAlive::PROTOCOL_TYPE, "127.0.0.1:1");
  EXPECT_TRUE(Wait([&] { return Errors().find("Lobby2Battle [KeepAlive] ") != std::string::npos; }));
}

// The list holds an address without host or port, a refusing port, a peer that hangs up without an
// answer and a good one. Each failure must let the next battle have its turn.
TEST_F(SocketWorkerTest, TakesTheRoleOutOfItsBattlesWhateverTheServersDo) {
  std::vector<std::string> kicks;
  const auto kicked = [&](const std::string& bytes) {
    std::lock_guard hold(lock);
    // An empty text adds nothing, so `kicked("")` just reads the count under the lock.
    if (!bytes.empty()) kicks.push_back(bytes);
    return kicks.size();
  };
  const BadPeer silent([&](Line& line) { line.Receive(20); });
  const BadPeer good([&](Line& line) {
    kicked(line.Receive(20));
    line.Send(Bytes<KickBattleFromLobbyRes>({.code = 1}));
    line.Receive();
  });
  hub->KickOutFromBattle(1, {{":", 1}, {"127.0.0.1:1", 2}, {silent.Address(), 3}, {good.Address(), 4}});
  // Called while the first list is still being worked through; its battle must come after those,
  // as the order of 4 and 5 shows.
  hub->KickOutFromBattle(1, {{good.Address(), 5}});
  ASSERT_TRUE(Wait([&] { return kicked("") == 2 && !hub->KickConnected(); }));
  EXPECT_THAT(kicks, ElementsAre(Bytes<KickBattleFromLobbyReq>({1, 4}), Bytes<KickBattleFromLobbyReq>({1, 5})));
}

TEST_F(SocketWorkerTest, AnotherSceneStartsAfresh) {
  std::atomic<bool> isClosed = false;
  const BadPeer battle([&](Line& line) {
    line.Send(Bytes<ErrorInfo>({.errcode = 1}));
    line.Receive();
    isClosed = true;
  });
  const BadPeer slow([&](Line& line) {
    line.ReceivePost();
    while (!isClosed) std::this_thread::sleep_for(1ms);
    line.SendReply(Bytes<AuthRep>());
  });
  // Carries the ear into the next scene, where it could still hear a late reply.
  world.Keep(&ear->GetObject());
  SocketWorker::AddProtListener<ErrorInfo>(ear.Get(), &Ear::OnInfo);
  SocketWorker::AddProtListener<AuthRep>(ear.Get(), &Ear::OnAuth);
  SocketWorker::_ServerPort = slow.Port();
  Connect(battle);
  ASSERT_TRUE(WaitForHeard(1));
  // The lobby holds back its answers until the battle line is closed, so all six requests are
  // still open when the scene changes.
  for (int i = 0; i < 6; ++i) SocketWorker::Send<AuthReq>({});
  auto twin = Object::Create("twin");
  EXPECT_FALSE(twin->Add<SocketWorker>());
  EXPECT_EQ(SocketWorker::Instance(), hub);

  world.SetSceneBuilder([](const std::string&) { Object::Create("hub")->Add<SocketWorker>(); });
  world.LoadScene("next");
  world.Step(0.1f);
  ASSERT_TRUE(SocketWorker::Instance());
  EXPECT_FALSE(hub);
  EXPECT_FALSE(SocketWorker::Instance()->BattleConnected());
  // The battle line must be closed by the scene change, and the old requests must run out without
  // leaving work behind.
  EXPECT_TRUE(Wait([&] { return isClosed && UnderWay::Count() == 0; }));
  world.Step(0.001f);
  // The late replies did arrive, but an "auth" entry here would mean that the old scene's
  // listeners had outlived it.
  EXPECT_THAT(ear->heard, ElementsAre("info 1"));
}

}  // namespace
}  // namespace kx
