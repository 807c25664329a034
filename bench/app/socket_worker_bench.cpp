#include "app/session/SocketWorker.hpp"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <thread>

#include "base/clock.hpp"
#include "net/hub/connection.hpp"
#include "protocol/auth.hpp"
#include "protocol/gate.hpp"
#include "tests/net/hub/bad_peer.hpp"

namespace kx {
namespace {

using gate::protocol::gate::KeepAlive;
using protocol::auth::AuthRep;
using protocol::auth::AuthReq;

constexpr int BURST = 100'000;

/// Counts messages, and those that came out of turn.
class Counter : public Component {
 public:
  void OnKeepAlive(const KeepAlive::Data& data) { misplaced += data.time != count++; }
  void OnAuth(const AuthRep::Data&) { ++count; }

  int count = 0;
  int misplaced = 0;
};

/// The client's hub, and a battle server that gives back what it gets.
struct Client {
  Client() {
    Log::SetConsoleLevel(LogLevel::Warning);
    hub->ConnectBattleField("127.0.0.1:" + std::to_string(server.Port()));
    while (!hub->BattleConnected()) world.Step(0.001f);
  }

  World world;
  Ref<SocketWorker> hub = Object::Create("hub")->Add<SocketWorker>();
  Ref<Counter> counter = Object::Create("counter")->Add<Counter>();
  Listener server{[](std::shared_ptr<Connection> connection) {
    return Connection::Events{.onFrame = [connection](kxio::Frame frame) { connection->Send(std::move(frame)); }};
  }};
};

/// There and back; the client takes in what has come once a frame.
void BurstOfSmallFrames(benchmark::State& state) {
  Client client;
  SocketWorker::AddProtListener<KeepAlive>(client.counter.Get(), &Counter::OnKeepAlive);
  for (auto _ : state) {
    client.counter->count = 0;
    for (int i = 0; i < BURST; ++i) SocketWorker::Send<KeepAlive>({.time = i});
    while (client.counter->count < BURST) client.world.Step(0.001f);
  }
  if (client.counter->misplaced) state.SkipWithError("frames came out of order");
  state.SetItemsProcessed(state.iterations() * BURST);
}
BENCHMARK(BurstOfSmallFrames)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A request to the lobby and its reply, without the wait for the next frame.
void LobbyRequest(benchmark::State& state) {
  const Octets body = Encode(AuthRep::Data());
  const std::string reply =
      FrameBytes(AuthRep::PROTOCOL_TYPE, {reinterpret_cast<const char*>(body.Used().data()), body.Size()});
  const BadPeer lobby([&](BadPeer::Line& line) {
    line.ReceivePost();
    line.SendReply(reply);
  });
  Client client;
  SocketWorker::_ServerIP = "127.0.0.1";
  SocketWorker::_ServerPort = lobby.Port();
  SocketWorker::AddProtListener<AuthRep>(client.counter.Get(), &Counter::OnAuth);
  int sent = 0;
  for (auto _ : state) {
    SocketWorker::Send<AuthReq>({});
    for (++sent; client.counter->count < sent; client.world.Step(0.0001f)) {
      std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
  }
}
BENCHMARK(LobbyRequest)->Unit(benchmark::kMicrosecond)->UseRealTime();

double ProcessorSeconds() {
  rusage usage = {};
  getrusage(RUSAGE_SELF, &usage);
  const auto seconds = [](const timeval& time) { return time.tv_sec + time.tv_usec * 1e-6; };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

/// Connected, 30 frames a second, and nothing to do.
void Idle(benchmark::State& state) {
  Client client;
  const double before = ProcessorSeconds(), begin = Clock::RealTime();
  for (auto _ : state) {
    std::this_thread::sleep_for(std::chrono::milliseconds(33));
    client.world.Step(0.033f);
  }
  state.counters["percent of a core"] = 100 * (ProcessorSeconds() - before) / (Clock::RealTime() - begin);
}
BENCHMARK(Idle)->Iterations(60)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace kx
