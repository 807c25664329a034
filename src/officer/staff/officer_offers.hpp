#pragma once

#include <optional>

#include "config/officer.hpp"
#include "protocol/common.hpp"
#include "store/pay/PayCode.hpp"

/// Which officers are for hire now, for how long, and at what price in money.
namespace kx {

using protocol::common::OfficerInfo;

/// Whether his sale is on.
bool CheckIfOfficerAvailable(const path::OfficerInfoNew& row);
/// Whether he is meant for roles as old as the player's.
bool isShowOfficerNewOrOld(const path::OfficerInfoNew& row);
bool IsOfficerListed(const path::OfficerInfoNew& row, bool isOwned);

// In milliseconds; −1 where there is no end, and 0 when it is over.
int64_t GetEndLeftTime(const path::OfficerInfoNew& row);
int64_t GetDiscountLeftTime(const path::OfficerInfoNew& row);

/// The products that sell an officer for money. The reduced one is for one battlefield alone.
struct OfficerProducts {
  std::optional<GemItemBean> discounted, normal;
};
OfficerProducts ProductsOfOfficer(int32_t officerId, const std::vector<GemItemBean>& officerGems, int32_t battleId);
/// Those for the player now: what he would pay, and the normal one where that is less. None for an officer who isn't
/// sold for money, and before the store has named its prices.
struct OfficerOffer {
  std::optional<GemItemBean> product, former;
};
OfficerOffer OfferOfOfficer(const path::OfficerInfoNew& row);

/// How much of his level he has done, from 0 to 1; none at the highest one.
std::optional<float> ExperienceShare(const path::OfficerInfoNew& row, const OfficerInfo& info);

}  // namespace kx
