/*
 * Follows requests from the moment a panel sends them until an answer, a refusal or silence ends
 * them, together with the waiting mask over the screen. Most tests set the battle flag, so that
 * nothing leaves the client: sent messages are recorded by a hook, and Reply feeds answers in as
 * if they had arrived. Such answers carry no mark of their request, so they are matched by order.
 * Two tests switch the flag off and talk to a real local HTTP server instead. After about 30
 * simulated seconds without an answer a request counts as unanswered, which is why many tests pass
 * 31.
 */
#include "ui/Request.hpp"

#include <future>
#include <thread>

#include <httplib.h>

#include "app/scenes/Logo.hpp"
#include "net/hub/frame.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/market.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/ErrCodeManager.hpp"

namespace kx {
namespace {

using lobby::protocol::accountBind::LobbyAccountBindRep;
using lobby::protocol::accountBind::LobbyAccountBindReq;
using lobby::protocol::common::LobbyRequestRes;
using lobby::protocol::login::LobbySynRoleInfoRep;
using lobby::protocol::login::LobbySynRoleInfoReq;
using lobby::protocol::role::LobbyCdkeyRep;
using lobby::protocol::role::LobbyCdkeyReq;
using testing::ElementsAre;
using testing::IsEmpty;

/// A panel that asks the lobby, which answers when the test wants it to.
struct RequestTest : PanelTest {
  // Stands for the panel that asks. A request is bound to it, so its callbacks and its mask end
  // with it.
  struct Asker : Component {
    std::vector<int> gems;
    void OnRole(const LobbySynRoleInfoRep::Data& role) { gems.push_back(role.gem); }
  };

  RequestTest() {
    GameLobbyManager::EnterBattleData.roleId = 1001;
    GameLobbyManager::SessionId = "session";
    GameLobbyManager::IsTeachBattle = true;  // nothing goes over the network
    // Each sending is recorded, also a repeated one, so the size of the list tells how often
    // something was sent.
    SocketWorker::CheckSendProtocol = [this](int32_t, const SharedRecord& data) { sent.push_back(data); };
  }

  template <class Message>
  void Reply(typename Message::Data data) {
    SocketWorker::ProcessProtocol(Encode(data).Used(), Message::PROTOCOL_TYPE);
  }
  // Uses the default options: the mask is shown, and the request isn't repeated.
  auto Ask() { return Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {}); }

  std::vector<SharedRecord> sent;
  Ref<SocketWorker> hub = Object::Create("hub")->Add<SocketWorker>();
  Ref<ErrCodeManager> errors = Object::Create("errors")->Add<ErrCodeManager>();
  Ref<Asker> asker = Object::Create("asker", ui->_anchorCenter)->Add<Asker>();
};

TEST_F(RequestTest, GoesBehindTheMaskWithRoleAndSession) {
  Ask().Then(&Asker::OnRole);
  // The request was made with empty data; role and session are filled in on the way out.
  const LobbySynRoleInfoReq::Data& data = sent.at(0);
  EXPECT_EQ(data.roleId, 1001);
  EXPECT_EQ(data.sessionId.Stored(), "session");
  EXPECT_TRUE(UIManager::IsWaiting());
  Reply<LobbySynRoleInfoRep>({.gem = 7});
  EXPECT_FALSE(UIManager::IsWaiting());
  // The request ended with its first answer, so a second one finds no taker.
  Reply<LobbySynRoleInfoRep>({.gem = 8});  // nobody asked
  EXPECT_THAT(asker->gems, ElementsAre(7));
}

TEST_F(RequestTest, GetsItsOwnAnswerWhenAnotherOvertakesIt) {
  // Keeps the server from answering the first request until the second has its answer.
  std::promise<void> isOvertaken;
  httplib::Server lobby;
  lobby.Post("/", [&](const httplib::Request& request, httplib::Response& response) {
    const kxio::Frame frame = kxio::ParseFrame(request.body);
    const auto role = kxio::Decode<LobbySynRoleInfoReq::Data>(frame.body);
    if (role.roleId == 1) {
      // Takes the held request out of the count of work under way; the matching call below puts it
      // back just before the request is released.
      UnderWay::Add(-1);  // held back
      isOvertaken.get_future().wait();
    }
    std::string bytes;
    // The role's number comes back as gems, so a pair of equal numbers proves that a request got
    // its own answer.
    const LobbySynRoleInfoRep::Data reply = {.gem = static_cast<int32_t>(role.roleId)};
    kxio::AppendFrame(bytes, LobbySynRoleInfoRep::PROTOCOL_TYPE, kxio::Encode(reply).Used());
    response.set_content(bytes, "application/octet-stream");
  });
  GameLobbyManager::IsTeachBattle = false;
  SocketWorker::_ServerIP = "127.0.0.1";
  // The port is chosen here, before the serving thread starts, so the client knows it in time.
  SocketWorker::_ServerPort = lobby.bind_to_any_port("127.0.0.1");
  // The thread is joined at the end of the test, so the server has to be stopped before, or the
  // join would never return.
  std::jthread serving([&] { lobby.listen_after_bind(); });

  std::vector<std::pair<int, int>> answers;
  for (const int id : {1, 2}) {
    Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {.roleId = id})
        .Then([&answers, id](const LobbySynRoleInfoRep::Data& role) { answers.emplace_back(id, role.gem); });
  }
  const auto answered = [&](size_t count) { return [&answers, count] { return answers.size() == count; }; };
  EXPECT_TRUE(Wait(answered(1)));
  UnderWay::Add(1);
  isOvertaken.set_value();
  EXPECT_TRUE(Wait(answered(2)));
  lobby.stop();
  // The second answer comes first, and neither is mixed up: over HTTP each request has its own
  // response.
  EXPECT_THAT(answers, ElementsAre(std::pair(2, 2), std::pair(1, 1)));
}

TEST_F(RequestTest, TellsOfARefusalAlsoWhereOthersTakeTheReply) {
  std::vector<int> codes;
  // Always takes the reply whatever its result, but the refusal is still passed to Else.
  Ask().Always([](const LobbySynRoleInfoRep::Data&) {}).Else([&](int code) { codes.push_back(code); });
  Reply<LobbySynRoleInfoRep>({.retCode = 178});
  EXPECT_THAT(codes, ElementsAre(178));
}

TEST_F(RequestTest, KeepsTheMaskUntilTheLastAnswer) {
  Ask().Then(&Asker::OnRole);
  // The sign tells the two requests apart: 1 went to the first, and -2 came from the second.
  Ask().Then([this](const LobbySynRoleInfoRep::Data& role) { asker->gems.push_back(-role.gem); });
  Reply<LobbySynRoleInfoRep>({.gem = 1});
  EXPECT_TRUE(UIManager::IsWaiting());
  // The mask has several holders. After both answers this one is left, and it goes only when the
  // component that holds it is destroyed.
  UIManager::BeginWaiting(asker);
  Reply<LobbySynRoleInfoRep>({.gem = 2});
  EXPECT_TRUE(UIManager::IsWaiting()) << "for something else";
  EXPECT_THAT(asker->gems, ElementsAre(1, -2));
  asker->Destroy();
  Frame(3);
  EXPECT_FALSE(UIManager::IsWaiting());
}

/// Until the lobby answers again, the role's money isn't what the screen says. Its horns are asked for, too.
TEST_F(RequestTest, TellsThatNoAnswerCameAndThenAsksForTheMoney) {
  httplib::Server lobby;
  // Written on the server's thread and read on the test's, hence atomic.
  std::atomic<int> asked = 0;
  lobby.Post("/", [&](const httplib::Request& request, httplib::Response& response) {
    // Other requests, such as that for the horns, get an empty response and aren't counted.
    if (kxio::ParseFrame(request.body).id != LobbySynRoleInfoReq::PROTOCOL_TYPE) return;
    std::string bytes;
    kxio::AppendFrame(bytes, LobbySynRoleInfoRep::PROTOCOL_TYPE, kxio::Encode(LobbySynRoleInfoRep::Data{}).Used());
    // The first response is no whole frame and counts as no answer; later ones are proper.
    response.set_content(++asked == 1 ? "half a rep" : bytes, "application/octet-stream");
  });
  GameLobbyManager::IsTeachBattle = false;
  SocketWorker::_ServerIP = "127.0.0.1";
  SocketWorker::_ServerPort = lobby.bind_to_any_port("127.0.0.1");
  std::vector<int> codes;
  Ask().Then(&Asker::OnRole).Else([&](int code) { codes.push_back(code); });
  std::jthread serving([&] { lobby.listen_after_bind(); });
  EXPECT_TRUE(WaitFor(Text("ConnectError_WaitingTimeOut")));
  // The mask stays until the player has confirmed the message, and only then does Else hear of it.
  EXPECT_TRUE(UIManager::IsWaiting());
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_THAT(codes, ElementsAre(NO_ANSWER));
  EXPECT_FALSE(UIManager::IsWaiting());
  // After the confirmation the role is asked for once more without the panel's doing.
  EXPECT_TRUE(Wait([&] { return asked == 2; }));
  lobby.stop();
  // The panel has been told already that no answer came, so it must not get one as well.
  Reply<LobbySynRoleInfoRep>({.gem = 7});  // too late
  EXPECT_THAT(asker->gems, IsEmpty());
}

TEST_F(RequestTest, AsksAgainForWhatIsNeededForLong) {
  Frame();
  // Without a mask, a repeated request is sent again by itself after the silence, unseen by the
  // player.
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {}, {.isMasked = false, .isRepeated = true})
      .Then(&Asker::OnRole);
  Pass(31);
  EXPECT_EQ(sent.size(), 2);
  Reply<LobbySynRoleInfoRep>({.gem = 7});
  Pass(31);
  // Once answered it is no longer repeated.
  EXPECT_EQ(sent.size(), 2);
  EXPECT_THAT(asker->gems, ElementsAre(7));

  // With a mask the player is asked first: the third message is the request itself, and the fourth
  // goes out only on his press. From then on it waits without the mask, and its answer still
  // counts.
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {}, {.isRepeated = true}).Then(&Asker::OnRole);
  Pass(31);
  EXPECT_EQ(sent.size(), 3);
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_EQ(sent.size(), 4);
  EXPECT_FALSE(UIManager::IsWaiting());
  Reply<LobbySynRoleInfoRep>({.gem = 8});
  EXPECT_THAT(asker->gems, ElementsAre(7, 8));
}

TEST_F(RequestTest, CanBeMadeAgainWhenNoAnswerCame) {
  Frame();
  std::vector<int> codes;
  Ask().Then(&Asker::OnRole).Else([&](int code) { codes.push_back(code); });
  // Two different requests run into the same silence, and one confirmation ends both.
  Request<LobbyCdkeyReq, LobbyCdkeyRep>(asker.Get(), {});
  Pass(31);
  // Arrives while the message is open and is dropped, but it uses up the first request's place.
  // That is why the next answer, 3, belongs to the new request.
  Reply<LobbySynRoleInfoRep>({.gem = 9});  // he reads already that none came
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_THAT(codes, ElementsAre(NO_ANSWER));
  EXPECT_FALSE(UIManager::IsWaiting());
  Ask().Then([this](const LobbySynRoleInfoRep::Data& role) { asker->gems.push_back(-role.gem); });
  EXPECT_TRUE(UIManager::IsWaiting());
  Reply<LobbySynRoleInfoRep>({.gem = 3});
  EXPECT_FALSE(UIManager::IsWaiting());
  EXPECT_THAT(asker->gems, ElementsAre(-3));
}

/// Over a battle's connection nothing but the order tells which request is answered.
TEST_F(RequestTest, KeepsItsPlaceWhenNoAnswerCame) {
  Frame();
  // Waits for the message that no answer came and confirms it.
  const auto giveUp = [&](double seconds) {
    Pass(seconds);
    Tap(Text("MESSAGEBOX_YES"));
  };
  Ask().Then(&Asker::OnRole);
  giveUp(31);
  Ask().Then(&Asker::OnRole);
  // The given-up request is still owed an answer, so the first one to come is counted as its own
  // and dropped. The second request goes on waiting and gets the 2.
  Reply<LobbySynRoleInfoRep>({.gem = 1});  // that to the first
  EXPECT_TRUE(UIManager::IsWaiting());
  Reply<LobbySynRoleInfoRep>({.gem = 2});
  EXPECT_THAT(asker->gems, ElementsAre(2));

  Ask().Then(&Asker::OnRole);  // is never answered
  giveUp(31);
  Ask().Then(&Asker::OnRole);
  // Looks like the late answer to the given-up request, so it is dropped too.
  Reply<LobbySynRoleInfoRep>({.gem = 4});
  // Six seconds suffice here instead of 30: with no further answer the old place is cleared, and
  // the next request gets its 5 at once.
  giveUp(6);  // no second answer has followed, so that it was its own
  Ask().Then(&Asker::OnRole);
  Reply<LobbySynRoleInfoRep>({.gem = 5});
  EXPECT_THAT(asker->gems, ElementsAre(2, 5));
}

TEST_F(RequestTest, TakesAnyAnswerToAQuestionThatIsRepeated) {
  using ls::protocol::market::TradingMarketInfoReq, ls::protocol::market::TradingMarketInfoRes;
  Frame();
  std::vector<int> prices;
  const auto ask = [&](int32_t market) {
    Request<TradingMarketInfoReq, TradingMarketInfoRes>(asker.Get(), {.id = {.instance = market}})
        .Then([&](const TradingMarketInfoRes::Data& offer) { prices.push_back(offer.costNum); });
  };
  ask(1);
  Pass(31);
  Tap(Text("MESSAGEBOX_YES"));
  // The same question as the one given up, so either answer fits, and the first to come is taken
  // at once instead of being dropped.
  ask(1);
  Reply<TradingMarketInfoRes>({.costNum = 7});
  EXPECT_FALSE(UIManager::IsWaiting());
  ask(2);
  // Nothing is left over from market 1 that could swallow this answer.
  Reply<TradingMarketInfoRes>({.costNum = 8});
  EXPECT_THAT(prices, ElementsAre(7, 8));
}

TEST_F(RequestTest, KeepsItsPlaceWithoutAMaskForAMinute) {
  Frame();
  std::vector<int> answers;
  // Notes the request's number and the answer's number side by side; they have to be equal.
  const auto ask = [&](int id, const RequestOptions& options) {
    Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {.roleId = id}, options)
        .Then([&answers, id](const LobbySynRoleInfoRep::Data& role) {
          answers.insert(answers.end(), {id, role.gem});
        });
  };
  const auto reply = [&](int id) { Reply<LobbySynRoleInfoRep>({.gem = id}); };
  ask(1, {.isMasked = false});
  ask(2, {.isMasked = false, .isRepeated = true});
  Pass(31);  // the second is sent again
  ask(3, {});
  // The first request has been given up in silence but keeps its place, so 1 is dropped. The
  // second was sent twice: its first answer counts and the other is dropped. So 3 reaches the
  // third.
  for (const int id : {1, 2, 2, 3}) reply(id);
  EXPECT_THAT(answers, ElementsAre(2, 2, 3, 3));

  ask(4, {});  // is never answered
  Pass(31);
  Tap(Text("MESSAGEBOX_YES"));
  // More than a minute after it was sent, the unanswered request loses its place, so the 5 isn't
  // taken for its late answer.
  Pass(31);
  ask(5, {});
  reply(5);
  EXPECT_THAT(answers, ElementsAre(2, 2, 3, 3, 5, 5));
}

TEST_F(RequestTest, IsNotRepeatedForWhoIsGoneOrHasAskedAnew) {
  Frame();
  // Only the newest of equal requests from one panel is repeated: three sendings and one
  // repetition make four.
  for (int i = 0; i < 3; ++i) {
    Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {}, {.isMasked = false, .isRepeated = true});
  }
  Pass(31);
  EXPECT_EQ(sent.size(), 4);
  // Without the panel there is nobody to repeat it for.
  asker->GetObject().Destroy();
  Pass(31);
  EXPECT_EQ(sent.size(), 4);
}

TEST_F(RequestTest, TellsOfNoAnswerAlsoWhenAnotherCantBeSentAgain) {
  Frame();
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(asker.Get(), {}, {.isMasked = false, .isRepeated = true});
  Ask();
  // Has to be announced before the fault happens in Pass.
  ExpectFault("can't be sent");
  // Replaced only after both requests were sent, so that just the repetition fails. The failure
  // must not keep the other request from ending and giving back its mask.
  SocketWorker::CheckSendProtocol = [](int32_t, const SharedRecord&) { throw std::runtime_error("can't be sent"); };
  Pass(31);
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_FALSE(UIManager::IsWaiting());
}

TEST_F(RequestTest, LeavesNoMaskWhenAllWindowsAreClosed) {
  Frame();
  std::vector<int> codes;
  Ask().Then(&Asker::OnRole).Else([&](int code) { codes.push_back(code); });
  // The message is open now. Closing it from outside has to count like a confirmation, or the mask
  // would stay for ever.
  Pass(31);
  while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();
  Frame(2);
  EXPECT_FALSE(UIManager::IsWaiting());
  EXPECT_THAT(codes, ElementsAre(NO_ANSWER));
}

TEST_F(RequestTest, TellsThePlayerWhoRefused) {
  Frame();
  std::vector<int> codes;
  const auto note = [&](int code) { codes.push_back(code); };
  Ask().Then(&Asker::OnRole).Else(note);
  // A refusal in the reply's own result is shown to the player and also passed to Else.
  Reply<LobbySynRoleInfoRep>({.retCode = 19});
  Frame();
  EXPECT_TRUE(Shows(Localization::GetErrMsg(19)));
  // The lobby may also refuse by the general result.
  Ask().Then(&Asker::OnRole).Else(note);
  // The general result names the refused request by its type, so that the right one is ended.
  Reply<LobbyRequestRes>({.reqType = LobbySynRoleInfoReq::PROTOCOL_TYPE, .ret = 111});
  Frame();
  EXPECT_TRUE(Shows(Localization::GetErrMsg(111)));
  EXPECT_FALSE(UIManager::IsWaiting());
  // Not all replies call their result the same.
  Request<LobbyAccountBindReq, LobbyAccountBindRep>(asker.Get(), {}).Then([](auto&) { FAIL(); }).Else(note);
  // Here the result is called resultCode, and it has to be recognised as a refusal just like
  // retCode.
  Reply<LobbyAccountBindRep>({.resultCode = 20});
  EXPECT_THAT(codes, ElementsAre(19, 111, 20));
  EXPECT_THAT(asker->gems, IsEmpty());
}

TEST_F(RequestTest, ReachesNobodyAfterItsPanelWasClosed) {
  Ask().Then(&Asker::OnRole).Else([](int) { FAIL(); });
  // The panel goes before the answer comes: neither callback may run, and the mask must not stay
  // behind.
  asker->GetObject().Destroy();
  Frame(3);
  Reply<LobbySynRoleInfoRep>({.gem = 7});
  EXPECT_FALSE(UIManager::IsWaiting());
}

TEST_F(RequestTest, OffersDiamondsToWhoLacksThemAndStartsAnewForWhoWasSignedOut) {
  Frame();
  // Being signed out loads a new scene; this builds the little of it that is needed, the user
  // interface and the logo.
  world.SetSceneBuilder([](const std::string&) {
    UIManager::Create();
    Object::Create("logo")->Add<Logo>();
  });
  // Names no request, since these codes concern the player whatever he asked for.
  Reply<LobbyRequestRes>({.ret = 168});
  EXPECT_TRUE(Shows(Text("PayStore_Tip_LackGem")));
  // The message has to show in the new scene, so the test waits for it instead of looking at once.
  Reply<LobbyRequestRes>({.ret = 154});
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(154)));
}

TEST_F(RequestTest, AnOrderToAWorksEndsWithItsNewStateOrWithAMereSuccess) {
  using ls::protocol::army::ManufactureInfoRes, ls::protocol::army::ManufactureReq;
  std::vector<int32_t> results;
  // Has no Then, only an Else, so the list shows which ending reaches it.
  const auto order = [&] {
    Request<ManufactureReq, ManufactureInfoRes>(asker.Get(), {}).Else([&](int32_t code) { results.push_back(code); });
  };
  order();
  Reply<ManufactureInfoRes>({});
  EXPECT_FALSE(UIManager::IsWaiting());
  order();
  // The result is 0, a success, but not the reply that was asked for. Else is called with that 0,
  // whereas the new state before ended the wait without it.
  Reply<ls::protocol::common::RequestRes>({.reqType = ManufactureReq::PROTOCOL_TYPE});
  EXPECT_FALSE(UIManager::IsWaiting());
  EXPECT_THAT(results, ElementsAre(0));
}

TEST_F(RequestTest, ASuccessInPlaceOfTheLobbysReplyEndsTheWait) {
  Ask().Then(&Asker::OnRole);
  // There is no role in a mere success, so Then isn't called, but the mask goes.
  Reply<LobbyRequestRes>({.reqType = LobbySynRoleInfoReq::PROTOCOL_TYPE});
  EXPECT_FALSE(UIManager::IsWaiting());
  EXPECT_THAT(asker->gems, IsEmpty());
}

}  // namespace
}  // namespace kx
