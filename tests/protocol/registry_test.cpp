/*
 * Runs the checks that hold for the whole protocol at once: ids are unique, messages survive the
 * wire and JSON, several threads may work together, and damaged bytes are withstood. The fixture
 * loads the registry's rows anew for each test and collects their data types, which the tests then
 * pass on.
 */
#include "protocol/registry.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <thread>

#include "net/json.hpp"
#include "tests/net/random_record.hpp"

namespace {

using namespace kxio;

struct Registry : testing::Test {
  Registry() {
    ProtocolConfig::LoadPrococols(rows);
    for (const ProtocolItem& row : rows) types.push_back(&row.p->DataType());
  }
  // Filled before types, which is collected from these rows.
  std::vector<ProtocolItem> rows;
  std::vector<const Type*> types;
};

TEST_F(Registry, KnowsEveryMessageOnce) {
  std::map<int32_t, int> services;
  std::set<int32_t> ids;
  for (const ProtocolItem& row : rows) {
    EXPECT_TRUE(ids.insert(row.id).second) << row.name << " shares its id";
    // The high 16 bits of an id name the service, and the counts below are per service. A message
    // that is added or removed has to be counted there too.
    ++services[row.id >> 16];
  }
  EXPECT_THAT(services, testing::ElementsAre(testing::Pair(1, 6), testing::Pair(10, 25), testing::Pair(11, 490),
                                             testing::Pair(12, 59), testing::Pair(15, 18), testing::Pair(20, 416)));
}

TEST_F(Registry, EveryMessageSurvivesTheWire) { ExpectRoundTrips(types); }

TEST_F(Registry, ThreadsMayUseItAtOnce) {
  // A jthread joins when it is destroyed, so the threads end with the test body, while the types
  // they refer to still exist.
  std::vector<std::jthread> threads;
  for (int i = 0; i < 4; ++i) threads.emplace_back([&] { ExpectRoundTrips(types); });
}

TEST_F(Registry, EveryMessageSurvivesJson) {
  for (const Type* type : types) {
    const SharedRecord record(*type);
    const SharedRecord again(*type);
    ReadJson(*type, again.Get(), ToJson(*type, record.Get()));
    // The texts are compared and not the records, so a field that JSON leaves out would go
    // unnoticed here.
    EXPECT_EQ(ToJson(*type, again.Get()), ToJson(*type, record.Get()));
  }
}

TEST_F(Registry, StandsDamagedBytes) { Fuzz(types); }

}  // namespace
