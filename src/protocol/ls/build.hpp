#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::build {

/// Asks what can be built around a centre building. BuildingListRes answers.
struct BuildBuildingListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5401);
  struct Data {
    MapObjId id;
  };
};

/// Has the troops of a base sally forth on their own, or stay.
struct BuildAutoSortieChangeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 5402);
  struct Data {
    MapObjId id;
    bool flag = true;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::build
