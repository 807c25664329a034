/*
 * Runs a league of seasons made up of rounds, in which alliances gather cups and cities in one
 * ranking per battlefield cup. The League state holds the seasons in order, the last being the
 * running one. PassRounds moves it on with the clock; EndSeason hands out honours, queues rewards
 * on the players and adds the next season. WinCups enters results, and SeasonOrder sums a season's
 * rankings into the overall order behind honours and entry bars. A rank is a position in a
 * ranking, so UpdateRankings must sort again after cups change and before ranks are read.
 */
#include "server/lobby/season/season.hpp"

#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/lobby/achievements.hpp"
#include "server/lobby/battles.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"

namespace server {

// Empty until LeagueOf fills it; after that the last season is the running one, and new ones are
// added at the end.
struct League {
  kxio::List<Season> seasons;
};

/// `role.State<SeasonRewards>()`: those that wait to be collected, the oldest first.
struct SeasonRewards {
  // TellSeasonReward shows the first without taking it away; PaySeasonReward removes the one whose
  // season is named.
  kxio::List<kx::lobby::protocol::battle::LobbyAnimationMatchOverRep::Data> waiting;
};

namespace {

using namespace kx::lobby::protocol::battle;
using kx::path::TBattlefieldCup;

// These are compared with needGangMatchLevel from the cup table. SeasonOrder counts a level other
// than Gold or Silver as copper.
enum CupLevel : int32_t { Copper = 1, Silver = 2, Gold = 3 };

// Gives 0 for a battlefield that is no cup, which OfferCup uses to leave ordinary battles alone.
int32_t LevelOfCup(const World& world, int32_t prototype) {
  const auto* cup = world.tables.GetConfig<TBattlefieldCup>().Get(prototype);
  return cup ? cup->needGangMatchLevel : 0;
}

/// For who wins the cup's ranking; see "tlobby_achievement_metal".
int32_t MedalOfCup(int32_t level) {
  // Indexed by the cup's level, so a level must lie within 0 to 3; a new level needs an entry
  // here.
  constexpr int32_t MEDALS[] = {0, 11, 12, 13};
  return MEDALS[level];
}

/// Takes the alliances' looks as they are now, drops those that have been dissolved, and sorts.
void UpdateRankings(World& world, Season& season) {
  for (auto&& [cup, ranking] : season.rankings) {
    // The dissolved have to go first, because the loop below dereferences what FindAlliance
    // returns.
    ranking.RemoveIf([&](const CupStanding& each) { return !FindAlliance(world, each.allianceId); });
    for (CupStanding& each : ranking) {
      const Alliance& alliance = *FindAlliance(world, each.allianceId);
      each.name = alliance.name;
      each.leader = CommanderOf(world, alliance.Chief().id).name;
      each.flag = FlagOf(world, alliance);
      each.titles = alliance.honours.leaguesWon;
    }
    // More cups come first and cities break a tie: 9 cups with 20 cities stand above 9 with 18.
    // Full ties keep their former order, so repeated updates don't shuffle the ranks.
    std::ranges::stable_sort(ranking, std::greater(), [](auto& each) { return std::pair(each.cups, each.cities); });
  }
}

/// The leading computer alliances bring their cups along, fewer of them the higher the cup.
Season MakeSeason(World& world, int32_t number, int64_t start, int32_t computers) {
  Season season{.number = number, .roundStart = start};
  std::vector<Alliance*> entrants = RankedAlliances(world);
  // Leaves just the alliances led by a computer, still in the order of RankedAlliances, which
  // decides their places below.
  std::erase_if(entrants, [](const Alliance* each) { return !IsComputer(each->Chief().id); });
  for (const auto& cup : world.tables.GetConfig<TBattlefieldCup>()) {
    // With 24 computers, a cup of level 1 gets up to 24 entrants, level 2 up to 12 and level 3 up
    // to 8. The level is a divisor here, so no cup in the table may have level 0.
    const int32_t count = std::min<int32_t>(computers / cup.needGangMatchLevel, static_cast<int32_t>(entrants.size()));
    kxio::List<CupStanding> ranking;
    for (int32_t place = 1; place <= count; ++place) {
      // Falls with the place and the level: first place gets 1 + 48 / 3 = 17 cups at level 1, but
      // 1 + 48 / 9 = 6 at level 3. The cities also fall with the place, so the sort keeps this
      // order, and the formerRank set here stops these entrants from showing as new.
      const int32_t cups = 1 + 48 / (cup.needGangMatchLevel * (place + 2));
      ranking.Add({.allianceId = entrants[place - 1]->id,
                   .cups = cups,
                   .cities = cups * 2 + count - place,
                   .formerRank = place});
    }
    season.rankings.Set(cup.battleId, ranking);
  }
  // The entries so far hold just ids and numbers; this fills in names, leaders, flags and titles.
  UpdateRankings(world, season);
  return season;
}

constexpr int32_t COMPUTERS_AT_FIRST = 12, COMPUTERS_LATER = 24;

/// The league comes into being when it is first looked at, with one season behind it.
League& LeagueOf(World& world) {
  // Callers that go on to change the running season use this; AllSeasons hands the list out as
  // const.
  League& league = world.State<League>();
  if (league.seasons.IsEmpty()) {
    // Counting from the start of the day makes the rounds change at that hour. The first season is
    // put one round back and set to its last round, so that it reads as finished; nobody is
    // honoured for it.
    const int64_t today = world.clock.StartOf(world.clock.Today());
    league.seasons.Add(MakeSeason(world, 1, today - Season::ROUND_TIME, COMPUTERS_AT_FIRST)).round = Season::ROUNDS;
    league.seasons.Add(MakeSeason(world, 2, today, COMPUTERS_LATER));
  }
  return league;
}

const Season& RunningSeason(World& world) { return AllSeasons(world).Last(); }

/// Its place in the season, from 1, and what it has won; 0 and nothing for one that hasn't played.
std::pair<int32_t, SeasonPlace> PlaceInSeason(World& world, const Alliance& alliance) {
  // RunningSeason refreshes the rankings before they are summed. The order is a local list, so the
  // place found is returned as a copy.
  const auto order = SeasonOrder(world, RunningSeason(world));
  const auto found = std::ranges::find(order, alliance.id, [](auto& each) { return each.who.allianceId; });
  if (found == order.end()) return {};
  return {static_cast<int32_t>(found - order.begin()) + 1, *found};
}

// Time.

void HonourForSeason(World& world, const Season& season, Alliance& alliance, int32_t place) {
  // The place here is the one over all cups together, while the reward below goes by the rank
  // within a single cup. A bestPlace of 0 means that there is none yet, so it mustn't go into the
  // minimum.
  AllianceHonours& honours = alliance.honours;
  ++honours.leagues;
  honours.leaguesWon += place == 1;
  honours.leaguesInTopSix += place <= 6;
  honours.lastPlace = place;
  honours.bestPlace = honours.bestPlace ? std::min(honours.bestPlace, place) : place;

  const int32_t cup = CupPlayedBy(world, season, alliance.id);
  // The rank is at least 1 here, as the divisions below need: the caller takes alliances from
  // SeasonOrder, which lists those with a standing, and CupPlayedBy prefers a cup in which the
  // alliance stands.
  const int32_t rank = season.RankIn(cup, alliance.id), level = LevelOfCup(world, cup);
  const int32_t medal = rank == 1 ? MedalOfCup(level) : 0;
  for (Role* player : PlayersOf(world, alliance)) {
    if (IsRivalRole(*player)) continue;
    // Rank 1 in a cup of level 3 earns 3 * (500 + 5000) = 16500 gold and 660 diamonds; rank 4 at
    // level 1 earns 1750 and 70. The amounts are fixed now, so later changes to the alliance don't
    // alter a waiting reward.
    player->State<SeasonRewards>().waiting.Add({.falg = FlagOf(world, alliance),
                                                .gangName = alliance.name,
                                                .season = season.number,
                                                .rank = rank,
                                                .gold = level * (500 + 5000 / rank),
                                                .diamond = level * (20 + 200 / rank),
                                                .medal = medal,
                                                .battleId = cup});
    world.rolesWithNewBattles.insert(player->id);
  }
}

// The order matters: dissolved alliances are dropped before their honours are looked up, and the
// next season is made last because adding it may move the one held by reference.
void EndSeason(World& world, int64_t time) {
  League& league = LeagueOf(world);
  Season& season = league.seasons.Last();
  UpdateRankings(world, season);
  // Sets the last round to begin one round's length before the given time, which matters when the
  // season is ended ahead of the clock.
  season.roundStart = time - Season::ROUND_TIME;
  // Clears the place for alliances that didn't play; those that did get theirs in the loop below.
  for (Alliance* alliance : FoundedAlliances(world)) alliance->honours.lastPlace = 0;
  int32_t place = 0;
  for (const SeasonPlace& each : SeasonOrder(world, season)) {
    HonourForSeason(world, season, *FindAlliance(world, each.who.allianceId), ++place);
  }
  // The winner's count of titles has just grown. This copies it into the standings, which from now
  // on are no longer refreshed.
  UpdateRankings(world, season);
  league.seasons.Add(MakeSeason(world, season.number + 1, time, COMPUTERS_LATER));
}

// Reads the state directly, not through LeagueOf, so that the passing of time alone doesn't bring
// the league into being. The loop goes one round at a time, so after a long pause the missed
// rounds and seasons are caught up in order.
void PassRounds(World& world) {
  const auto& seasons = world.State<League>().seasons;
  while (!seasons.IsEmpty() && seasons.Last().RoundEnd() <= world.clock.Now()) {
    Season& season = LeagueOf(world).seasons.Last();
    if (season.round == Season::ROUNDS) {
      // The next season starts where this one ended, not at the present moment, so no time is lost
      // between them.
      EndSeason(world, season.RoundEnd());
      continue;
    }
    season.roundStart = season.RoundEnd();
    ++season.round;
    for (auto&& [cup, ranking] : season.rankings) {
      int32_t rank = 0;
      // Keeps the ranks at the change of round, against which DescribeStanding measures rise and
      // fall during the new one.
      for (CupStanding& each : ranking) each.formerRank = ++rank;
    }
  }
}

std::string EndSeasonForTester(Session& session, Arguments&) {
  EndSeason(session.world, session.world.clock.Now());
  return fmt::format("season {} has begun", RunningSeason(session.world).number);
}

// What clients are told.

/// A round that began while the machine's date was ahead lasts longer, and is open all the same.
int64_t StartOfRound(const World& world, const Season& season) {
  // Taking the earlier of the two keeps the start from lying in the future.
  return std::min(season.roundStart, world.clock.Now());
}

LobbyGetSeasonAndRoundRep::Data DescribeSeason(Session& session, const LobbyGetSeasonAndRoundReq::Data&) {
  World& world = session.world;
  const Alliance* alliance = AllianceOf(world, session.role);
  // A role without an alliance gets place 0 and no cups. In the reply, gangMatchRank then stays 0,
  // whereas an alliance that hasn't played is told -1.
  const auto [place, won] = alliance ? PlaceInSeason(world, *alliance) : std::pair<int32_t, SeasonPlace>();
  const Season& season = RunningSeason(world);
  return {.season = season.number,
          .curRound = season.round,
          .maxRound = Season::ROUNDS,
          .curRoundType = season.round < Season::ROUNDS ? 1 : 2,
          .finalBattleRound = Season::ROUNDS,
          .startRoundTime = StartOfRound(world, season),
          .endRegisterTime = season.roundStart + Season::REGISTRATION_TIME,
          .endRoundTime = season.RoundEnd(),
          .serverCurTime = world.clock.Now(),
          .gangScore = won.score,
          .cupGoldCnt = won.gold,
          .cupSilverCnt = won.silver,
          .cupCopperCnt = won.copper,
          .gangMatchRank = alliance && !place ? -1 : place};
}

/// Only members of alliances hear of the season. Fighting is open from the start of each round.
void TellOfSeason(Session& session, RoleDoingBattlecopyListRep::Data& reply) {
  // Set before the check for an alliance, so a player who has left his still learns that a reward
  // waits.
  reply.hasReward = !session.role.State<SeasonRewards>().waiting.IsEmpty();
  if (!AllianceOf(session.world, session.role)) return;
  const Season& season = RunningSeason(session.world);
  reply.serverCurTime = session.world.clock.Now();
  reply.curRound = season.round;
  // One second earlier, so the start is already past even when StartOfRound gives the present
  // moment.
  reply.startFightTime = StartOfRound(session.world, season) - SECOND;
  reply.endRegisterTime = season.roundStart + Season::REGISTRATION_TIME;
  reply.startNextRoundTime = season.RoundEnd();
}

void OfferCup(Session& session, const BattlefieldLegacy& battlefield, LobbyBattles& offer) {
  World& world = session.world;
  const int32_t level = LevelOfCup(world, battlefield.id);
  if (!level) return;
  const Alliance* alliance = AllianceOf(world, session.role);
  // Without an alliance there is no bar to look up, and the offer shows the cup's full level.
  const auto bar = alliance ? CupBar(world, *alliance, battlefield.id) : std::nullopt;
  // Only a lack of cups lowers the type, so a cup of level 3 is then offered as 2. Closed
  // registration leaves it unchanged.
  offer.cupType = bar && bar->code == RoomCode::TooFewCups ? level - 1 : level;
  const auto* ranking = RunningSeason(world).rankings.Find(battlefield.id);
  if (ranking && !ranking->IsEmpty()) offer.curFirstRankGangName = ranking->First().name;
}

// Reading doesn't use the reward up: the same one is told again until PaySeasonReward has removed
// it.
LobbyAnimationMatchOverRep::Data TellSeasonReward(Session& session, const LobbyAnimationMatchOverReq::Data&) {
  const auto& waiting = session.role.State<SeasonRewards>().waiting;
  if (waiting.IsEmpty()) throw Refusal(RoomCode::NoSeasonReward);
  return waiting.First();
}

LobbyGainLeagueMatchRewardRep::Data PaySeasonReward(Session& session, const LobbyGainLeagueMatchRewardReq::Data& ask) {
  auto& waiting = session.role.State<SeasonRewards>().waiting;
  // Found by season and not by position, so asking twice for the same season is refused once it
  // has been paid.
  const auto* reward = std::ranges::find(waiting, ask.season, &LobbyAnimationMatchOverRep::Data::season);
  if (reward == waiting.end()) throw Refusal(RoomCode::NoSeasonReward);
  Grant(session.world, session.role, {{Good::GOLD, reward->gold}, {Good::DIAMONDS, reward->diamond}});
  if (reward->medal > 0) AwardMedal(session.role, reward->medal);
  // Removed last, because the pointer into the list is still read for the goods and the medal
  // above.
  waiting.RemoveAt(reward - waiting.begin());
  // With further rewards waiting, the role is marked again, as HonourForSeason did when they were
  // queued.
  if (!waiting.IsEmpty()) session.world.rolesWithNewBattles.insert(session.role.id);
  return {};
}

const Feature seasons = {
    Saved<League>("league"),
    Saved<SeasonRewards>("seasonRewards"),
    When(TimePasses, PassRounds),
    When(OwnCopiesListed, TellOfSeason),
    When(BattleOffered, OfferCup),
    On<LobbyGetSeasonAndRoundReq, LobbyGetSeasonAndRoundRep>(DescribeSeason),
    On<LobbyAnimationMatchOverReq, LobbyAnimationMatchOverRep>(TellSeasonReward),
    On<LobbyGainLeagueMatchRewardReq, LobbyGainLeagueMatchRewardRep>(PaySeasonReward),
    Command("season", "", EndSeasonForTester),
};

}  // namespace

// Counts from 1; 0 means that the cup has no ranking or the alliance no standing in it. The
// position counts as the rank only because the ranking is kept sorted.
int32_t Season::RankIn(int32_t cup, int64_t allianceId) const {
  const auto* ranking = rankings.Find(cup);
  if (!ranking) return 0;
  const CupStanding* found = std::ranges::find(*ranking, allianceId, &CupStanding::allianceId);
  return found == ranking->end() ? 0 : static_cast<int32_t>(found - ranking->begin()) + 1;
}

// Refreshes just the running season. Past ones keep the names and flags they ended with, and
// alliances dissolved since then. The refresh may drop or reorder standings, so pointers to those
// of the running season don't outlast another call.
const kxio::List<Season>& AllSeasons(World& world) {
  League& league = LeagueOf(world);
  UpdateRankings(world, league.seasons.Last());
  return league.seasons;
}

// Picks the highest cup in which the alliance stands, or else the lowest there is. Standing in
// levels 1 and 2 but not 3 gives the worths 1, 2 and -3, so level 2 wins; standing in none gives
// -1, -2 and -3, so level 1 does. A season without rankings gives 0.
int32_t CupPlayedBy(const World& world, const Season& season, int64_t allianceId) {
  int32_t best = 0, bestWorth = INT32_MIN;
  for (const auto& [cup, ranking] : season.rankings) {
    const int32_t level = LevelOfCup(world, cup), worth = season.RankIn(cup, allianceId) ? level : -level;
    if (worth > bestWorth) best = cup, bestWorth = worth;
  }
  return best;
}

std::vector<SeasonPlace> SeasonOrder(const World& world, const Season& season) {
  std::vector<SeasonPlace> order;
  const auto& cups = world.tables.GetConfig<TBattlefieldCup>();
  if (cups.begin() == cups.end()) return order;
  // The scores for gold, silver and copper are read from the first row of the cup table and hold
  // for all cups.
  const auto& worth = *cups.begin();
  for (const auto& [cup, ranking] : season.rankings) {
    const int32_t level = LevelOfCup(world, cup);
    for (const CupStanding& standing : ranking) {
      auto place = std::ranges::find(order, standing.allianceId, [](auto& each) { return each.who.allianceId; });
      // Inserting can move the list, so the position has to be taken from the result. An alliance
      // in several cups gets one entry, described by the first standing met.
      if (place == order.end()) place = order.insert(place, {standing});
      (level == Gold ? place->gold : level == Silver ? place->silver : place->copper) += standing.cups;
      // Worked out anew from the running sums, so a further cup doesn't count the earlier ones
      // twice.
      place->score = place->gold * worth.cupGoldScore + place->silver * worth.cupSilverScore +
                     place->copper * worth.cupCopperScore;
    }
  }
  // Alliances with equal scores stay in the order in which the rankings brought them up.
  std::ranges::stable_sort(order, std::greater(), &SeasonPlace::score);
  return order;
}

// An empty result means that nothing bars the alliance, and is also what a battlefield that is no
// cup gets. Missing cups are checked before the time, so after registration closes an alliance
// short of cups still hears about the cups; OfferCup relies on that code.
std::optional<CupObstacle> CupBar(World& world, const Alliance& alliance, int32_t prototype) {
  const auto* cup = world.tables.GetConfig<TBattlefieldCup>().Get(prototype);
  if (!cup) return {};
  // An alliance that hasn't played this season counts as having won nothing, so it passes just
  // where none are needed.
  const SeasonPlace won = PlaceInSeason(world, alliance).second;
  if (won.silver < cup->openNeedSilver) {
    return CupObstacle{RoomCode::TooFewCups, Words("BATTLE_NEEDS_CUPS", "cup_second", cup->openNeedSilver)};
  }
  if (won.copper < cup->openNeedCopper) {
    return CupObstacle{RoomCode::TooFewCups, Words("BATTLE_NEEDS_CUPS", "cup_third", cup->openNeedCopper)};
  }
  // Registration closes at this very moment, not one after it.
  if (world.clock.Now() >= RunningSeason(world).roundStart + Season::REGISTRATION_TIME) {
    return CupObstacle{RoomCode::RegistrationOver, Words("BATTLE_NEEDS_NEXT_ROUND")};
  }
  return {};
}

// Adds to what the alliance already has in this cup, or enters it with a first standing. A
// prototype without a ranking in the running season is ignored.
void WinCups(World& world, const Alliance& alliance, int32_t prototype, int32_t cups, int32_t cities) {
  Season& season = LeagueOf(world).seasons.Last();
  auto* ranking = season.rankings.Find(prototype);
  if (!ranking) return;
  const int32_t rank = season.RankIn(prototype, alliance.id);
  CupStanding& standing = rank ? (*ranking)[rank - 1] : ranking->Add({.allianceId = alliance.id});
  standing.cups += cups;
  standing.cities += cities;
  // Sorts the new result in and fills the looks of a newcomer. The standing above may refer to
  // another alliance afterwards, so it mustn't be used past this point.
  UpdateRankings(world, season);
}

}  // namespace server
