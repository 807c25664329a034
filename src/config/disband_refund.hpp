#pragma once

#include <cstdint>

namespace kx {
class ConfigSets;
}

namespace kx::path {

/// The shares of a troop's price that a base gives back.
struct DisbandShares {
  float money = 0, people = 0, steel = 0;
};

struct DisbandRefund {
  int32_t money = 0, people = 0, steel = 0;
};

/// For a troop of `count` with `hp` of its `fullHp`, each rounded up. What the tables have no price for brings nothing.
DisbandRefund RefundOfDisbanding(const ConfigSets& tables, const DisbandShares& shares, int32_t weaponId, int32_t count,
                                 int32_t hp, int32_t fullHp);

}  // namespace kx::path
