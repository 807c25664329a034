/*
 * Enters the messages about a role's profile, name, achievements, activities and codes into the
 * caller's table. The rows follow the ids from 1201 to 1251, with 1243 to 1246 left out, so a
 * reply mostly stands right below its request.
 */
#include "protocol/lobby/role.hpp"

#include "net/registry.hpp"

namespace kx::lobby::protocol::role {

void Register(ProtocolRows& rows) {
  rows.Add<LobbyRoleHeadListReq>();
  rows.Add<LobbyRoleHeadListRep>();
  rows.Add<LobbyRandNameReq>();
  rows.Add<LobbyRandNameRep>();
  rows.Add<LobbyRoleOfficerHeadListReq>();
  rows.Add<LobbyRoleOfficerHeadListRep>();
  // No reply of its own follows: a refusal comes as LobbyRequestRes.
  rows.Add<LobbySaveHeadReq>();
  // Its reply, LobbySaveNameRep, has the much later id 1251 and therefore stands last.
  rows.Add<LobbySaveNameReq>();
  rows.Add<LobbyRoleInfoReq>();
  rows.Add<LobbyRoleInfoRep>();
  rows.Add<LobbyGetRoleIdReq>();
  rows.Add<LobbyGetRoleIdRep>();
  rows.Add<LobbyAchievementCategorizedReq>();
  rows.Add<LobbyAchievementCategorizedRep>();
  rows.Add<LobbyAchievementFinishedReq>();
  rows.Add<LobbyAchievementFinishedRep>();
  rows.Add<LobbyAchievementReceiveReq>();
  rows.Add<LobbyAchievementReceiveRep>();
  rows.Add<LobbyAchievementMetalWearReq>();
  rows.Add<LobbyAchievementMetalWearRep>();
  rows.Add<LobbyAchievementMetalInfoReq>();
  rows.Add<LobbyAchievementMetalInfoRep>();
  rows.Add<LobbySaveLanguageReq>();
  rows.Add<LobbyCdkeyReq>();
  rows.Add<LobbyCdkeyRep>();
  rows.Add<LobbyUseCdkeyReq>();
  rows.Add<LobbyUseCdkeyRep>();
  rows.Add<LobbySelectDisableChatReq>();
  rows.Add<LobbySelectDisableChatRep>();
  rows.Add<LobbyUseCouponCodeReq>();
  rows.Add<LobbyBuyVipBagReq>();
  rows.Add<LobbyBuyVipBagRep>();
  rows.Add<LobbyRoleActivityListReq>();
  rows.Add<LobbyRoleActivityListRep>();
  rows.Add<LobbyRoleActivityGetRewardReq>();
  rows.Add<LobbyRoleActivityRewardRep>();
  rows.Add<LobbyRoleFreeLimitOrDiscountReq>();
  rows.Add<LobbyRoleFreeLimitOrDiscountRep>();
  rows.Add<LobbyRoleSevenActivityListReq>();
  rows.Add<LobbyRoleSevenActivityListRep>();
  rows.Add<LobbyRoleRandomNameReq>();
  rows.Add<LobbyRoleRandomNameRep>();
  rows.Add<LobbyActivityPageInfoReq>();
  // Carries the Data of other replies, such as LobbyRoleActivityListRep, as members. Those replies
  // also arrive alone, so they keep their own rows above.
  rows.Add<LobbyActivityPageInfoRes>();
  rows.Add<LobbyArmyOccupationReq>();
  rows.Add<LobbyArmyOccupationRes>();
  rows.Add<LobbySaveNameRep>();
}

}  // namespace kx::lobby::protocol::role
