/*
 * Decides whether an officer is listed, how long his offer and his discount last, and which
 * product sells him for money. OfferOfOfficer builds on ProductsOfOfficer, which sorts the store's
 * products into a normal and a discounted one, and then lets the discount's remaining time choose
 * between them. Times are compared with the lobby server's clock.
 */
#include "officer/staff/officer_offers.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "config/officer_rules.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

/// In milliseconds, rounded up so that it isn't 0 too early. A date that can't be parsed counts as past.
int64_t TimeLeftUntil(const Text& date) {
  if (date.IsEmpty()) return -1;
  const int64_t left = TryParseDate(date.Stored()).value_or(0) - GameLobbyManager::ServerDateTimeNow();
  // A single remaining tick still gives 1, so 0 appears only when the time is really over.
  return left > 0 ? (left + TICKS_PER_MILLISECOND - 1) / TICKS_PER_MILLISECOND : 0;
}

}  // namespace

bool CheckIfOfficerAvailable(const path::OfficerInfoNew& row) {
  const auto isOn = IsInSaleWindow(row, GameLobbyManager::ServerDateTimeNow());
  if (!isOn) Log::Error("The times of officer {} can't be read", row.id);
  return isOn.value_or(false);
}

bool isShowOfficerNewOrOld(const path::OfficerInfoNew& row) {
  return IsForRoleOf(row, UtilityTools::UtcToServerTime(GameLobbyManager::RoleData.registerTime));
}

bool IsOfficerListed(const path::OfficerInfoNew& row, bool isOwned) {
  // A negative price means that this way isn't offered, while 0 counts as an offer. Being owned
  // replaces only this condition; the dates and the role's age must fit in either case.
  const bool isSold = row.dollar >= 0 || row.diamond >= 0 || row.gold >= 0 || row.isExchange >= 0;
  return (isOwned || isSold) && CheckIfOfficerAvailable(row) && isShowOfficerNewOrOld(row);
}

int64_t GetEndLeftTime(const path::OfficerInfoNew& row) { return TimeLeftUntil(row.endTime); }
int64_t GetDiscountLeftTime(const path::OfficerInfoNew& row) { return TimeLeftUntil(row.discountEndTime); }

OfficerProducts ProductsOfOfficer(int32_t officerId, const std::vector<GemItemBean>& officerGems, int32_t battleId) {
  // A sole product fills both places, whatever its battlefield. Otherwise, on battlefield 7, a
  // product with limit 0 is the normal one and one with limit 7 the discounted one, while one with
  // limit 3 is passed over.
  const bool isOnlyOne = std::ranges::count(officerGems, officerId, &GemItemBean::productId) == 1;
  OfficerProducts products;
  for (const GemItemBean& item : officerGems) {
    if (item.productId != officerId) continue;
    if (isOnlyOne || item.limitBattleId < 1) products.normal = item;
    if (isOnlyOne || item.limitBattleId == battleId) products.discounted = item;
  }
  return products;
}

OfficerOffer OfferOfOfficer(const path::OfficerInfoNew& row) {
  if (row.dollar < 1 || !PayManager::IsReady()) return {};
  const auto [discounted, normal] = ProductsOfOfficer(row.id, PayManager::GetGemItemsByType(ProductType::Officer),
                                                      GameLobbyManager::CurrentBattlefield());
  if (!discounted && !normal) Log::Warning("need conf in pay_prototype, id = {}", row.id);
  // Only 0 ends the discount; −1 means that it has no end date, so it still holds.
  if (!discounted || GetDiscountLeftTime(row) == 0) return {normal, {}};
  return {discounted, normal && normal->itemId != discounted->itemId ? normal : std::nullopt};
}

std::optional<float> ExperienceShare(const path::OfficerInfoNew& row, const OfficerInfo& info) {
  if (info.level >= PanelOfficerDetail::GetMaxLevel(row.expType)) return {};
  const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TOfficerLevelNew>().Get(row.expType, info.level);
  // A missing row gives 0 rather than none, because callers take none for the highest level.
  return level ? ShareOf(info.exp, level->exp) : 0;
}

}  // namespace kx
