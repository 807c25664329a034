/*
 * Runs HttpChannels against a BadPeer whose script receives each request and decides how to answer
 * or fail it. Post sends a frame or lets it wait, PostWaiting gives waiting ones their turn, and
 * results and errors come back through the shared HandOff, from which the tests take them. Scripts
 * run beside the test, so what both touch is atomic, locked, or read only after the reply has
 * arrived.
 */
#include "net/hub/http_channels.hpp"

#include <gmock/gmock.h>

#include "base/clock_hands.hpp"
#include "base/under_way.hpp"
#include "tests/net/hub/bad_peer.hpp"

namespace kxio {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using Line = BadPeer::Line;

struct HttpChannelsTest : testing::Test {
  void Open(const BadPeer& peer) { channels.SetUrl(NetChannelType::Lobby, "http://" + peer.Address() + "?roleid=12"); }
  void Post(int32_t id, const std::string& body) {
    channels.Post(NetChannelType::Lobby, {id, {body.begin(), body.end()}});
  }

  /// Waits for so many results and errors together.
  HandOff::Lists Wait(size_t count) {
    HandOff::Lists all;
    // Take may give only a part of what is expected, so the lists add up over the rounds. After
    // 5000 rounds of at least 1 ms it returns what it has, which is why callers check the sizes.
    for (int i = 0; i < 5000 && all.results.size() + all.errors.size() < count; ++i) {
      channels.PostWaiting();
      HandOff::Lists some = handOff->Take();
      std::move(some.results.begin(), some.results.end(), std::back_inserter(all.results));
      std::move(some.errors.begin(), some.errors.end(), std::back_inserter(all.errors));
      std::this_thread::sleep_for(1ms);
    }
    return all;
  }

  // Has to stand before channels, since members are initialized in the order of their declaration
  // and channels is built from it.
  const std::shared_ptr<HandOff> handOff = std::make_shared<HandOff>();
  HttpChannels channels{handOff};
};

TEST_F(HttpChannelsTest, PostsAFrameAndHandsOverTheReply) {
  std::string request;
  const BadPeer peer([&](Line& line) {
    // Written before the reply goes out and read by the test only after that reply has arrived, so
    // it needs no lock.
    request = line.ReceivePost();
    line.SendReply(FrameBytes(9, "reply"));
  });
  Open(peer);
  Post(8, "question");
  const auto arrived = Wait(1);
  ASSERT_EQ(arrived.results.size(), 1u);
  EXPECT_EQ(request, FrameBytes(8, "question"));
  const SocketState& reply = arrived.results[0];
  EXPECT_EQ(reply.type, SocketStateType::Recive);
  EXPECT_EQ(reply.channel, NetChannelType::Lobby);
  EXPECT_EQ(reply.pid, 9);
  EXPECT_EQ(std::string(reply.data.begin(), reply.data.end()), "reply");
}

// Promises 13 bytes, the size of FrameBytes(9, "reply") with 4 + 4 + 5, but brings only three.
const std::string CUT = "HTTP/1.1 200 OK\r\nContent-Length: 13\r\n\r\nabc";

TEST_F(HttpChannelsTest, AnyFaultIsOneErrorWithItsRequest) {
  const std::string good = FrameBytes(9, "reply");
  const struct {
    const char* error;
    std::function<void(Line&)> script;
  } cases[] = {
      {"Empty reply", [&](Line&) {}},
      {"", [&](Line& line) { line.Reset(); }},
      {"", [&](Line& line) { line.Send(CUT); }},
      {"status 500", [&](Line& line) { line.SendReply(good, "500 Broken"); }},
      {"", [&](Line& line) { line.Send(std::string(1000, '\xFF')); }},
      {"Bad size", [&](Line& line) { line.SendReply(""); }},
      {"Bad size", [&](Line& line) { line.SendReply(FrameBytes(9, "")); }},
      {"Bad size", [&](Line& line) { line.SendReply(good + "x"); }},
      {"Bad size", [&](Line& line) { line.SendReply(std::string(20, '\xFF')); }},
  };
  // The same channels serve all cases, so a failed request has to leave them able to post the next
  // one to a new address.
  for (const auto& c : cases) {
    const BadPeer peer([&](Line& line) {
      line.ReceivePost();
      c.script(line);
    });
    Open(peer);
    Post(8, "question");
    const auto arrived = Wait(1);
    EXPECT_TRUE(arrived.results.empty());
    ASSERT_EQ(arrived.errors.size(), 1u) << c.error;
    EXPECT_THAT(arrived.errors[0].message, testing::StartsWith("Http error response: "));
    EXPECT_THAT(arrived.errors[0].message, HasSubstr(c.error));
    // An error carries the id of the request, 8, whereas a result carries the id in the reply's
    // own frame, 9.
    EXPECT_EQ(arrived.errors[0].pid, 8);
    EXPECT_EQ(arrived.errors[0].code, -1);
  }

  // LobbySync never got an address. This too arrives as an error in the hand-off and not as an
  // exception from Post.
  channels.Post(NetChannelType::LobbySync, {7, {}});
  const auto arrived = Wait(1);
  ASSERT_EQ(arrived.errors.size(), 1u);
  EXPECT_EQ(arrived.errors[0].message, "Http error sending: the channel has no address");
  EXPECT_EQ(arrived.errors[0].channel, NetChannelType::LobbySync);
}

TEST_F(HttpChannelsTest, FourAreUnderWayAndTheOthersFollowInTheirOrder) {
  std::mutex lock;
  std::vector<std::string> begun;
  std::atomic<bool> isOpen = false;
  const BadPeer peer([&](Line& line) {
    const std::string request = line.ReceivePost();
    {
      std::lock_guard hold(lock);
      // Noted before the wait for isOpen, so begun shows which requests have reached the peer
      // while none is answered yet.
      begun.push_back(request);
    }
    while (!isOpen) std::this_thread::sleep_for(1ms);
    line.SendReply(request);
  });
  Open(peer);
  for (int i = 1; i <= 6; ++i) Post(i, "x");
  const auto count = [&] {
    std::lock_guard hold(lock);
    return begun.size();
  };
  while (count() < 4) std::this_thread::sleep_for(1ms);
  // With four requests held by the peer, this call must not start a fifth.
  channels.PostWaiting();
  EXPECT_EQ(base::UnderWay::Count(), 4);
  isOpen = true;
  EXPECT_EQ(Wait(6).results.size(), 6u);
  // Needs no lock: all six replies are in, and each script adds its request before it replies. The
  // fifth and sixth may reach the peer in either order, so only their presence behind the first
  // four is checked.
  EXPECT_THAT(std::vector(begun.begin() + 4, begun.end()),
              testing::UnorderedElementsAre(FrameBytes(5, "x"), FrameBytes(6, "x")));
}

TEST_F(HttpChannelsTest, WhatIsUnderWaySurvivesItsChannels) {
  std::atomic<bool> areGone = false, isReceived = false;
  const BadPeer peer([&](Line& line) {
    while (!areGone) std::this_thread::sleep_for(1ms);
    // Receives nothing until the channels are destroyed, so the request has to be sent and
    // answered without them.
    isReceived = line.ReceivePost() == FrameBytes(8, "last words");
    line.SendReply(FrameBytes(9, "reply"));
  });
  {
    HttpChannels shortLived(handOff);
    shortLived.SetUrl(NetChannelType::Lobby, "http://" + peer.Address());
    shortLived.Post(NetChannelType::Lobby, {8, {'l', 'a', 's', 't', ' ', 'w', 'o', 'r', 'd', 's'}});
  }
  areGone = true;
  EXPECT_EQ(Wait(1).results.size(), 1u);
  EXPECT_TRUE(isReceived);
}

TEST_F(HttpChannelsTest, WhatTakesTooLongEndsAlsoWithoutItsChannels) {
  const std::function<void(Line&)> scripts[] = {
      [](Line&) {},
      [](Line& line) { line.Send(CUT); },
      [](Line& line) {
        line.Send(CUT.substr(0, CUT.size() - 3));
        // At one byte each 30 ms the 13 promised bytes take at least 360 ms. Bytes that keep
        // coming must not prolong the time limit.
        for (; line.IsUp(); std::this_thread::sleep_for(30ms)) line.Send("x");
      },
  };
  for (const auto& script : scripts) {
    const BadPeer peer([&](Line& line) {
      line.ReceivePost();
      script(line);
      // Keeps the script from returning, which would end the request as an empty reply instead of
      // a timeout.
      line.Stall();
    });
    {
      HttpChannels shortLived(handOff, 0.1);
      shortLived.SetUrl(NetChannelType::Lobby, "http://" + peer.Address());
      shortLived.Post(NetChannelType::Lobby, {8, {'x'}});
    }
    const auto arrived = Wait(1);
    ASSERT_EQ(arrived.errors.size(), 1u);
    EXPECT_EQ(arrived.errors[0].message, "Http error response: timed out");
    EXPECT_EQ(arrived.errors[0].pid, 8);
  }
}

TEST_F(HttpChannelsTest, TheTimeOfARequestBeginsWithItsConnection) {
  std::atomic<int> begun = 0;
  const BadPeer peer([&](Line& line) {
    line.ReceivePost();
    // The count decides who is answered: the first five requests to arrive stall, the sixth gets
    // its reply. So the test waits for five before it moves the clock.
    if (++begun <= 5) return line.Stall();
    line.SendReply(FrameBytes(9, "reply"));
  });
  base::ClockHands::TakeOver(0);
  HttpChannels others(handOff);
  others.SetUrl(NetChannelType::Lobby, "http://" + peer.Address());
  for (int i = 0; i < 4; ++i) others.Post(NetChannelType::Lobby, {8, {'x'}});
  Open(peer);
  Post(8, "the last that finds room");
  Post(8, "this one waits for it");
  while (begun < 5) std::this_thread::sleep_for(1ms);
  // All six requests were posted at the same time, yet only the five that hold a connection may
  // run out of it. The sixth connects after this move and still has its full time, hence five
  // errors and one result.
  base::ClockHands::Move(HttpChannels::TIMEOUT + 1);
  channels.PostWaiting();
  while (base::UnderWay::Count() > 0) std::this_thread::sleep_for(1ms);
  base::ClockHands::Move(1);
  const HandOff::Lists arrived = handOff->Take();
  EXPECT_EQ(arrived.errors.size(), 5u);
  EXPECT_EQ(arrived.results.size(), 1u);
  // The checks above are EXPECT, which goes on after a failure, so the clock is given back in that
  // case too.
  base::ClockHands::GiveBack();
}

}  // namespace

}  // namespace kxio
