#pragma once

#include "server/battle/commander.hpp"

/// What a battle brings: a share for the rank, by "tBattlefield_prize_poor_distributionl", and one for the points.
namespace server {

/// Of one currency.
struct Income {
  int32_t ofRank = 0, ofScore = 0;
  int32_t vipPercent = 0, gangPercent = 0;  ///< more of both

  int32_t OfVip() const { return Share(vipPercent); }
  int32_t OfGang() const { return Share(gangPercent); }
  int32_t Total() const { return ofRank + ofScore + OfVip() + OfGang(); }

 private:
  int32_t Share(int32_t percent) const { return static_cast<int32_t>((int64_t{ofRank} + ofScore) * percent / 100); }
};

struct Earnings {
  Income money, experience, honour;
  int32_t grade = 5;  ///< see `Reward`; the worst

  /// What goes into the role's purse and bag. Honour is no goods.
  Amounts Goods() const;
};

/// What an alliance gets for its place where alliances race.
struct GangEarnings {
  int32_t score = 0, gold = 0, exp = 0, techPoints = 0;
  int32_t goldCups = 0, silverCups = 0, copperCups = 0;

  int32_t Cups() const { return goldCups + silverCups + copperCups; }
};
/// Nothing for the places that have no row.
GangEarnings GangEarningsOf(const Battle& battle, int32_t place);

/// What he would get for this rank, his alliance's place and his points as they are. Rank 0 is that of who gives up or
/// fails; place 0 earns no bonus.
Earnings EarningsOf(const Commander& commander, int32_t rank, int32_t gangPlace = 0);

/// Who hasn't fought gets a share for his points alone.
Earnings EarningsOnGivingUp(const Commander& commander);

/// It is won by its missions.
bool IsForNewcomers(const Battle& battle);

}  // namespace server
