/*
 * Tests connections over real sockets, against a Listener in the same program or against peers
 * that stall, break off or never answer. Whatever a connection reports is turned by a Diary into
 * one line of text, and a test waits for a number of lines before it compares them. Each frame
 * that Send accepts ends in one line, sent or unsent, and a connection that fails adds a last line
 * with the trouble. The codes in it are mostly Winsock's, such as 10054 for a reset. Closing one's
 * own side is no trouble and adds no line.
 */
#include "net/hub/connection.hpp"

#include <gmock/gmock.h>

#include <condition_variable>
#include <future>
#include <mutex>
#include <set>

#include "base/under_way.hpp"
#include "net/hub/addresses.hpp"
#include "tests/net/hub/bad_peer.hpp"

namespace kxio {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::StartsWith;

Frame MakeFrame(int32_t id, const std::string& body) { return {id, {body.begin(), body.end()}}; }

/// Writes down what a connection tells, and lets a test wait for it.
struct Diary {
  Connection::Events Events() {
    // Holds the notes themselves and not the Diary, so an event that comes late still has
    // somewhere to write.
    const auto write = [notes = _notes](const std::string& note) {
      std::lock_guard hold(notes->lock);
      notes->lines.push_back(note);
      notes->changed.notify_all();
    };
    const auto text = [](const Frame& frame) {
      return std::to_string(frame.id) + " " + std::string(frame.body.begin(), frame.body.end());
    };
    return {
        .onOpen = [=] { write("open"); },
        .onFrame = [=](Frame frame) { write("got " + text(frame)); },
        .onSent = [=](Frame frame) { write("sent " + text(frame)); },
        .onUnsent = [=](int32_t id,
                        const NetError& error) { write("unsent " + std::to_string(id) + " " + error.reason); },
        .onTrouble =
            [=](Connection::Trouble trouble, const NetError& error) {
              // Indexed by the value of Trouble, so the order must match that enum.
              const char* names[] = {"address", "connect", "lost"};
              write(names[int(trouble)] + (" " + std::to_string(error.code)) + " " + error.reason);
            },
    };
  }

  // Returns a copy as soon as there are at least `count` lines, or after ten seconds with whatever
  // there is. Callers therefore check the size too; a count of 0 gives the present state at once.
  std::vector<std::string> Wait(size_t count) {
    std::unique_lock hold(_notes->lock);
    _notes->changed.wait_for(hold, 10s, [&] { return _notes->lines.size() >= count; });
    return _notes->lines;
  }

 private:
  struct Notes {
    std::mutex lock;
    std::condition_variable changed;
    std::vector<std::string> lines;
  };
  std::shared_ptr<Notes> _notes = std::make_shared<Notes>();
};

TEST(ConnectionTest, CarriesFramesBothWays) {
  Diary server, client;
  Listener listener([&](std::shared_ptr<Connection> connection) {
    // Sent before the events are handed over, and yet its outcome reaches them: the server's diary
    // has "sent 1 hello".
    connection->Send(MakeFrame(1, "hello"));
    Connection::Events events = server.Events();
    // Echoes instead of writing down, which is why the server's diary has no "got" line. The
    // closure shares ownership of the connection it answers on.
    events.onFrame = [connection](Frame frame) { connection->Send(std::move(frame)); };
    return events;
  });
  Connection connection("localhost:" + std::to_string(listener.Port()), client.Events());
  // Probably not open yet: the frame is kept and goes out once it is.
  connection.Send(MakeFrame(2, "early"));
  // In any order, since the server's greeting and the fate of the client's own frame don't wait
  // for each other.
  EXPECT_THAT(client.Wait(4), testing::UnorderedElementsAre("open", "got 1 hello", "sent 2 early", "got 2 early"));
  EXPECT_TRUE(connection.IsOpen());
  connection.Close();
  EXPECT_FALSE(connection.IsOpen());
  EXPECT_FALSE(connection.Send(MakeFrame(3, "late")));
  EXPECT_THAT(server.Wait(4), ElementsAre("open", "sent 1 hello", "sent 2 early",
                                          "lost 10101 the other side has closed the connection"));
  // Still four: neither the client's own closing nor the refused frame has left a line.
  EXPECT_EQ(client.Wait(4).size(), 4u);
}

TEST(ConnectionTest, ClosingLetsOutWhatWasSent) {
  const std::string body(3'000'000, 'x');
  std::promise<std::string> received;
  // Greets, so that there is something unread when the connection is closed, and takes its time.
  BadPeer peer([&](BadPeer::Line& line) {
    line.Send(FrameBytes(1, "hello"));
    std::this_thread::sleep_for(50ms);
    received.set_value(line.Receive());
  });
  Diary diary;
  {
    // Destroyed at the end of this block with 3 MB barely begun. TCP answers a close with unread
    // input by a reset, which can cost the peer what is still on its way, so the greeting has to
    // be dealt with before the socket is closed.
    Connection connection(peer.Address(), diary.Events());
    connection.Send(MakeFrame(2, body));
    connection.Send(MakeFrame(3, "last"));
  }
  EXPECT_EQ(received.get_future().get(), FrameBytes(2, body) + FrameBytes(3, "last"));
  EXPECT_EQ(diary.Wait(2).back(), "sent 3 last");
}

TEST(ConnectionTest, EndsWhereTheOtherSideDoesNotRead) {
  std::promise<void> isLost;
  // Keeps the connection without reading. The promise must be kept at the end of the test, or the
  // peer's destructor would wait for this thread for ever.
  BadPeer peer([&](BadPeer::Line&) { isLost.get_future().wait(); });
  Diary diary;
  Connection connection(peer.Address(), diary.Events());
  const Frame frame = MakeFrame(1, std::string(1 << 20, 'x'));
  size_t sent = 0;
  while (connection.Send(frame) && sent < 100) ++sent;
  // Frames are 1 MiB each, so less than 40 MiB may pile up before Send refuses.
  EXPECT_LT(sent, 40u);
  // One line for "open", one for the fate of each accepted frame and one for the loss, which comes
  // last.
  EXPECT_THAT(diary.Wait(sent + 2).back(), StartsWith("lost 10055"));
  EXPECT_TRUE(connection.IsOver());
  isLost.set_value();
}

TEST(ConnectionTest, TellsWhyThereIsNone) {
  const DeafPeer deaf;
  // Notes are compared by their beginning. "address 1100" thus fits both 11001 and 11002, as
  // resolvers differ in how they report an unknown name.
  const struct {
    std::string address;
    std::string note;
  } cases[] = {
      {"127.0.0.1:1", "connect 10061 Connection refused"},
      {deaf.Address(), "connect 10060 Connection timed out"},
      {"no-such-host.invalid:80", "address 1100"},
      {"127.0.0.1", "address -1 an address is"},
      {":80", "address -1 an address is"},
      {"127.0.0.1:http", "address -1 the address has no port"},
      {"127.0.0.1:65536", "address -1 the address has no port"},
      {"::1:80", "address -1"},
  };
  for (const auto& c : cases) {
    Diary diary;
    Connection connection(c.address, diary.Events(), {.connectTimeout = 100ms});
    // 1 if the frame was accepted, and then its "unsent" line comes before the trouble. If it was
    // refused, the trouble is the only line.
    const size_t unsent = connection.Send(MakeFrame(7, ""));  // it may be over already
    const auto notes = diary.Wait(unsent + 1);
    ASSERT_EQ(notes.size(), unsent + 1) << c.address;
    EXPECT_THAT(notes[0], StartsWith(unsent ? "unsent 7 " : c.note)) << c.address;
    EXPECT_THAT(notes.back(), StartsWith(c.note)) << c.address;
    EXPECT_TRUE(connection.IsOver());
    EXPECT_FALSE(connection.Send(MakeFrame(8, "")));
  }
}

TEST(ConnectionTest, TellsHowItWasLost) {
  const std::string good = FrameBytes(1, "a"), big = FrameBytes(2, std::string(9000, 'x'));
  // Only whole frames are reported: a header or body that breaks off leaves no line of its own,
  // just the loss.
  const struct {
    const char* name;
    std::function<void(BadPeer::Line&)> script;
    std::vector<std::string> notes;
  } cases[] = {
      {"before a frame", [&](auto&) {}, {"open", "lost 10101"}},
      {"after frames",
       [&](auto& line) { line.Send(good + big + good); },
       {"open", "got 1", "got 2", "got 1", "lost 10101"}},
      {"in a header", [&](auto& line) { line.Send(good + big.substr(0, 5)); }, {"open", "got 1", "lost 10101"}},
      {"in a body", [&](auto& line) { line.Send(good + big.substr(0, 5000)); }, {"open", "got 1", "lost 10101"}},
      {"byte by byte", [&](auto& line) { line.Send(good + good, 1); }, {"open", "got 1", "got 1", "lost 10101"}},
      {"broken off", [&](auto& line) { line.Reset(); }, {"open", "lost 10054"}},
      {"a wrong length",
       [&](auto& line) {
         // Eight bytes of 0xFF read as a length of -1. The good frame behind them must not be
         // delivered. The peer stalls afterwards, so the connection has to end by itself and not
         // because the peer has gone.
         line.Send(good + std::string(8, '\xFF') + good);
         line.Stall();
       },
       {"open", "got 1", "lost -1 a frame of -1 bytes"}},
  };
  for (const auto& c : cases) {
    const BadPeer peer([&](BadPeer::Line& line) {
      // The client's frame 9 has no body, so this is all it sends. Reading it also leaves nothing
      // unread, which would turn the peer's plain close into a reset and 10101 into 10054.
      line.Receive(FRAME_HEADER);  // the connection stands on both sides
      c.script(line);
    });
    Diary diary;
    Connection::Events events = diary.Events();
    // An event may be left out. Here "sent 9" would turn up at no fixed place among the expected
    // lines.
    events.onSent = nullptr;
    Connection connection(peer.Address(), events);
    connection.Send(MakeFrame(9, ""));
    const auto notes = diary.Wait(c.notes.size());
    ASSERT_EQ(notes.size(), c.notes.size()) << c.name;
    for (size_t i = 0; i < notes.size(); ++i) EXPECT_THAT(notes[i], StartsWith(c.notes[i])) << c.name;
    EXPECT_TRUE(connection.IsOver());
  }
}

TEST(ConnectionTest, EveryFrameHasOneFateWhoeverClosesMeanwhile) {
  const std::string body(1000, 'x');
  for (int i = 0; i < 20; ++i) {
    BadPeer peer([&](BadPeer::Line& line) {
      // The peer leaves after 0, 3000, up to 57000 bytes of some 500000, so the break falls at a
      // different place each time; every other time it is a reset.
      line.Receive(i * 3000);
      if (i % 2) line.Reset();
    });
    Diary diary;
    Connection::Events events = diary.Events();
    // Whether the peer's end or our own Close comes first is open, so a line for the trouble would
    // make the count uncertain.
    events.onTrouble = nullptr;
    Connection connection(peer.Address(), events);
    diary.Wait(1);
    size_t taken = 0;
    for (int id = 0; id < 500; ++id) taken += connection.Send(MakeFrame(id, body));
    connection.Close();
    std::set<int> ids;
    for (const std::string& note : diary.Wait(1 + taken)) {
      // Works for "sent 12" and "unsent 12" alike: the text is cut at the first space, and stoi
      // skips that space.
      if (note != "open") ids.insert(std::stoi(note.substr(note.find(' '))));
    }
    EXPECT_EQ(ids.size(), taken);
    // As many different ids as accepted frames, and no line beyond them: none is lost and none
    // reported twice.
    EXPECT_EQ(diary.Wait(0).size(), 1 + taken);
  }
}

/// Between two ends in this program.
TEST(ConnectionTest, CountsWhatIsUnderWayUntilItIsHandledOrLost) {
  // Gives the count about five seconds to return to zero.
  const auto settles = [] {
    for (int i = 0; i < 5000 && base::UnderWay::Count() != 0; ++i) std::this_thread::sleep_for(1ms);
    return base::UnderWay::Count() == 0;
  };
  std::atomic<int> handled = 0, uncounted = 0;
  const auto handle = [&] {
    ++handled;
    // The frame being handled must still count, or the program could seem idle in the midst of its
    // work.
    uncounted += base::UnderWay::Count() < 1;
  };
  const auto greet = [&](std::shared_ptr<Connection> connection) {
    connection->Send(MakeFrame(1, "hello"));
    return Connection::Events{.onFrame = [connection, handle](Frame frame) {
      handle();
      connection->Send(std::move(frame));
    }};
  };
  // The count is shared by the whole program, so connections left from other tests would spoil it.
  ASSERT_TRUE(settles()) << "after the tests before";
  for (int i = 0; i < 40; ++i) {  // whoever ends it, and whatever is lost with it
    handled = 0;
    auto server = std::make_unique<Listener>(greet);
    auto guest = std::make_unique<Connection>("127.0.0.1:" + std::to_string(server->Port()),
                                              Connection::Events{.onFrame = [handle](const Frame&) { handle(); }});
    for (int frames = 0; frames < i * 10; ++frames) guest->Send(MakeFrame(3, std::string(1000, 'x')));
    if (i % 4 == 0) {
      EXPECT_TRUE(settles()) << i;
      // The guest handles the greeting and each echo, the server each frame: for i = 4 that is 1 +
      // 2 * 40 = 81.
      EXPECT_EQ(handled, 1 + 2 * i * 10) << "all has arrived";
    }
    // By i % 4: at 0 all arrives before the guest leaves, at 1 the guest goes first and the server
    // after it, at 2 the guest leaves in mid-traffic, and at 3 the server goes first and the guest
    // still sends.
    if (i % 4 == 1) guest = nullptr;
    if (i % 2) server = nullptr;
    if (i % 4 == 3) guest->Send(MakeFrame(3, "too late"));
    guest = nullptr;
    EXPECT_TRUE(settles()) << i;
  }
  EXPECT_EQ(uncounted, 0);
}

TEST(ConnectionTest, EndsQuicklyWhateverItIsDoing) {
  const DeafPeer deaf;
  const BadPeer stalled([](BadPeer::Line& line) { line.Stall(); });
  Diary diary;
  const auto begin = std::chrono::steady_clock::now();
  for (const std::string& address : {deaf.Address(), stalled.Address(), std::string("no-such-host.invalid:1")}) {
    for (int i = 0; i < 20; ++i) {
      Connection connection(address, diary.Events());
      // Every other connection gets a moment to start, so that both one barely begun and one in
      // the midst of connecting or resolving are ended.
      if (i % 2) std::this_thread::sleep_for(1ms);
    }
  }
  EXPECT_LT(std::chrono::steady_clock::now() - begin, 5s) << "waiting for a single one of them takes longer";
}

TEST(ConnectionTest, FindsTheWayThroughATranslator) {
  EXPECT_EQ(BehindTranslator("64:ff9b::102:304", "10.0.0.1"), "64:ff9b::a00:1");
}

}  // namespace
}  // namespace kxio
