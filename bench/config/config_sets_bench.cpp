#include <benchmark/benchmark.h>

#include "config/ConfigSets.hpp"
#include "tests/net/sample_bytes.hpp"

namespace kx {
namespace {

/// A cache of all tables, with `rows` rows in each of their collections.
Octets MakeCache(int32_t rows) {
  ConfigSets sets;
  SampleBytes samples(rows);
  for (auto& [name, table] : sets._mapTable) {
    Octets bytes;
    samples.Append(table.GetType(), bytes);
    Read(table.GetType(), table.Get(), bytes.Used());
  }
  return sets.Marshal();
}

constexpr int32_t ROWS = 472;  // in 106 collections: 50,000 rows

void ReadCache(benchmark::State& state) {
  const Octets cache = MakeCache(ROWS);
  for (auto _ : state) {
    ConfigSets sets;
    sets.Unmarshal(cache.Used());
    benchmark::DoNotOptimize(sets);
  }
  state.SetBytesProcessed(state.iterations() * cache.Size());
}
BENCHMARK(ReadCache)->Unit(benchmark::kMillisecond);

void WriteCache(benchmark::State& state) {
  const Octets cache = MakeCache(ROWS);
  ConfigSets sets;
  sets.Unmarshal(cache.Used());
  for (auto _ : state) benchmark::DoNotOptimize(sets.Marshal());
  state.SetBytesProcessed(state.iterations() * cache.Size());
}
BENCHMARK(WriteCache)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kx
