#pragma once

#include <cstdint>

namespace kx {

/// The topics of the help on a battle's rules.
enum class SituationInfoType : int32_t {
  CommonBattle,
  NewbieBattle,
  Vote,
  NewbieReward,
  CommonRank,
  CommonMyReward,
  LeftTime,
  VoteGang,
  CommonBattleGang,
  CommonRankGang,
  FastTarget,
  FastLeftTime,
  FastReward,
  Rebirth,
  RebirthReward
};

}  // namespace kx
