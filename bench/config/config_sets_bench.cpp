#include <benchmark/benchmark.h>

#include "config/ConfigSets.hpp"
#include "net/plan.hpp"
#include "tests/net/random_record.hpp"

namespace kx {
namespace {

/// The rows of a table of either form.
size_t RowsOf(const SharedRecord& table) {
  const Type& type = table.GetType();
  if (type.kind == Type::Table) return SizeOf(type, table.Get());
  size_t rows = 0;
  for (const auto& field : PlanOf(type).fields) rows += SizeOf(*field.type, At(table.Get(), field.offset));
  return rows;
}

/// A cache with this many rows, shared evenly by all tables.
Octets MakeCache(size_t rows) {
  ConfigSets sets;
  std::mt19937_64 random(1);
  size_t tablesLeft = sets._mapTable.Size();
  for (auto& [name, table] : sets._mapTable) {
    const size_t share = rows / tablesLeft--;
    while (RowsOf(table) < share) FillRandomly(table.GetType(), table.Get(), random);
    rows -= std::min(rows, RowsOf(table));
  }
  return sets.Marshal();
}

void ReadCache(benchmark::State& state) {
  const Octets cache = MakeCache(50000);
  for (auto _ : state) {
    ConfigSets sets;
    sets.Unmarshal(cache.Used());
    benchmark::DoNotOptimize(sets);
  }
  state.SetBytesProcessed(state.iterations() * cache.Size());
}
BENCHMARK(ReadCache)->Unit(benchmark::kMillisecond);

void WriteCache(benchmark::State& state) {
  ConfigSets sets;
  sets.Unmarshal(MakeCache(50000).Used());
  for (auto _ : state) benchmark::DoNotOptimize(sets.Marshal());
}
BENCHMARK(WriteCache)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kx
