#pragma once

#include "protocol/common.hpp"

namespace server {

/// Of a role: the officers that it can take into its battles.
struct OwnedOfficers {
  kxio::Map<int32_t, kx::protocol::common::OfficerInfo> byId;
};

/// Of a commander: those of them that are in use here.
struct Staff {
  kxio::Set<int32_t> officers;
  int64_t nextAdjustment = 0;  ///< on the battle's clock
};

}  // namespace server
