/*
 * Gathers what the game knows about a role or an order into the flat records that stores ask for.
 * The role is read from the lobby's shared data at the time of the call, with its numbers turned
 * into text. An order joins the shop item, the store's product info and the pay server's reply.
 */
#include "account/store/QvSdk.hpp"

#include "app/session/GameLobbyManager.hpp"

namespace kx::qvsdk {

/// Stores ask for more than this game has; those fields are the same for everybody.
GameRoleInfo QvSdk::GetGameRoleInfo() {
  using std::to_string;
  const GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  // The division drops the last three digits of registerTime, as from milliseconds to seconds:
  // 1700000000999 becomes 1700000000. The party's role fields repeat the player's own id and name.
  return {.serverName = "二战服务器",
          .serverID = GameLobbyManager::IsCheckServer ? "999" : "666",
          .gameRoleName = entry.userName.Stored(),
          .gameRoleID = to_string(entry.roleId),
          .gameRoleBalance = to_string(role.gem),
          .vipLevel = to_string(role.vipLevel),
          .gameRoleLevel = to_string(role.battleScoreLevel),
          .partyName = entry.gangName.Stored(),
          .roleCreateTime = to_string(role.registerTime / 1000),
          .gameRoleGender = "男",
          .gameRolePower = to_string(role.honorInfo.curScore),
          .partyId = to_string(entry.gangId),
          .professionId = "0",
          .profession = "统帅",
          .partyRoleId = to_string(entry.roleId),
          .partyRoleName = entry.userName.Stored(),
          .friendlist = "无"};
}

OrderInfo QvSdk::GetOrderInfo(int32_t goodsId, int32_t productNum, const std::string& orderId, const GemItemBean& bean,
                              const ProductInfo& pInfo, const payCenter::protocol::PayOrderRes& orderRes) {
  // Shifts the goods id into a range of its own: 12 becomes 100000012, while srcGoodsId stays 12.
  // As a 64-bit constant it also keeps the sum from overflowing.
  constexpr int64_t STORE_IDS = 100'000'000;
  // The reply need not contain this key; callbackUrl is then left empty.
  const auto notifyUrl = orderRes.forStore.find("notifyUrl");
  // The amount is parsed from the store's product info, while the price is the same for each
  // order: 0.1f widened to a double, about 0.1000000015.
  return {.srcGoodsId = std::to_string(goodsId),
          .goodsID = std::to_string(goodsId + STORE_IDS),
          .goodsName = bean.nameCopy.Get(),
          .goodsDesc = bean.desc.Get(),
          .quantifier = "个",
          .cpOrderID = orderId,
          .callbackUrl = notifyUrl == orderRes.forStore.end() ? "" : notifyUrl->second,
          .extrasParams = "tav",
          .price = double{0.1f},
          .amount = PayManager::ParsePrice(pInfo),
          .count = productNum,
          .payOrderRes = orderRes};
}

}  // namespace kx::qvsdk
