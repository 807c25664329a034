// The rankings of the league's cups, and who won its past seasons.

#include "protocol/lobby/tournament.hpp"
#include "server/handlers.hpp"
#include "server/lobby/season/season.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::tournament;

// Gives 0 for a role without an alliance. PageOfCup then finds no row of its own, and CupPlayedBy
// falls back to the lowest cup.
int64_t AskersAlliance(const Session& session) {
  const Alliance* alliance = AllianceOf(session.world, session.role);
  return alliance ? alliance->id : 0;
}

// A formerRank of 0 marks a newcomer, told as NEW with a changeNumber of 0. Otherwise rankChange
// is just the direction and changeNumber the distance: from 5 to 3 gives 1 and 2, from 2 to 6
// gives -1 and -4.
TournamentGangScoreRankInfo DescribeStanding(const CupStanding& standing, int32_t rank) {
  constexpr int32_t NEW = 2;
  const int32_t risen = standing.formerRank ? standing.formerRank - rank : 0;
  return {.gangId = standing.allianceId,
          .rank = rank,
          .rankChange = standing.formerRank ? std::clamp(risen, -1, 1) : NEW,
          .changeNumber = risen,
          .gangFlagBean = standing.flag,
          .name = standing.name,
          .leader = standing.leader,
          .championCount = standing.titles,
          .cupNum = standing.cups,
          .totalCityCnt = standing.cities};
}

/// The running season and the past ones are asked for and told alike.
template <class Reply>
Reply PageOfCup(const Season& season, int32_t cup, int64_t ownId, const auto& ask) {
  // A cup without a ranking in this season gets an empty reply.
  Reply reply;
  const auto* ranking = season.rankings.Find(cup);
  if (!ranking) return reply;
  // The count comes from the client; the lower bound also keeps the division below from dividing
  // by zero.
  const int32_t perPage = std::clamp(ask.count, 1, 100);
  int32_t rank = 0;
  for (const CupStanding& standing : *ranking) {
    const auto row = DescribeStanding(standing, ++rank);
    // Pages count from 1. With 20 to a page, rank 20 falls on page 1 and rank 21 on page 2; after
    // the last row this is the number of pages.
    reply.totalPage = (rank - 1) / perPage + 1;
    if (reply.totalPage == ask.page) reply.tournamentGangScoreRankInfoList.Add(row);
    // The asker's own row is told whatever page he wants, so the loop can't stop once the page is
    // full.
    if (standing.allianceId == ownId) reply.myRank = row;
  }
  return reply;
}

kxio::List<int32_t> CupsOfSeason(const Season& season) {
  kxio::List<int32_t> cups;
  for (const auto& [cup, ranking] : season.rankings) cups.Add(cup);
  return cups;
}

/// Who names no cup gets that of his own alliance.
TournamentGangScoreRankInfoRep::Data RankRunningCup(Session& session, const TournamentGangScoreRankInfoReq::Data& ask) {
  World& world = session.world;
  const int64_t ownId = AskersAlliance(session);
  // This call brings the running season up to date, so the ranks below are current. The reference
  // to the running season points into this list, which lets the loop below tell it from the past
  // ones by address.
  const auto& seasons = AllSeasons(world);
  const Season& running = seasons.Last();
  const int32_t ownCup = CupPlayedBy(world, running, ownId);
  auto reply = PageOfCup<TournamentGangScoreRankInfoRep::Data>(
      running, running.rankings.Contains(ask.battleId) ? ask.battleId : ownCup, ownId, ask);
  // This stays the asker's own cup even when he looks at another one.
  reply.myBattleId = ownCup;
  reply.curBattleIds = CupsOfSeason(running);
  for (const Season& past : seasons) {
    if (&past != &running)
      reply.historyBattleIds.Set(past.number, {CupsOfSeason(past), CupPlayedBy(world, past, ownId)});
  }
  return reply;
}

LobbyLeagueMatchHistoryRankRep::Data RankPastCup(Session& session, const LobbyLeagueMatchHistoryRankReq::Data& ask) {
  const auto& seasons = AllSeasons(session.world);
  // The running season is found by its number too; an unknown number gives an empty reply.
  const Season* season = std::ranges::find(seasons, ask.seasonId, &Season::number);
  if (season == seasons.end()) return {};
  return PageOfCup<LobbyLeagueMatchHistoryRankRep::Data>(*season, ask.battleId, AskersAlliance(session), ask);
}

// Walks the seasons from the oldest and stops before the last, which is still running. The winner
// comes from the order over all cups together, not from a single cup's ranking.
TournamentHistoryInfoRep::Data ListPastSeasons(Session& session, const TournamentHistoryInfoReq::Data&) {
  const auto& seasons = AllSeasons(session.world);
  TournamentHistoryInfoRep::Data reply;
  for (const Season& season : seasons) {
    if (&season == &seasons.Last()) break;
    // The gangId of -1 stays if nobody has a standing in that season.
    auto& entry =
        reply.tournamentHistoryInfoList.Add({.tournamentId = season.number, .time = season.RoundEnd(), .gangId = -1});
    int32_t place = 0;
    for (const auto& [who, score, copper, silver, gold] : SeasonOrder(session.world, season)) {
      if (++place == 1) {
        entry.gangId = who.allianceId;
        entry.gangFlagBean = who.flag;
        entry.name = who.name;
        entry.leader = who.leader;
      }
      // An alliance that took no part leaves myRank as it was.
      if (who.allianceId == AskersAlliance(session)) entry.myRank = place;
    }
  }
  return reply;
}

const Feature cupRankings = {
    On<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(RankRunningCup),
    On<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(RankPastCup),
    On<TournamentHistoryInfoReq, TournamentHistoryInfoRep>(ListPastSeasons),
};

}  // namespace
}  // namespace server
