#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::role {

/// The honour rank of a role. Its sign-in and its profile both carry it.
struct HonorInfoBean {
  Text name;
  int32_t curScore = 0;
  int32_t nextScore = 0;
  Text scoreIcon;  ///< sprite of the badge
  GangFlagBean gangFlagBean;

  /// The role's battle score level, which only the badge tells.
  int32_t BattleScoreLevel() const;
};

}  // namespace kx::lobby::protocol::role
