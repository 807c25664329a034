/*
 * Adds the rows for prize messages and for goods dropped on the map; PhaseInfo has none, since it
 * travels as a map value inside PrizePoolInfoRes.
 */
#include "protocol/ls/prizepool.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::prizepool {

void Register(ProtocolRows& rows) {
  rows.Add<PrizePoolInfoReq>();
  rows.Add<PrizePoolInfoRes>();
  rows.Add<SingleBattleGainCampStagePrizeReq>();
  rows.Add<SingleBattleGainCampStagePrizeRep>();
  rows.Add<SingleBattleCheckCampStagePrizeReq>();
  rows.Add<SingleBattleCheckCampStagePrizeRep>();
  rows.Add<LogicSendArmyDropRep>();
}

}  // namespace kx::ls::protocol::prizepool
