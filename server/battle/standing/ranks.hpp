#pragma once

#include <vector>

#include "server/battle/commander.hpp"
#include "server/feature.hpp"

/// Victory points, and the order in which they put commanders. "tbattlefield" tells what earns how many.
namespace server {

/// A commander's victory points. They never get fewer.
struct Score {
  int32_t building = 0;  ///< for taking and holding land
  int32_t fighting = 0;  ///< for beating troops

  int32_t Total() const { return building + fighting; }
};

inline Score ScoreOf(const Commander& commander) { return commander.State<Score>(); }
inline int32_t WinPointsOf(const Commander& commander) { return ScoreOf(commander).Total(); }
/// `deed` tells players what for.
void Earn(Commander& commander, const Score& gain, const kxio::Text& deed = {});
/// He has got so many more, for this deed.
inline constinit Occasion<Commander&, int32_t, const kxio::Text&> PointsEarned;

/// The one with most points first, those who gave up last; of equals the older role.
std::vector<Commander*> Ranking(Battle& battle);
/// His place in that, from 1.
int32_t RankOf(const Commander& commander);
/// The best of the others who are still in the battle and not of his alliance; null when there is none.
Commander* StrongestRival(const Commander& commander);

/// Who leads the race for victory: the first commander, or where alliances race the leader of the first of them. Null
/// in a battle without commanders.
Commander* FirstInRace(Battle& battle);
/// What brings him nearer to victory: his points, or where alliances race those of his.
int32_t RacePointsOf(const Commander& commander);

}  // namespace server
