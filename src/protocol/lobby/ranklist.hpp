#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::ranklist {

/// A role in the ranking.
struct RoleRankListBean {
  static constexpr int32_t STABLE = 0;
  static constexpr int32_t UP = 1;
  static constexpr int32_t DOWN = -1;
  static constexpr int32_t NEW = 2;
  int32_t fluctuate = 0;  ///< since the last ranking
  int64_t roleId = 0;
  Text roleName;
  Text gangName;  ///< "--": none
  Text head;
  int32_t rank = 0;
  int32_t level = 0;
  int32_t exp = 0;
  int32_t battlescoreLevel = 0;
  int32_t battlescore = 0;
  int32_t tNumber = 0;  ///< the number of the role's army
  int32_t armyType = 0;
  int32_t armyGrade = 0;
};

/// An alliance in the ranking.
struct GangRankListBean {
  static constexpr int32_t STABLE = 0;
  static constexpr int32_t UP = 1;
  static constexpr int32_t DOWN = -1;
  static constexpr int32_t NEW = 2;
  int32_t fluctuate = 0;  ///< since the last ranking
  int64_t gangId = 0;
  Text gangName;
  Text leaderName;
  int32_t curMemberCnt = 0;
  int32_t maxMemberCnt = 0;
  int32_t gangLevel = 0;
  int64_t gangExp = 0;
  int32_t gangAwardLevel = 0;
  int64_t seqId = 0;  ///< the number that players see
  int32_t battlescore = 0;
  int32_t battleScoreLevel = 0;
  GangFlagBean gangFlagBean;
  int32_t hqBuildLevel = 0;
  int64_t leaderId = 0;
  int32_t seasonNum = 0;
  int32_t seasonLevel = 0;
};

/// Asks for the ranking of the roles.
struct LobbyRoleRanklistReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1401);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The ranking of the roles.
struct LobbyRoleRanklistRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1402);
  struct Data {
    Map<int32_t, RoleRankListBean> roleRankListMap;  ///< by place, in no certain order
    int32_t selfRankPosition = 0;                    ///< negative: not in the list
    RoleRankListBean selfRankInfo;
    Text nextRefreshTime;
  };
};

/// Asks for the ranking of the alliances.
struct LobbyGangRanklistReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1403);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The ranking of the alliances.
struct LobbyGangRanklistRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 1404);
  struct Data {
    Map<int32_t, GangRankListBean> gangRankListMap;  ///< by place, in no certain order
    int32_t selfGangRankPosition = 0;                ///< negative: not in the list
    GangRankListBean selfGangRankInfo;
    Text nextRefreshTime;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::ranklist
