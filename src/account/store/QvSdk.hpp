/*
 * Plain records for the talk with a store: who signed in, which role is playing, what is ordered
 * and what was paid. UserInfo derives from ErrorMsg, so an account and an error text travel in one
 * record. QvSdk hands out the role and order records.
 */
#pragma once

#include <string>

#include "store/pay/PayManager.hpp"

/// What the game and a store's own program tell each other.
namespace kx::qvsdk {

struct ErrorMsg {
  std::string errMsg;
};

struct UserInfo : ErrorMsg {
  std::string uid, userName, token;
};

struct PayResult {
  std::string orderId, cpOrderId, extraParam;
};

struct GameRoleInfo {
  std::string serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance, vipLevel, gameRoleLevel, partyName,
      roleCreateTime, gameRoleGender, gameRolePower, partyId, professionId, profession, partyRoleId, partyRoleName,
      friendlist;
};

struct OrderInfo {
  std::string srcGoodsId, goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl, extrasParams;
  // Without these zeros a default-made order would hold indeterminate numbers, unlike its strings,
  // which start empty.
  double price = 0, amount = 0;
  int32_t count = 0;
  payCenter::protocol::PayOrderRes payOrderRes;
};

struct QvSdk {
  /// Of the role that is signed in.
  static GameRoleInfo GetGameRoleInfo();
  static OrderInfo GetOrderInfo(int32_t goodsId, int32_t productNum, const std::string& orderId,
                                const GemItemBean& bean, const ProductInfo& pInfo,
                                const payCenter::protocol::PayOrderRes& orderRes);
};

}  // namespace kx::qvsdk
