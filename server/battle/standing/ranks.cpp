/*
 * Gives out victory points and puts commanders in order by them. A timer, a change of owner and a
 * beaten unit each lead to a handler that looks up the battlefield's figure and hands it to Earn,
 * which adds it to the saved score and then raises PointsEarned. IsAhead alone defines the order,
 * and Ranking, RankOf and StrongestRival all rely on it, so their answers agree. Where alliances
 * race, FirstInRace and RacePointsOf look at alliances instead of single commanders.
 */
#include "server/battle/standing/ranks.hpp"

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/battles.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {
namespace {

/// The number after a name in "district#2*city#5"; 0 for what the battlefield doesn't reward.
int32_t PointsFor(const Battle& battle, std::string_view deed) {
  // For "city" the example splits into "district#2" and "city#5", and the second gives 5. The
  // first rule that matches wins, one without exactly two parts is skipped, and a number that
  // can't be read counts as 0.
  for (const std::string& rule : base::Split(battle.setup.vPointRule.Stored(), "*")) {
    const auto parts = base::Split(rule, "#");
    if (parts.size() == 2 && parts[0] == deed) return base::ParseOr<int32_t>(parts[1], 0);
  }
  return 0;
}

// Sums up all his land before calling Earn, so that a round makes one entry in his log and not one
// for each centre.
void RewardHolders(Battle& battle) {
  const int32_t ofCity = PointsFor(battle, "city"), ofDistrict = PointsFor(battle, "district");
  for (auto& [id, commander] : battle.commanders) {
    int32_t points = 0;
    for (const Unit* centre : CentresOf(commander)) {
      const Site* site = battle.ground.FindSite(centre->territory);
      // A site's own points replace the usual ones. With 5 for a city and 2 for a district, a city
      // and a village on plain ground and a centre on a site worth 20 bring 5 + 2 + 20 = 27.
      points += site && site->points > 0 ? site->points : centre->IsCity() ? ofCity : ofDistrict;
    }
    Earn(commander, {.building = points}, Words("POINTS_FOR_LAND"));
  }
}

// Credits whoever owns the centre when this is called; a centre without an owning commander brings
// nobody points.
void RewardCapture(Unit& unit, const MapObjId&) {
  if (!unit.IsCentre() || !unit.Owner()) return;
  Earn(*unit.Owner(), {.building = PointsFor(unit.battle, "capture")}, Words("POINTS_FOR_CAPTURE", unit.seen.name));
}

// `winner` may be null. Beaten buildings bring nothing here, nor do troops of a friend.
void RewardWinner(Unit& beaten, Unit* winner) {
  Commander* commander = winner && !beaten.IsBuilding() ? winner->Owner() : nullptr;
  if (!commander || AreFriends(beaten.battle, commander->id, beaten.OwnerId())) return;
  Earn(*commander, {.fighting = PointsFor(beaten.battle, "troop")}, Words("POINTS_FOR_TROOP", beaten.kind.name));
}

// False sorts before true, and points are negated so that more of them come first. The role id
// settles ties, so no two commanders share a place: with 30 points each, role 7 is ahead of role
// 9.
bool IsAhead(const Commander& one, const Commander& other) {
  return std::tuple(one.hasGivenUp, -WinPointsOf(one), one.id) <
         std::tuple(other.hasGivenUp, -WinPointsOf(other), other.id);
}

const Feature ranks = {
    Saved<Score>("score"),
    Every(60, RewardHolders),
    When(OwnerChanged, RewardCapture),
    When(UnitBeaten, RewardWinner),
};

}  // namespace

void Earn(Commander& commander, const Score& gain, const kxio::Text& deed) {
  // Refusing gains that add up to nothing or less keeps the total from falling, and spares
  // listeners an event without points.
  if (commander.hasGivenUp || commander.battle.IsOver() || gain.Total() <= 0) return;
  Score& score = commander.State<Score>();
  score.building += gain.building;
  score.fighting += gain.fighting;
  // Raised after the score has grown: NoteGain in the stages subtracts these points from the new
  // total to find the old one.
  PointsEarned(commander, gain.Total(), deed);
}

// The pointers lead into battle.commanders, so they are for use at once and not for keeping.
std::vector<Commander*> Ranking(Battle& battle) {
  std::vector<Commander*> ranking;
  for (auto& [id, commander] : battle.commanders) ranking.push_back(&commander);
  std::ranges::sort(ranking, IsAhead, [](const Commander* commander) -> const Commander& { return *commander; });
  return ranking;
}

int32_t RankOf(const Commander& commander) {
  const auto isAhead = [&](const auto& other) { return IsAhead(other.second, commander); };
  // Nobody is ahead of himself, so the best gets 1, and one with three ahead of him gets 4.
  return 1 + static_cast<int32_t>(std::ranges::count_if(commander.battle.commanders, isAhead));
}

Commander* StrongestRival(const Commander& commander) {
  Commander* best = nullptr;
  for (auto& [id, other] : commander.battle.commanders) {
    // The check for null matters: without it, two commanders who both lack an alliance would count
    // as one side.
    const bool isOfOwnSide = id == commander.id || (GangOf(other) && GangOf(other) == GangOf(commander));
    if (!isOfOwnSide && !other.hasGivenUp && (!best || IsAhead(other, *best))) best = &other;
  }
  return best;
}

Commander* FirstInRace(Battle& battle) {
  if (battle.commanders.empty()) return nullptr;
  const std::vector<Alliance*> sides = IsForAlliances(battle.rules) ? GangsIn(battle) : std::vector<Alliance*>();
  // Falls back on single commanders while no alliance is in the battle. The check for an empty
  // battle above is what lets front() be called.
  return sides.empty() ? Ranking(battle).front() : LeaderIn(battle, sides.front()->id);
}

int32_t RacePointsOf(const Commander& commander) {
  const Alliance* side = IsForAlliances(commander.battle.rules) ? GangOf(commander) : nullptr;
  return side ? WinPointsOfGang(commander.battle, side->id) : WinPointsOf(commander);
}

}  // namespace server
