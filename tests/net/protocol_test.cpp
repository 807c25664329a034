/*
 * Checks IProtocol, which passes records of one type to its listeners in the order they were added
 * and turns them into bodies and back, and ProtocolRows, which fills a list of items from protocol
 * types. The methods of Panel cover the parameter forms a listener may have, and each notes its
 * call, so a test can compare both the order and the values seen.
 */
#include "net/protocol.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "net/registry.hpp"

namespace {

using namespace kxio;
using testing::ElementsAre;

struct Hello {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 700);
  struct Data {
    int32_t number = 5;
  };
};
struct Other {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 701);
  struct Data {
    int32_t number = 6;
  };
};

/// A panel that notes who was called.
struct Panel : base::Referable {
  void OnReference(const Hello::Data& data) { calls.push_back(data.number); }
  // Changes the record itself, so that listeners called later show whether they were given the
  // same one.
  void OnShared(std::shared_ptr<Hello::Data> data) { calls.push_back(++data->number); }
  void OnAny(const SharedRecord& data) { calls.push_back(data.As<Hello::Data>()->number * 10); }
  void OnWrong(const Other::Data&) { calls.push_back(-1); }
  void OnRemoving(const Hello::Data&) {
    calls.push_back(0);
    protocol->RemoveReciveListener({this, &Panel::OnReference});
  }
  IProtocol* protocol = nullptr;
  std::vector<int> calls;
};

struct ProtocolTest : testing::Test {
  ProtocolTest() { panel.protocol = &protocol; }
  IProtocol protocol{TypeOf<Hello::Data>()};
  Panel panel;
};

TEST_F(ProtocolTest, AListenerTakesTheRecordInAnyForm) {
  protocol.Process(Hello::Data{});
  protocol.AddReciveListener({&panel, &Panel::OnReference});
  protocol.AddReciveListener({&panel, &Panel::OnShared});
  protocol.AddReciveListener({&panel, &Panel::OnAny});
  protocol.Process(Hello::Data{});
  // All three share one record: OnReference sees 5, OnShared raises it to 6, and OnAny notes 6 *
  // 10.
  EXPECT_THAT(panel.calls, ElementsAre(5, 6, 60));
  protocol.AddReciveListener({&panel, &Panel::OnWrong});
  // A listener for another record type is accepted when added and fails only once a record reaches
  // it.
  EXPECT_THROW(protocol.Process(Hello::Data{}), std::invalid_argument);
}

TEST_F(ProtocolTest, OnlyTheLatestEqualListenerIsRemoved) {
  protocol.AddReciveListener({&panel, &Panel::OnReference});
  protocol.AddReciveListener({&panel, &Panel::OnAny});
  protocol.AddReciveListener({&panel, &Panel::OnReference});
  protocol.RemoveReciveListener({&panel, &Panel::OnReference});
  // OnShared was never added; removing it changes nothing.
  protocol.RemoveReciveListener({&panel, &Panel::OnShared});
  protocol.Process(Hello::Data{});
  // Had the first OnReference been removed instead, the calls would be 50, 5.
  EXPECT_THAT(panel.calls, ElementsAre(5, 50));
}

TEST_F(ProtocolTest, AListenerRemovedMeanwhileIsStillCalled) {
  protocol.AddReciveListener({&panel, &Panel::OnRemoving});
  protocol.AddReciveListener({&panel, &Panel::OnReference});
  protocol.Process(Hello::Data{});
  protocol.Process(Hello::Data{});
  // The first Process still calls the listener removed during it, giving 0 and 5. The second calls
  // only OnRemoving, whose repeated removal finds nothing and does no harm.
  EXPECT_THAT(panel.calls, ElementsAre(0, 5, 0));
}

TEST_F(ProtocolTest, TurnsRecordsIntoBodiesAndBack) {
  const Octets body = protocol.Marshal(Hello::Data{7});
  EXPECT_EQ(body.GetBytes(), (std::vector<uint8_t>{0, 0, 0, 7}));
  EXPECT_EQ(protocol.Unmarshal(body.Used()).As<Hello::Data>()->number, 7);
  // Three bytes are too few for the four of an int32_t.
  EXPECT_THROW(protocol.Unmarshal(body.Used(0, 3)), std::runtime_error);
  EXPECT_THROW(protocol.Marshal(SharedRecord()), std::invalid_argument);
  try {
    protocol.Marshal(Other::Data{});
    ADD_FAILURE();
  } catch (const std::invalid_argument& error) {
    EXPECT_STREQ(error.what(), "Other::Data where Hello::Data is wanted");
  }
}

TEST(ProtocolRows, TakesNamesAndIdsFromTheTypes) {
  std::vector<ProtocolItem> list;
  ProtocolRows rows(list);
  rows.Add<Hello>();
  // The same type can be listed again under another id, here with 12 instead of 11 in the upper
  // sixteen bits. Each row gets its own p.
  rows.Add<Hello>(Id(12, 700));
  EXPECT_EQ(list[0].name, "Hello");
  EXPECT_EQ(list[0].id, 11 << 16 | 700);
  EXPECT_EQ(list[1].id, 12 << 16 | 700);
  EXPECT_NE(list[0].p, list[1].p);
}

}  // namespace
