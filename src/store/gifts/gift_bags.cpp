/*
 * Joins the pay manager's products to the rows of the gift bag table by productId, and tells which
 * of them the role may buy, what they hold and when their sale ends. IsOnSale is the filter behind
 * GetValidGiftBagProto, whose sorted result GetGiftBagProtoMap then groups by type. Nothing is
 * kept between calls, so a result is only as fresh as the role, products and timings it was made
 * from.
 */
#include "store/gifts/gift_bags.hpp"

#include <algorithm>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "config/kinds.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/pay/PayManager.hpp"

namespace kx {
namespace {

constexpr int32_t NEVER_OFFERED = -1, TIMED_BY_LOBBY = 2;  // the status of a bag

bool IsOnSale(const GemItemBean& item, const LobbyGiftInfos& serverInfos) {
  const path::LobbyGiftbag* bag = GiftBagOf(item);
  if (!bag || bag->status == NEVER_OFFERED) return false;
  // Starts as false, so that only a check that completes can put the bag on sale.
  bool isInTime = false;
  Guard("gift bag", [&] { isInTime = GameUtils::IsGiftBagBetweenLimiteTime(*bag); });  // its dates may be none
  const auto& role = GameLobbyManager::RoleData;
  if (!isInTime || role.level < bag->roleLevel || role.vipLevel < bag->vipLevel) return false;
  // A bag may follow another one, which must have been bought at least once. Where no product
  // sells preGiftBagId, this condition falls away.
  const auto before = GetGemItemBeanByLobbyGiftbagId(bag->preGiftBagId);
  if ((before && before->buyCount == 0) || item.buyCount >= bag->limitSingleCount) return false;
  const LobbyGiftInfo* timing = serverInfos.Find(bag->id);
  return bag->status != TIMED_BY_LOBBY || (timing && timing->GetIsActive());
}

}  // namespace

const path::LobbyGiftbag* GiftBagOf(const GemItemBean& item) {
  return ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>().Get(item.productId);
}

std::vector<ShowInfo> ContentsOf(const path::LobbyGiftbag& bag) {
  std::vector<ShowInfo> entries = {
      {Good::DIAMONDS, bag.diamond}, {Good::CRYSTALS, bag.crystal}, {Good::GOLD, bag.gold}};
  const auto ids = ParseNumbers(bag.goodsIds.Get(), "|"), counts = ParseNumbers(bag.goodsCounts.Get(), "|");
  // Ids and counts pair up by position and the shorter list ends it: "11|12|13" with "5|1" gives
  // five of 11 and one of 12.
  for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i) entries.push_back({ids[i], counts[i]});
  for (const int32_t id : ParseNumbers(bag.officerIds.Get(), "|")) entries.push_back({id, 1, InfoType::Officer});
  std::erase_if(entries, [](const ShowInfo& entry) { return entry.id == 0 || entry.num < 1; });  // "0" is an empty cell
  return entries;
}

std::vector<GemItemBean> GetValidGiftBagProto(const LobbyGiftInfos& serverInfos) {
  auto items = PayManager::GetGemItemsByType(ProductType::Lobby_gift);
  std::erase_if(items, [&](const GemItemBean& item) { return !IsOnSale(item, serverInfos); });
  // Bags of equal pri keep the manager's order. The filter has to run first, as it removes the
  // items without a row.
  std::ranges::stable_sort(items, {}, [](const GemItemBean& item) { return GiftBagOf(item)->pri; });
  return items;
}

std::map<int32_t, std::vector<GemItemBean>> GetGiftBagProtoMap(const LobbyGiftInfos& serverInfos) {
  std::map<int32_t, std::vector<GemItemBean>> groups;
  for (const GemItemBean& item : GetValidGiftBagProto(serverInfos)) groups[GiftBagOf(item)->type].push_back(item);
  return groups;
}

std::optional<GemItemBean> GetGemItemBeanByLobbyGiftbagId(int32_t giftbagId) {
  std::optional<GemItemBean> last;
  for (const GemItemBean& item : PayManager::GetGemItemsByType(ProductType::Lobby_gift)) {
    // The search goes on after a match, so the last one wins.
    if (item.productId == giftbagId) last = item;
  }
  return last;
}

std::optional<int64_t> EndOfSale(const path::LobbyGiftbag& bag, const LobbyGiftInfos& serverInfos) {
  if (const LobbyGiftInfo* timing = serverInfos.Find(bag.id)) {
    // The lobby's timing goes before the table's dates, even when it says that there is no end.
    return timing->IsForeverLibao() ? std::nullopt : std::optional(timing->EndTime());
  }
  if (bag.isLimitTime != 1) return {};
  return GameLobbyManager::ServerTime() + GameUtils::GetGiftLimiteTime(bag);
}

}  // namespace kx
