#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::tournament {

// Alliances play for cups, season after season. A cup is a battlefield: every `battleId` here is one of those.

/// An alliance in the ranking of a cup.
struct TournamentGangScoreRankInfo {
  int64_t gangId = 0;
  int32_t rank = 0;          ///< from 1; below: not ranked
  int32_t rankChange = 0;    ///< as `fluctuate` of the rank lists
  int32_t changeNumber = 0;  ///< places
  GangFlagBean gangFlagBean;
  Text name;
  Text leader;
  int32_t championCount = 0;
  int32_t cupNum = 0;
  int32_t totalCityCnt = 0;
};

/// The cups of a past season.
struct LeagueMatchHistoryBattleIdsBean {
  List<int32_t> battleIds;
  int32_t myBattleId = 0;  ///< the one that the player's alliance played for
};

/// Asks for the ranking of a cup of this season.
struct TournamentGangScoreRankInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1905);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battleId = 0;  ///< 0: let the lobby choose
    int32_t page = 1;
    int32_t count = 100;  ///< rows a page
  };
};

/// A page of the ranking, with the cups of all seasons.
struct TournamentGangScoreRankInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1906);
  struct Data {
    List<TournamentGangScoreRankInfo> tournamentGangScoreRankInfoList;
    TournamentGangScoreRankInfo myRank;
    int32_t totalPage = 1;
    int32_t myBattleId = 0;
    List<int32_t> curBattleIds;                                      ///< the cups of this season
    Map<int32_t, LeagueMatchHistoryBattleIdsBean> historyBattleIds;  ///< past season from 1 → its cups
  };
};

/// Asks for the ranking of a cup of a past season.
struct LobbyLeagueMatchHistoryRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1911);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battleId = 0;
    int32_t seasonId = 0;
    int32_t page = 1;
    int32_t count = 100;
  };
};

/// A page of the ranking.
struct LobbyLeagueMatchHistoryRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1912);
  struct Data {
    List<TournamentGangScoreRankInfo> tournamentGangScoreRankInfoList;
    TournamentGangScoreRankInfo myRank;
    int32_t totalPage = 0;
  };
};

/// A past tournament of the player's alliance.
struct TournamentHistoryInfo {
  int32_t tournamentId = 0;
  int64_t time = 0;    ///< milliseconds since 1970
  int64_t gangId = 0;  ///< of the alliance named; negative: none
  GangFlagBean gangFlagBean;
  Text name;
  Text leader;
  int32_t myRank = 0;  ///< of the player's alliance; below 1: none
};

/// Asks for the past tournaments of the player's alliance.
struct TournamentHistoryInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1907);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The past tournaments of the player's alliance.
struct TournamentHistoryInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1908);
  struct Data {
    List<TournamentHistoryInfo> tournamentHistoryInfoList;
  };
};

// Nobody sends or reads the rest.

/// Goods to be won in a tournament.
struct TournamentRewardBean {
  Map<int32_t, int32_t> rewardGoods;
};

/// An alliance in a tournament.
struct TournamentGangRankBean {
  Text icon;
  Text name;
  int32_t score = 0;
};

/// A tournament.
struct TournamentItemBean {
  int32_t tournamentId = 0;
  int32_t battleId = 0;
  int64_t roomId = 0;
  int64_t startTime = 0;
  int32_t registrationGangNum = 0;
  int32_t round = 0;
  int32_t roomCurMemberCnt = 0;
  int32_t roomMaxMemberCnt = 0;
  List<TournamentRewardBean> rewards;
  List<TournamentGangRankBean> gangList;
};

/// Asks for the tournaments.
struct LobbyTournamentListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1901);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
  };
};

/// The tournaments.
struct LobbyTournamentListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1902);
  struct Data {
    int32_t ret = 0;
    List<TournamentItemBean> tournaments;
  };
};

/// Signs the alliance up for a tournament.
struct LobbySignupTournamentReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1903);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int64_t gangId = 0;
    int32_t matchId = 0;
  };
};

/// The room where the tournament gathers.
struct LobbySignupTournamentRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1904);
  struct Data {
    int64_t roomId = 0;
    int32_t roomType = 0;
    int32_t ret = 0;
  };
};

/// Asks for the last ranking.
struct TournamentLastRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1909);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The last ranking.
struct TournamentLastRankRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1910);
  struct Data {
    List<TournamentGangScoreRankInfo> tournamentLastRankList;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::tournament
