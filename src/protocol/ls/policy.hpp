#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::policy {

// Which target a policy takes depends on its row: none, a point of the map, or a centre building.

/// Casts a policy. Sent after the server has found it usable.
struct ApplyPolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1200);
  struct Data {
    int64_t roleId = 0;  ///< always 0
    int32_t id = 0;
    Vector2D position;
    MapObjId mapObjId;
  };
};

/// Unused.
struct ResetPolicyInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1202);
  struct Data {
    int64_t roleId = 0;
  };
};

/// What a reset of the policy points costs.
struct ResetPolicyInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1203);
  struct Data {
    int32_t retCode = 0;
    int32_t needGem = 0;  ///< diamonds
  };
};

/// Pays for the reset.
struct ResetPolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1204);
  struct Data {
    int64_t roleId = 0;
  };
};

/// Asks whether a policy can be cast now.
struct CheckPolicyUsabilityReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1206);
  struct Data {
    int64_t roleId = 0;  ///< always 0
    int32_t id = 0;
    Vector2D position;
    MapObjId mapObjId;
  };
};

/// Whether it can.
struct CheckPolicyUsabilityRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1207);
  struct Data {
    int32_t usability = 0;  ///< 0, or why not
  };
};

/// The role's policy points.
struct NotifyCurrPolicyPoint {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1209);
  struct Data {
    int32_t currPolicyPoint = 0;
  };
};

/// Unused.
struct UpdatePolicyMapReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1210);
  struct Data {};
};

/// Unused.
struct UpdatePolicyMapRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1211);
  struct Data {
    Map<int32_t, int64_t> policyMap;
  };
};

/// Asks for the role's policy cards, or uses one.
struct CheckPolicyItemReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1212);
  struct Data {
    bool diamond = true;  ///< buys the card first
    int32_t goodsId = 0;  ///< the card; 0 only asks
  };
};

/// The policy cards and points.
struct CheckPolicyItemRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1213);
  struct Data {
    Map<int32_t, int32_t> goodsMap;  ///< card → count
    int32_t policyNum = 0;
    int32_t maxPolicyNum = 0;
    int32_t diamond = 0;
  };
};

/// Claims policy points, or asks when there are some.
struct ReceivePolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1214);
  struct Data {
    bool type = true;  ///< claim
  };
};

/// The policy points after that.
struct ReceivePolicyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1215);
  struct Data {
    int32_t policyNum = 0;
    int64_t policyTime = 0;  ///< milliseconds until the next claim
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::policy
