/*
 * Reads from a map object's buffs how long it stays invincible, adds the empty reply to the
 * caller's rows, and instantiates Describe for the shared types.
 */
#include "protocol/common.hpp"

#include "net/registry.hpp"

namespace kx::protocol::common {

int64_t MapObjAttr::InvincibleTime() const {
  // The first match in list order decides, not the longest: buffId 4 with 30 seconds ahead of
  // buffId 2 with 90 gives 30.
  const auto buff = std::ranges::find_if(nbuffs, &PNBuff::MakesInvincible);
  return buff == nbuffs.end() ? -1 : buff->lifetime;
}

void Register(ProtocolRows& rows) {
  // One type serves four services, so the id is passed for each row; the type's own PROTOCOL_TYPE
  // covers only service 15.
  for (int32_t service : {12, 20, 11, 15}) rows.Add<HttpNoResponse>(Id(service, 9999));
}

}  // namespace kx::protocol::common

// Used in messages everywhere, and here and there on their own.
template struct kxio::Describe<kx::MapObjId, kx::MapId, kx::Vector2D, kx::ViewParam, kx::MapObjState, kx::ProcessState,
                               kx::MapObjAttr, kx::PNBuff, kx::FightAttrs, kx::FightObjAttr, kx::BattleMapObjInfo,
                               kx::OfficerInfo, kx::TransType, kx::TransStatus, kx::GangDuty, kx::RelationType,
                               kx::SafeType, kx::TradeOrderType, kx::TradingCurbType, kx::TransPath, kx::GoodsType,
                               kx::ArmyType, kx::LobbyBattleType, kx::GangFlagBean, kx::RecvMessageBean,
                               kx::SendBirdSearchRoleBean, kx::LobbyPushInfo, kx::TechStudyBean, kx::TechStudyState>;
