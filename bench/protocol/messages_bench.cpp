#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include "net/wire.hpp"
#include "protocol/chat.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/registry.hpp"

namespace {

using namespace kx::client::protocol;
using namespace kx::protocol::common;
using namespace kxio;

IProtocol& Find(int32_t id) {
  static std::vector<ProtocolItem>& rows = *[] {
    auto* rows = new std::vector<ProtocolItem>;
    ProtocolConfig::LoadPrococols(*rows);
    return rows;
  }();
  return *std::find_if(rows.begin(), rows.end(), [&](auto& row) { return row.id == id; })->p;
}

/// 1,000 objects that come into view, each with two way points, one process, two buffs and six short texts.
MoveToEnter::Data Crowd() {
  MoveToEnter::Data crowd;
  for (int32_t i = 0; i < 1000; ++i) {
    EnterAttr object{.id = {7'000'000'000 + i, i},
                     .pName = "Commander",
                     .rank = 4,
                     .name = "3rd Armour",
                     .gangId = 42,
                     .gangName = "Northern",
                     .gangIcon = "badge_1008",
                     .level = 5,
                     .curpos = {float(i), 2.5f},
                     .lastUpdateTime = 1'500'000'000'000 + i,
                     .destList = {{1, 2}, {3, 4}},
                     .destListOnRoad = {true, false},
                     .dropShow = "12|7"};
    object.objAttr.curState.processes.Add(3, {10, 60});
    object.objAttr.nbuffs = {{1, 2, 3, 4, 5, 6, 7}, {2, 3, 4, 5, 6, 7, 8}};
    crowd.enterList.Add(std::move(object));
  }
  return crowd;
}

void DecodeCrowd(benchmark::State& state) {
  const IProtocol& protocol = Find(MoveToEnter::PROTOCOL_TYPE);
  const Octets body = protocol.Marshal(Crowd());
  for (auto _ : state) benchmark::DoNotOptimize(protocol.Unmarshal(body.Used()));
  state.SetBytesProcessed(state.iterations() * body.Size());
}
BENCHMARK(DecodeCrowd)->Unit(benchmark::kMicrosecond);

void EncodeCrowd(benchmark::State& state) {
  const IProtocol& protocol = Find(MoveToEnter::PROTOCOL_TYPE);
  const SharedRecord crowd = Crowd();
  for (auto _ : state) benchmark::DoNotOptimize(protocol.Marshal(crowd));
  state.SetBytesProcessed(state.iterations() * protocol.Marshal(crowd).Size());
}
BENCHMARK(EncodeCrowd)->Unit(benchmark::kMicrosecond);

/// A valid megabyte of keys that all collide under a multiplying hash without a secret.
void DecodeHostileKeys(benchmark::State& state) {
  using kx::chat::protocol::SendMessageToMany;
  SendMessageToMany::Data message;
  for (uint64_t i = 0; i < (1 << 20) / 8; ++i) message.toRoleIds.Add(int64_t((i << 32 | i) * 0xF1DE83E19937733Du));
  const IProtocol& protocol = Find(SendMessageToMany::PROTOCOL_TYPE);
  const Octets body = protocol.Marshal(message);
  for (auto _ : state) benchmark::DoNotOptimize(protocol.Unmarshal(body.Used()));
  state.SetBytesProcessed(state.iterations() * body.Size());
}
BENCHMARK(DecodeHostileKeys)->Unit(benchmark::kMillisecond);

/// 16 MiB in which a list and the first list in it both claim an item for each byte. Run it alone to read its memory.
void RefuseLyingCounts(benchmark::State& state) {
  constexpr int32_t SIZE = (16 << 20) - 100;
  using kx::ls::protocol::army::MapObjInfoRes;
  const IProtocol& protocol = Find(MapObjInfoRes::PROTOCOL_TYPE);
  const Octets empty = protocol.Marshal(MapObjInfoRes::Data{});
  Octets body;
  std::copy_n(empty.Used().begin(), empty.Size() - 1, body.Extend(empty.Size() - 1));  // all but the count
  AppendCompact(body, SIZE / 2);
  AppendCompact(body, 0);  // the title
  AppendCompact(body, SIZE / 2);
  std::fill_n(body.Extend(SIZE), SIZE, 0);

  const auto peakMb = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
  };
  const double before = peakMb();
  for (auto _ : state) {
    try {
      protocol.Unmarshal(body.Used());
      return state.SkipWithError("it was taken");
    } catch (const MarshalException&) {  // as it should be
    }
  }
  state.counters["grown_mb"] = peakMb() - before;
}
BENCHMARK(RefuseLyingCounts)->Unit(benchmark::kMillisecond);

struct Counter : base::Referable {
  void OnStop(const MoveStopBroadcast::Data& stop) { sum += stop.id.instance; }
  int64_t sum = 0;
};

/// Small messages, decoded and handed to one listener.
void DispatchSmall(benchmark::State& state) {
  IProtocol& protocol = Find(MoveStopBroadcast::PROTOCOL_TYPE);
  Counter counter;
  protocol.AddReciveListener({&counter, &Counter::OnStop});
  const Octets body = protocol.Marshal(MoveStopBroadcast::Data{});
  for (auto _ : state) protocol.Process(protocol.Unmarshal(body.Used()));
  protocol.RemoveReciveListener({&counter, &Counter::OnStop});
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(DispatchSmall);

}  // namespace
