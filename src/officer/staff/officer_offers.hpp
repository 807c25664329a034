#pragma once

#include <optional>

#include "config/officer.hpp"
#include "protocol/common.hpp"
#include "store/pay/PayCode.hpp"

/// Which officers are for hire now, for how long, and at what price in money.
namespace kx {

using protocol::common::OfficerInfo;

/// Whether he is on sale now.
bool CheckIfOfficerAvailable(const path::OfficerInfoNew& row);
/// Whether he is offered to roles of this age.
bool isShowOfficerNewOrOld(const path::OfficerInfoNew& row);
bool IsOfficerListed(const path::OfficerInfoNew& row, bool isOwned);

// In milliseconds; −1 when there is no end, and 0 when the time is over.
int64_t GetEndLeftTime(const path::OfficerInfoNew& row);
int64_t GetDiscountLeftTime(const path::OfficerInfoNew& row);

/// The products that sell an officer for money. The discounted one is valid on a single battlefield.
struct OfficerProducts {
  std::optional<GemItemBean> discounted, normal;
};
OfficerProducts ProductsOfOfficer(int32_t officerId, const std::vector<GemItemBean>& officerGems, int32_t battleId);
/// The product that the player would buy now, and the normal one when that has a higher price. Both are none when the
/// officer isn't sold for money, or the store hasn't sent its prices yet.
struct OfficerOffer {
  std::optional<GemItemBean> product, former;
};
OfficerOffer OfferOfOfficer(const path::OfficerInfoNew& row);

/// His progress within his level, from 0 to 1; none at the highest level.
std::optional<float> ExperienceShare(const path::OfficerInfoNew& row, const OfficerInfo& info);

}  // namespace kx
