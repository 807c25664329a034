#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::buff {

/// Asks for a role's buffs.
struct RoleBuffListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 205);
  struct Data {
    int64_t roleId = 0;
  };
};

/// All buffs of a role.
struct RoleBuffList {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 206);
  struct Data {
    List<PNBuff> nbuffs;
  };
};

/// A buff of the role began or changed.
struct RoleBuffActive {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 207);
  struct Data {
    PNBuff buff;
  };
};

/// A buff of the role ended.
struct RoleBuffFadeOut {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 208);
  struct Data {
    int32_t id = 0;
  };
};

/// Asks for an alliance's buffs; unused.
struct GangBuffListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 209);
  struct Data {
    int64_t roleId = 0;
    int64_t gangId = 0;
  };
};

/// All buffs of an alliance.
struct GangBuffList {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 210);
  struct Data {
    List<PNBuff> nbuffs;
  };
};

/// A buff of the alliance began or changed.
struct GangBuffActive {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 211);
  struct Data {
    PNBuff buff;
  };
};

/// A buff of the alliance ended.
struct GangBuffFadeOut {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 212);
  struct Data {
    int32_t id = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::buff
