/*
 * Enters the messages about recruitable officers, commanders, their equipment and the bag in the
 * protocol's rows.
 */
#include "protocol/lobby/officer.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::officer {

// The rows follow the second number of each Id, 801 to 841, while the header groups its types by
// subject.
void Register(ProtocolRows& rows) {
  rows.Add<LobbyOfficerRecruitReq>();
  rows.Add<LobbyOfficerRecruitRep>();
  rows.Add<LobbyOfficerListReq>();
  rows.Add<LobbyOfficerListRep>();
  rows.Add<LobbyOfficerMainReq>();
  rows.Add<LobbyOfficerMainRep>();
  rows.Add<LobbyBagListReq>();
  rows.Add<LobbyBagListRep>();
  rows.Add<LobbyOfficerUpgradeReq>();
  rows.Add<LobbyOfficerUpgradeRep>();
  rows.Add<LobbyOfficerUseEquipReq>();
  rows.Add<LobbyOfficerUseEquipRep>();
  rows.Add<LobbyOfficerEnhanceViewReq>();
  rows.Add<LobbyOfficerEnhanceViewRep>();
  rows.Add<LobbyOfficerEnhanceReq>();
  rows.Add<LobbyOfficerEnhanceRep>();
  rows.Add<LobbyOfficerEquipListReq>();
  rows.Add<LobbyOfficerEquipListRep>();
  rows.Add<LobbyOfficerDecListReq>();
  rows.Add<LobbyOfficerDecListRep>();
  rows.Add<LobbyOfficerDecReq>();
  rows.Add<LobbyOfficerDecRep>();
  rows.Add<LobbyOfficerBeforeBattleReq>();
  rows.Add<LobbyOfficerBeforeBattleRep>();
  rows.Add<LobbySaveActiveBattleOfficerReq>();
  rows.Add<LobbySaveActiveBattleOfficerRep>();
  rows.Add<LobbySyncOfficerReq>();
  rows.Add<LobbySyncOfficerRep>();
  rows.Add<LobbySoldGoodsReq>();
  rows.Add<LobbySoldGoodsRep>();
  rows.Add<LobbyExchangeGoodsReq>();
  // Its goods map mixes two kinds of key: MedalOf turns 0x1000005 into medal 5, but gives 0 for a
  // plain 5, which names goods.
  rows.Add<LobbyExchangeGoodsRep>();
  rows.Add<LobbyExchangeOfficerReq>();
  rows.Add<LobbyExchangeOfficerRep>();
  // The numbers skip 835, so from here requests are even and replies odd, the reverse of the rows
  // above. A reply is still its request plus one.
  rows.Add<LobbyOfficerExchangeListReq>();
  rows.Add<LobbyOfficerExchangeListRep>();
  rows.Add<LobbyBuyOfficerReq>();
  rows.Add<LobbyBuyOfficerRep>();
  rows.Add<LobbyOfficerReq>();
  rows.Add<LobbyOfficerRep>();
}

}  // namespace kx::lobby::protocol::officer
