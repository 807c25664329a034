#pragma once

#include <optional>
#include <vector>

#include "server/lobby/alliances/alliances.hpp"

/// The alliances' league. A season has five rounds of a week; battles on the battlefields of "tbattlefield_cup" bring
/// cups, and enough of one kind open the next. Each season begins without any.
namespace server {

/// An alliance in the ranking of one cup, with its looks as they were when that was last brought up to date.
struct CupStanding {
  int64_t allianceId = 0;
  kxio::Text name, leader;
  GangFlagBean flag;
  int32_t titles = 0;  ///< leagues that it has won
  int32_t cups = 0, cities = 0;
  int32_t formerRank = 0;  ///< when the round began; 0: none
};

struct Season {
  static constexpr int32_t ROUNDS = 5;
  static constexpr int64_t ROUND_TIME = 7 * DAY, REGISTRATION_TIME = 6 * DAY;

  int32_t number = 0;
  int32_t round = 1;
  int64_t roundStart = 0;
  kxio::Map<int32_t, kxio::List<CupStanding>> rankings;  ///< by battlefield, the best first

  int64_t RoundEnd() const { return roundStart + ROUND_TIME; }
  /// From 1; 0 for an alliance that hasn't played for this cup.
  int32_t RankIn(int32_t cup, int64_t allianceId) const;
};

/// From the first to the running one, which is up to date.
const kxio::List<Season>& AllSeasons(World& world);
/// The battlefield of the highest cup that an alliance has played for; the lowest when it has played for none.
int32_t CupPlayedBy(const World& world, const Season& season, int64_t allianceId);

/// An alliance over all cups of a season.
struct SeasonPlace {
  CupStanding who;
  int32_t score = 0;
  int32_t copper = 0, silver = 0, gold = 0;
};
/// The best first.
std::vector<SeasonPlace> SeasonOrder(const World& world, const Season& season);

/// What keeps an alliance from a battlefield: as a refusal, and in words for its card.
struct CupObstacle {
  int32_t code = 0;
  kxio::Text reason;
};
std::optional<CupObstacle> CupBar(World& world, const Alliance& alliance, int32_t prototype);
/// Nothing happens for a battlefield that is no cup's.
void WinCups(World& world, const Alliance& alliance, int32_t prototype, int32_t cups, int32_t cities);

}  // namespace server
