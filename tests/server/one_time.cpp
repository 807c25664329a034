#include "tests/driver/one_time.hpp"

#include <optional>

#include "tests/server/late.hpp"

namespace {

/// Gives each test of the server its time, as the driver does for those of the client.
struct TimeGiver : testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { time.emplace(); }
  void OnTestEnd(const testing::TestInfo&) override { time.reset(); }

  std::optional<OneTime> time;
};

const bool isGiven = (testing::UnitTest::GetInstance()->listeners().Append(new TimeGiver), true);

}  // namespace
