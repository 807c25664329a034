#pragma once

#include "net/record.hpp"

namespace kx::lobby::protocol::policy {

/// Unlocks a policy card or raises it by one level.
struct LobbyLearnPolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 301);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t policyId = 0;
  };
};

/// The policy cards afterwards.
struct LobbyLearnPolicyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 302);
  struct Data {
    int32_t retCode = 0;
    Map<int32_t, int32_t> policyMap;  ///< all cards and goods anew, as in LobbyShowPolicyTreeRep
    Map<int32_t, float> goodsMap;
  };
};

/// Asks for the levels of the policy cards.
struct LobbyShowPolicyTreeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 303);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The levels of the policy cards.
struct LobbyShowPolicyTreeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 304);
  struct Data {
    Map<int32_t, int32_t> policyMap;  ///< card → level; one that is missing is at level 0, not learnt
    Map<int32_t, float> goodsMap;     ///< goods → amount held
  };
};

/// Unlearns all policies; unused.
struct LobbyResetPolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 305);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// What it cost or gave back.
struct LobbyResetPolicyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 306);
  struct Data {
    int32_t retCode = 0;
    int32_t resetMoney = 0;
  };
};

/// Chooses the policies that go into a battle; unused.
struct LobbySaveActivePolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 307);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> policyId;
    int32_t battlecopyTypeId = 0;
  };
};

/// Whether they were chosen.
struct LobbySaveActivePolicyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 308);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks for the policies to choose from before a battle; unused.
struct LobbyShowChoosePolicyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 309);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlecopyTypeId = 0;
  };
};

/// The policies to choose from.
struct LobbyShowChoosePolicyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 310);
  struct Data {
    List<int32_t> activePolicies;
    List<int32_t> availablePolicies;
    int32_t maxSlotCnt = 0;
    int32_t policyPoint = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::policy
