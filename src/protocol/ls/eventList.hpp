#pragma once

#include "net/record.hpp"

namespace kx::ls::protocol::eventList {

/// Tells that the role bought a place in the execute queues.
struct LogicSycBuyArmyEventReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5601);
  struct Data {
    int64_t roleId = 0;
  };
};

/// How many orders a unit's execute queue holds.
struct LogicSycBuyArmyEventRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5602);
  struct Data {
    int32_t num = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::eventList
