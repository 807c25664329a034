/*
 * Keeps what troops have used of their supplies as shares, 0 for full and 1 for empty, and works
 * out amounts only when they are asked for. A periodic round raises the shares of troops out on
 * the map, while refills and joining men change them through the functions at the end. All of
 * these write through `SetShareUsed`, which gives or takes the buff of a lack when a share reaches
 * 1 or falls below it. The buffs in turn cut the figures of a unit when those are counted.
 */
#include "server/battle/supply/rations.hpp"

#include "config/kinds.hpp"
#include "config/officer.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a troop. As shares of what it can carry, so that they hold whatever its size becomes.
struct Rations {
  kxio::Map<int32_t, double> used;  ///< by goods
};

namespace {

constexpr int32_t HUNGRY = 11, OUT_OF_FUEL = 12, OUT_OF_AMMUNITION = 13;  ///< rows of "tbuff"
constexpr int32_t USE_PERIOD = 5;                                         ///< seconds
constexpr double MARCHING = 15, FIRING = 30;                              ///< times the use at rest

/// What the tables say of one man.
struct Appetite {
  int32_t capacity;
  float use;     ///< in an hour
  int32_t lack;  ///< the buff that he bears without it
};

Appetite AppetiteOf(const WeaponInfoBean& kind, int32_t goods) {
  if (goods == Good::FOOD) return {kind.maxFood, kind.foodFactor, HUNGRY};
  if (goods == Good::FUEL) return {kind.maxFuel, kind.fuelFactor, OUT_OF_FUEL};
  // Whatever is neither food nor fuel is taken for ammunition, so callers must pass one of the
  // three supplies.
  return {kind.maxBullet, kind.bulletFactor, OUT_OF_AMMUNITION};
}

double ShareUsed(const Unit& troop, int32_t goods) {
  // Only looks, without creating the state. A troop that has none yet counts as full.
  const Rations* rations = troop.FindState<Rations>();
  const double* used = rations ? rations->used.Find(goods) : nullptr;
  return used ? *used : 0;
}

void SetShareUsed(Unit& troop, int32_t goods, double share) {
  // The old share must be read before the new one is stored, or the change between having and
  // lacking would go unnoticed.
  const bool wasOut = ShareUsed(troop, goods) >= 1, isOut = share >= 1;
  troop.State<Rations>().used.Set(goods, std::clamp(share, 0.0, 1.0));
  // The rest is for the moment of change alone. An empty troop comes by here on each round and
  // doesn't get its buff again.
  if (isOut == wasOut) return;
  const int32_t lack = AppetiteOf(troop.kind, goods).lack;
  // Both values are taken from the kind and not from the present morale, so repeated hunger
  // doesn't halve it further: 80 goes to 40 and back to 80.
  if (lack == HUNGRY) troop.seen.objAttr.morale = isOut ? troop.kind.morale / 2 : troop.kind.morale;
  if (isOut) {
    AddBuff(troop, lack, FOREVER);
  } else {
    RemoveBuff(troop, lack);
  }
}

double ExertionOf(const Unit& troop, int32_t goods) {
  if (goods == Good::FUEL && troop.Is(MapObjState::MOVE)) return MARCHING;
  return goods == Good::AMMUNITION && troop.Is(MapObjState::ATTACK) ? FIRING : 1;
}

void UseRations(Battle& battle) {
  constexpr double HOURS = USE_PERIOD / 3600.0;
  for (const auto& [role, commander] : battle.commanders) {
    for (Unit* troop : battle.UnitsOf(role)) {
      // Troops inside something use nothing.
      if (troop->IsBuilding() || troop->IsInside() || troop->IsBeaten()) continue;
      for (const int32_t goods : Good::SUPPLIES) {
        const Appetite appetite = AppetiteOf(troop->kind, goods);
        // A kind that can't carry these goods never runs out of them, and the division below needs
        // a capacity.
        if (appetite.capacity < 1) continue;
        // The number of men cancels out, as use and capacity both grow with it. A man who carries
        // 100 and uses 10 an hour is out after 10 hours of rest; if that is fuel, after 40 minutes
        // of marching.
        const double share = appetite.use * ExertionOf(*troop, goods) * HOURS / appetite.capacity;
        SetShareUsed(*troop, goods, ShareUsed(*troop, goods) + share);
      }
    }
  }
}

/// As the texts of the buffs tell it.
void CountLacks(const Unit& unit, Figures& figures) {
  // The factors are multiplied in, so they add to whatever else has changed the figures before.
  if (HasBuff(unit, HUNGRY)) figures.defence *= 0.75f;
  if (HasBuff(unit, OUT_OF_FUEL)) figures.speed *= 0.25f;
  if (HasBuff(unit, OUT_OF_AMMUNITION)) figures.attack *= 0.2f;
}

const Feature rationing = {
    Saved<Rations>("rations"),
    Every(USE_PERIOD, UseRations),
    When(FiguresCounted, CountLacks),
};

}  // namespace

Ration RationOf(const Unit& troop, int32_t goods) {
  constexpr double CRUMB = 1e-6;  // of rounding
  const Appetite appetite = AppetiteOf(troop.kind, goods);
  const auto& staff = StaffBonus(troop);
  const int32_t more = goods == Good::FOOD ? staff.maxFood : goods == Good::FUEL ? staff.maxFuel : staff.maxBullet;
  // For 10 a man, 50 men and a bonus of 20 per cent this gives 600. The product is formed in 64
  // bits, as it could outgrow 32 before the division.
  const auto capacity = static_cast<int32_t>(int64_t{appetite.capacity} * troop.Count() * (100 + more) / 100);
  // The crumb keeps a used amount that ought to be whole from falling just short of it, which
  // would show one unit too many.
  return {capacity - Whole(capacity * ShareUsed(troop, goods) + CRUMB), capacity,
          Whole(std::ceil(appetite.use * troop.Count()))};
}

void SetRation(Unit& troop, int32_t goods, int32_t amount) {
  const int32_t capacity = RationOf(troop, goods).capacity;
  // The reverse of `RationOf`: 150 of 600 is stored as a used share of 0.75. Without a capacity
  // there is nothing to store or to divide by.
  if (capacity > 0) SetShareUsed(troop, goods, 1 - static_cast<double>(amount) / capacity);
}

// Averages the shares by the number of men, so it must run while `Count()` is still that of before
// the joining. When 50 men with full rations join 100 who have used half, the share becomes 50 /
// 150, a third.
void MixRations(Unit& troop, const Unit& from, int32_t men) {
  for (const int32_t goods : Good::SUPPLIES) {
    const double used = ShareUsed(troop, goods) * troop.Count() + ShareUsed(from, goods) * men;
    SetShareUsed(troop, goods, used / (troop.Count() + men));
  }
}

}  // namespace server
