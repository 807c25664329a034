#include <benchmark/benchmark.h>

#include "protocol/client.hpp"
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
