/*
 * Takes money and people from the unit's forming cost, then follows that row's goodsId to the
 * steel price.
 */
#include "config/disband_refund.hpp"

#include <cmath>

#include "base/log.hpp"
#include "config/ConfigSets.hpp"
#include "config/production.hpp"

namespace kx::path {

DisbandRefund RefundOfDisbanding(const ConfigSets& tables, const DisbandShares& shares, int32_t weaponId, int32_t count,
                                 int32_t hp, int32_t fullHp) {
  const ArmyProductCost* forming = tables.GetConfig<TArmyProductCost>().Get(weaponId);
  if (!forming) {
    base::Log::Error("Cannot find ArmyProductCost id = {}", weaponId);
    return {};
  }
  const WeaponProductCost* making = tables.GetConfig<TWeaponProductCost>().Get(forming->goodsId);
  // Goes on without this row: only the steel becomes 0.
  if (!making) base::Log::Error("Cannot find WeaponProductCost id = {}", forming->goodsId);

  // A fullHp of 0 or less isn't divided by; the whole refund is then 0.
  const float health = fullHp > 0 ? static_cast<float>(hp) / static_cast<float>(fullHp) : 0;
  const auto part = [&](float share, float price) {
    // Rounds once for the troop, not per unit: count 3, share 0.5, price 5, half health make 3.75,
    // so 4.
    return static_cast<int32_t>(std::ceil(static_cast<float>(count) * (share * (price * health))));
  };
  return {part(shares.money, forming->costMoney), part(shares.people, forming->costPeople),
          part(shares.steel, making ? static_cast<float>(making->num1) : 0)};
}

}  // namespace kx::path
