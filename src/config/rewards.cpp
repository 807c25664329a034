/*
 * Instantiates the reflection descriptions of the reward tables: kills, stages, daily ranks, gift
 * packs and the final prize pool.
 */
#include "config/rewards.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TKillRewards, kx::path::TBattlefieldCampStagePrize,
                               kx::path::TBattlefieldPrizePoorDistributionl, kx::path::TBattlefieldGiftpackage,
                               kx::path::TBattlefieldGiftpackageInfo, kx::path::TBattlefieldGiftpackagenew,
                               kx::path::TBattlefieldDayReward>;
