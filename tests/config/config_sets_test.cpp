/*
 * Checks that the set of config tables can be looked up, written and read back without loss, in
 * binary and as JSON. The fixture collects the table types for the generic round trip and damage
 * checks, while Fill puts random contents into the tables for the tests that compare whole sets.
 * Tables are compared by their written form.
 */
#include "config/ConfigSets.hpp"

#include <gmock/gmock.h>

#include "config/goods.hpp"
#include "net/json.hpp"
#include "tests/net/random_record.hpp"

namespace kx {
namespace {

struct ConfigSetsTest : testing::Test {
  ConfigSetsTest() {
    for (auto& [name, table] : sets._mapTable) types.push_back(&table.GetType());
  }
  void Fill() {
    // The seed is fixed, so a failure comes back with the same contents on the next run.
    std::mt19937_64 random(1);
    for (auto& [name, table] : sets._mapTable) {
      for (int i = 0; i < 3; ++i) FillRandomly(table.GetType(), table.Get(), random);
    }
  }
  static Octets BytesOf(const SharedRecord& table) {
    Octets bytes;
    Write(table.GetType(), table.Get(), bytes);
    return bytes;
  }

  ConfigSets sets;
  std::vector<const Type*> types;
};

TEST_F(ConfigSetsTest, FindsATableByClassByNameAndByField) {
  EXPECT_EQ(sets._mapTable.Size(), 102u);
  // Addresses are compared, since a lookup has to give the very table the set holds, not an equal
  // copy.
  EXPECT_EQ(&sets.GetConfig<resouce::tech::Drops>(), &sets._configDrops);
  EXPECT_EQ(&sets.GetConfig<path::TGoods>(), sets._mapTable.At("tgoods").Get());
}

TEST_F(ConfigSetsTest, EveryTableIsWrittenAsItWasRead) { ExpectRoundTrips(types); }

TEST_F(ConfigSetsTest, EveryTableCanBeWrittenByFieldNames) {
  Fill();
  for (auto& [name, table] : sets._mapTable) {
    const std::string json = ToJson(table.GetType(), table.Get());
    const SharedRecord again(table.GetType());
    ReadJson(table.GetType(), again.Get(), json);
    EXPECT_EQ(ToJson(table.GetType(), again.Get()), json) << name;
  }
}

TEST_F(ConfigSetsTest, ACacheHoldsTheVersionAndAllTables) {
  sets._version = "5d41402abc4b2a76b9719d911017c592";
  Fill();
  std::vector<uint8_t> cache = sets.Marshal().GetBytes();
  cache.push_back(1);  // what follows is not read
  ConfigSets again;
  again.Unmarshal(cache);
  EXPECT_EQ(again._version, sets._version);
  for (auto& [name, table] : sets._mapTable) EXPECT_EQ(BytesOf(again._mapTable.At(name)), BytesOf(table)) << name;
}

TEST_F(ConfigSetsTest, ADamagedCacheLeavesNoRows) {
  const Octets empty = sets.Marshal();
  Fill();
  const Octets cache = sets.Marshal();
  // Cuts grow with the length: up to 20 bytes each length is tried, then 22, 24 and so on in steps
  // of about a twentieth, which keeps a long cache quick to test.
  for (size_t left = 0; left < cache.Size(); left += 1 + left / 20) {
    ConfigSets again;
    EXPECT_THROW(again.Unmarshal(cache.Used(0, left)), MarshalException) << left;
    // A failed read must not leave the tables read before the cut: the set has to be written just
    // like one never filled.
    EXPECT_EQ(again.Marshal(), empty) << left;
  }
}

TEST_F(ConfigSetsTest, StandsDamagedBytes) { Fuzz(types); }

}  // namespace
}  // namespace kx
