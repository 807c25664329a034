#include "config/ConfigSets.hpp"

#include <gmock/gmock.h>

#include "config/goods.hpp"
#include "net/json.hpp"
#include "net/wire.hpp"
#include "tests/net/sample_bytes.hpp"

namespace kx {
namespace {

Octets BytesOf(const SharedRecord& table) {
  Octets bytes;
  Write(table.GetType(), table.Get(), bytes);
  return bytes;
}

void FillWithSamples(ConfigSets& sets) {
  SampleBytes samples;
  for (auto& [name, table] : sets._mapTable) {
    Octets bytes;
    samples.Append(table.GetType(), bytes);
    ASSERT_TRUE(ConfigSets::ParseConfig(table, bytes.Used())) << name;
  }
}

TEST(ConfigSets, FindsATableByClassByNameAndByField) {
  const ConfigSets sets;
  EXPECT_EQ(sets._mapTable.Size(), 102u);
  EXPECT_EQ(&sets.GetConfig<resouce::tech::Tech>(), &sets._configTech);
  EXPECT_EQ(&sets.GetConfig<path::TGoods>(), sets._mapTable.At("tgoods").Get());
}

TEST(ConfigSets, EveryTableIsWrittenAsItWasRead) {
  SampleBytes samples(3);
  for (auto& [name, table] : ConfigSets()._mapTable) {
    Octets bytes;
    samples.Append(table.GetType(), bytes);
    EXPECT_EQ(Read(table.GetType(), table.Get(), bytes.Used()), bytes.Size()) << name;
    EXPECT_EQ(BytesOf(table), bytes) << name;
  }
}

TEST(ConfigSets, EveryTableCanBeWrittenByFieldNames) {
  ConfigSets sets;
  FillWithSamples(sets);
  for (auto& [name, table] : sets._mapTable) {
    const SharedRecord again(table.GetType());
    ReadJson(table.GetType(), again.Get(), ToJson(table.GetType(), table.Get()));
    EXPECT_EQ(BytesOf(again), BytesOf(table)) << name;
  }
}

TEST(ConfigSets, ACacheHoldsTheVersionAndAllTables) {
  ConfigSets sets;
  sets._version = "5d41402abc4b2a76b9719d911017c592";
  FillWithSamples(sets);
  std::vector<uint8_t> cache = sets.Marshal().GetBytes();
  cache.push_back(1);  // what follows is not read
  ConfigSets again;
  again.Unmarshal(cache);
  EXPECT_EQ(again._version, sets._version);
  for (auto& [name, table] : sets._mapTable) EXPECT_EQ(BytesOf(again._mapTable.At(name)), BytesOf(table)) << name;
}

TEST(ConfigSets, ADamagedCacheLeavesNoRows) {
  ConfigSets sets;
  const Octets empty = sets.Marshal();
  FillWithSamples(sets);
  const Octets cache = sets.Marshal();
  for (size_t left = 0; left < cache.Size(); left += 1 + left / 20) {
    ConfigSets again;
    EXPECT_THROW(again.Unmarshal(cache.Used(0, left)), MarshalException) << left;
    EXPECT_EQ(again.Marshal(), empty) << left;
  }
}

}  // namespace
}  // namespace kx
