/*
 * Works out from a bean's own fields how many of its goods a role can buy and which corner mark it
 * bears, and enters the shop's requests and replies in the protocol rows.
 */
#include "protocol/lobby/shop.hpp"

#include <algorithm>
#include <limits>

#include "net/registry.hpp"

namespace kx::lobby::protocol::shop {

int32_t ShopItemBean::MostFor(int32_t balance) const {
  if (isLimitTime == 1 && remainTime < 1) return 0;
  // The role's limit hides the server's when both flags are set; with neither, the int32 maximum
  // means no limit.
  const int32_t left = isLimitSingleCnt == 1   ? remainSingleCnt
                       : isLimitServerCnt == 1 ? remainServerCnt
                                               : std::numeric_limits<int32_t>::max();
  // A price of 0 must not divide; with 5 left, balance 250 and price 100 give 2.
  return Price() > 0 ? std::min(left, balance / Price()) : left;
}

std::string ShopItemBean::Mark() const {
  constexpr const char* marks[] = {"GameStore_Hot",         "GameStore_New",       "GameStore_Discount",
                                   "GameStore_SingleLimit", "GameStore_TimeLimit", "GameStore_ServerLimit"};
  // Counts from 1, so 4 gives GameStore_SingleLimit; outside 1 to 6 the flags decide, first match
  // first.
  if (coner_mark >= 1 && coner_mark <= 6) return marks[coner_mark - 1];
  if (isHot == 1) return marks[0];
  if (isNew == 1) return marks[1];
  if (isDiscount == 1) return marks[2];
  if (isLimitSingleCnt == 1) return marks[3];
  if (isLimitServerCnt == 1) return marks[5];
  if (isLimitTime == 1) return marks[4];
  return "";
}

void Register(ProtocolRows& rows) {
  rows.Add<LobbyShopListReq>();
  rows.Add<LobbyShopListRep>();
  rows.Add<LobbyPurchaseItemReq>();
  rows.Add<LobbyPurchaseItemRep>();
  rows.Add<LobbyRandomShopListReq>();
  rows.Add<LobbyRandomShopListRep>();
  rows.Add<LobbyBuyRandomShopItemReq>();
  rows.Add<LobbyBuyRandomShopItemRep>();
  rows.Add<LobbyGiftInfoListReq>();
  rows.Add<LobbyGiftInfoListRep>();
  rows.Add<LobbyRandomShopTimeReq>();
  rows.Add<LobbyRandomShopTimeRep>();
  rows.Add<LobbyRandomShopPushReq>();
  rows.Add<LobbyRandomShopPushRep>();
}

}  // namespace kx::lobby::protocol::shop
