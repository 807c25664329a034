/*
 * Enters the messages between the lobby's servers into the caller's protocol rows, in the order of
 * their ids, Id(20, 1701) to Id(20, 1722).
 */
#include "protocol/lobby/cluster.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::cluster {

void Register(ProtocolRows& rows) {
  rows.Add<NCRequest>();
  rows.Add<NCResponse>();
  // Unlike NCRequest, the messages from here on have no reply type beside them.
  rows.Add<BBInitDirtyFlags>();
  rows.Add<BBAddDirtyFlags>();
  rows.Add<BBDelDirtyFlags>();
  rows.Add<BBAddPushMsg>();
  rows.Add<BBAddChatBarMsg>();
  rows.Add<BBSetAttrs>();
  rows.Add<BBTick>();
  rows.Add<BBSetTeachInfo>();
  rows.Add<BBAddDirtyFlagsAllUser>();
  rows.Add<BBChangeBattleCopy>();
  rows.Add<BBChangeBattleCopyGang>();
  rows.Add<BBChangeBattleCopyParemeter>();
  rows.Add<BBMissionStatistics_GangMemberArmamentIncrease>();
  rows.Add<BBMissionStatistics_GangMemberArmyIncrease>();
  rows.Add<BBMissionStatistics_GangBattleScore>();
  rows.Add<BBMissionStatistics_GangLevel>();
  rows.Add<BBMissionStatistics_GangGainBattlefieldRank>();
  // Its BBMissionTransmitBean is a plain field without an id, so it has no row.
  rows.Add<BBMissionStatistics_Transmit>();
  rows.Add<BBPayment2LobbyNotify>();
  rows.Add<BBPayItemNotify>();
}

}  // namespace kx::lobby::protocol::cluster
