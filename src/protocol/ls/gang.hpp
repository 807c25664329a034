#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::gang {

// Some actions have an older pair of messages beside the one in use. It is marked unused, and coded all the same.

/// Asks how alliances stand to one another; unused.
struct GangRelationshipInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 823);
  struct Data {
    int64_t gangId = 0;
  };
};

/// How an alliance stands to another.
struct GangRelationship {
  int64_t gangId = 0;
  Text name;
  Text leaderName;
  RelationType type;
  Text badgeId;
};

/// How alliances stand to one another.
struct GangRelationshipInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 824);
  struct Data {
    int64_t gangId = 0;
    List<GangRelationship> gangs;
  };
};

/// Proposes another relation; unused, see LogicDipRelationChangeReq.
struct ChangeGangRelationshipReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 825);
  struct Data {
    int64_t srcGangId = 0;
    int64_t targetGangId = 0;
    int32_t type = 0;
  };
};

/// Two alliances stand differently to each other now.
struct NotifyGangRelationshipChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 826);
  struct Data {
    int64_t srcGangId = 0;
    int64_t dstgetGangId = 0;
    int32_t type = 0;  ///< a DiplomacyType: enemy, friend or neutral
  };
};

/// Answers a proposal; unused.
struct AgreeGangRelationshipChange {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 827);
  struct Data {
    bool agree = true;
    int64_t srcGangId = 0;
    int64_t dstgetGangId = 0;
    int32_t type = 0;
  };
};

/// How the other alliances stand to the role's own. The world is not entered without it.
struct SynGangRelationship {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 828);
  struct Data {
    int64_t gangId = 0;  ///< the role's own; -1: none
    List<int64_t> enemies;
    List<int64_t> friends;
    List<int64_t> neutrals;
  };
};

/// Founds an alliance; unused, see LogicPlayerCreateGangReq.
struct CreateGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 829);
  struct Data {
    Text gangName;
    Text badgeId;
    Text announcement;
  };
};

/// Whether it was founded.
struct CreateGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 830);
  struct Data {
    int32_t code = 0;
  };
};

/// An alliance's line in the ranks.
struct GangRank {
  int64_t gangId = 0;
  int32_t rankId = 0;
  int32_t changeNum = 0;
  Text gangName;
  Text leaderName;
  int32_t gangersNum = 0;
  int32_t gangersMax = 0;
  int64_t contribution = 0;
  int32_t recordOfSum = 0;
  int32_t territoryCreditsOfSum = 0;
  int64_t miracleCredits = 0;
  int64_t gangTerritoryCredits = 0;
  int32_t winPointCredits = 0;
  int64_t gangCredits = 0;
  int32_t applyState = 0;
  Text badgeId;
  int32_t level = 0;
  int32_t flag = 0;
  int32_t camp = 0;
  int32_t resultScore = 0;
};

/// The ranks of the alliances, with the price of a new one.
struct GangRankRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 831);
  struct Data {
    List<GangRank> gangRanks;
    List<Text> avaliableBadgeId;
    int32_t createNeedMoney = 0;
  };
};

/// Joins an alliance; unused, see BattlefieldJoinGangApplyReq.
struct JoinGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 832);
  struct Data {
    int64_t gangId = 0;
  };
};

/// Whether it was joined.
struct JoinGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 833);
  struct Data {
    int32_t code = 0;
  };
};

/// Asks for an alliance; unused.
struct GangInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 834);
  struct Data {};
};

/// Disbands an alliance; unused.
struct DisbandGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 835);
  struct Data {
    int64_t id = 0;
  };
};

/// Whether it was disbanded.
struct DisbandGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 836);
  struct Data {
    int32_t code = 0;
  };
};

/// Removes a member; unused, see BattlefieldKickOffGangReq.
struct KickGangMemberReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 837);
  struct Data {
    int64_t id = 0;
    int64_t targetId = 0;
  };
};

/// Whether the member was removed.
struct RoleBeKickedRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 838);
  struct Data {
    int32_t code = 0;
  };
};

/// Gives a member another duty. A new LogicGangMembersRep shows it.
struct ChangeGangMemberDuty {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 839);
  struct Data {
    int64_t id = 0;        ///< the alliance
    int64_t targetId = 0;  ///< the member
    GangDuty duty;         ///< in a battle 1 commander, 2 adviser, 3 soldier
  };
};

/// Gives money to the alliance; unused.
struct GangDonateReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 840);
  struct Data {
    int64_t money = 0;
  };
};

/// Answers an application; unused, see BattlefieldApproveGangReq.
struct GangApplyHandle {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 841);
  struct Data {
    int64_t id = 0;
    int64_t targetId = 0;
    bool agree = true;
  };
};

/// Changes the alliance's notice. RequestRes answers.
struct SetGangAfficheReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 842);
  struct Data {
    int64_t id = 0;
    Text content;
  };
};

/// Asks for the role's alliance; unused, see LogicGangMembersReq.
struct MyGangInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 843);
  struct Data {};
};

/// A member of the role's alliance.
struct GangMember {
  int64_t id = 0;
  Text name;
  Text rank;
  GangDuty duty;
  int64_t contributions = 0;
  int64_t totalExp = 0;
  int32_t territoryIntegral = 0;
  int32_t ownerIntegral = 0;
};

/// The role's alliance.
struct MyGangInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 844);
  struct Data {
    int64_t id = 0;
    Text name;
    int32_t ranking = 0;
    int64_t totalProsperous = 0;
    Text leaderName;
    int32_t memberLimit = 0;
    int64_t average = 0;
    int64_t totalTerr = 0;
    Text affiche;
    int32_t miracleIntegral = 0;
    float money = 0;
    List<GangMember> memberList;
    List<Text> avaliableBadgeId;
    Text badgeId;
  };
};

/// Asks who applied to an alliance.
struct GangApprovalInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 845);
  struct Data {
    int64_t id = 0;  ///< the alliance
  };
};

/// Somebody's application to the role's alliance.
struct MemberApply {
  int64_t id = 0;  ///< the applicant
  Text name;
  int64_t time = 0;  ///< ms since 1970
  int32_t roleLevel = 0;
  int32_t battleLevel = 0;
  Vector2D pos;  ///< logic units
};

/// Who applied to an alliance.
struct GangApprovalInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 846);
  struct Data {
    int64_t id = 0;
    List<MemberApply> memberApplys;
  };
};

/// Asks for the ranks of the alliances; unused.
struct GangInfoRankReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 847);
  struct Data {};
};

/// The ranks of the alliances, with the role's own.
struct GangInfoRankRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 848);
  struct Data {
    List<GangRank> gangRanks;
    GangRank myRank;
  };
};

/// The answer to a proposal.
struct AgreeGangRelationshipChangeRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 849);
  struct Data {
    bool agree = true;
    int64_t srcGangId = 0;
    int64_t dstgetGangId = 0;
    int32_t type = 0;
  };
};

/// Leaves the alliance; unused, see BattlefieldQuitGangReq.
struct QuitGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 850);
  struct Data {
    int64_t gangId = 0;
  };
};

/// Whether it was left.
struct QuitGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 851);
  struct Data {
    int32_t code = 0;
  };
};

/// Makes a city the alliance's.
struct CreateGangCityReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 859);
  struct Data {
    MapObjId id;
  };
};

/// Whether it is the alliance's.
struct CreateGangCityRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 860);
  struct Data {
    int32_t code = 0;
  };
};

/// Builds a miracle of the alliance.
struct CreateGangMiracleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 861);
  struct Data {
    MapObjId id;
  };
};

/// Whether it is being built.
struct CreateGangMiracleRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 862);
  struct Data {
    int32_t code = 0;
  };
};

/// Asks what the duties may do; unused.
struct GangPrivilegeInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 863);
  struct Data {
    int64_t gangId = 0;
  };
};

/// What a duty may do.
struct DutyPrivilege {
  Map<int32_t, bool> privileges;
};

/// What the duties may do.
struct GangPrivilegeInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 864);
  struct Data {
    int32_t retCode = 0;
    Map<int32_t, DutyPrivilege> dutyPrivileges;
  };
};

/// Gives a city or miracle of the alliance back to a role.
struct ReturnCityAndMiracleToRoleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 865);
  struct Data {
    MapObjId id;
  };
};

/// Abandons a city or miracle.
struct AbandonCityAndMiracleToNpcReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 866);
  struct Data {
    MapObjId id;
  };
};

/// Asks for the common ranks; unused.
struct GangAndRoleRankInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 867);
  struct Data {};
};

/// A line in the common ranks of alliances and roles.
struct GangAndRoleRank {
  int32_t rankId = 0;
  int32_t changeNum = 0;
  Text name;
  Text groupName;
  Text rankName;
  int32_t totalCredits = 0;
  int32_t roleCredits = 0;
  int64_t gangCredits = 0;
};

/// The common ranks, with the role's own line.
struct GangAndRoleRankInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 868);
  struct Data {
    List<GangAndRoleRank> ranks;
    GangAndRoleRank myRank;
  };
};

/// Asks for the alliance's booty.
struct BootyApplyInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 869);
  struct Data {
    int64_t id = 0;  ///< the alliance
  };
};

/// Somebody who applied for a piece of booty.
struct BootyApplyMember {
  Text name;
  int32_t duty = 0;  ///< as in GangDuty
  int32_t level = 0;
  int32_t exp = 0;
};

/// A piece of the alliance's booty.
struct BootyApply {
  Text id;  ///< sent back as it is stored
  int32_t goodsId = 0;
  int32_t num = 0;
  int64_t contribution = 0;
  List<BootyApplyMember> applylist;  ///< by rank
  bool state = true;                 ///< the role has applied
};

/// The alliance's booty and what the role contributed.
struct BootyApplyInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 870);
  struct Data {
    int64_t contributions = 0;
    List<BootyApply> applys;
  };
};

/// Applies for a piece of booty, or withdraws. A new BootyApplyInfoRes shows it.
struct BootyApplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 871);
  struct Data {
    int64_t gangId = 0;
    Text id;
    bool flag = true;  ///< apply
  };
};

/// Changes the badge; unused.
struct ChangeBadgeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 874);
  struct Data {
    int64_t gangId = 0;
    Text badge;
  };
};

/// Whether it was changed.
struct ChangeBadgeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 875);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Changes what a duty may do; unused.
struct ChangeDutyPrivilegeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 876);
  struct Data {
    int64_t gangId = 0;
    int32_t targetDuty = 0;
    Map<int32_t, bool> targetPrivilege;
  };
};

/// Whether it was changed.
struct ChangeDutyPrivilegeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 877);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks for the reinforcements of a place; unused, see ReinforceListReq.
struct CLReinforceListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 890);
  struct Data {
    MapObjId objId;
  };
};

/// Goods that can be applied for.
struct PBReinforceItem {
  static constexpr uint8_t PBREINFORCE_OK = 0;
  static constexpr uint8_t PBREINFORCE_LESS = 1;  ///< too few portions are free
  static constexpr uint8_t PBREINFORCE_NOT_IN_TECH = 2;

  int32_t id = 0;
  int32_t goodsId = 0;
  int32_t num = 0;
  int32_t portion = 0;  ///< how many portions it takes
  uint8_t state = 0;
};

/// The reinforcements of a place.
struct LCReinforceListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 891);
  struct Data {
    MapObjId objId;
    List<PBReinforceItem> selected;
    List<PBReinforceItem> options;
    int32_t maxPortion = 0;
    int32_t availablePortion = 0;
    int32_t applyCutOffTime = 0;
    int32_t reinforceTime = 0;
  };
};

/// Changes the applications of a place; unused, see ReinforceModifyReq.
struct CLReinforceModifyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 892);
  struct Data {
    MapObjId objId;
    List<int32_t> selected;
  };
};

/// Whether they were changed.
struct LCReinforceModifyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 893);
  struct Data {
    int32_t code = 0;
  };
};

/// Asks where reinforcements can go.
struct CLManageReinforceListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 894);
  struct Data {};
};

/// A place that reinforcements can go to.
struct PBReinforceListInfo {
  MapObjId objId;
  Vector2D pos;  ///< logic units
  Text name;
  int32_t level = 0;
  int32_t cityId = 0;
  Text cityName;
  int32_t portion = 0;  ///< applied for
  bool applied = false;
};

/// Where reinforcements can go.
struct LCManageReinforceListRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 895);
  struct Data {
    List<PBReinforceListInfo> allArmaments;
    int32_t curPortion = 0;
    int32_t maxPortion = 0;
    int32_t applyCutOffTime = 0;
    int32_t reinforceTime = 0;
  };
};

/// Reinforces a place; unused.
struct CLReinforceReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 896);
  struct Data {
    MapObjId objId;
  };
};

/// Whether the place is reinforced.
struct LCReinforceRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 897);
  struct Data {
    MapObjId objId;
    bool applied = false;
  };
};

/// Asks what is new in the battle; unused.
struct CLBattleUpdateInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 898);
  struct Data {};
};

/// A new effect on the alliance.
struct PBGangEffectUpdate {
  int32_t effectId = 0;  ///< a policy
  bool isNew = true;
};

/// An officer who changed.
struct PBOfficerUpdate {
  int32_t officerId = 0;
  int32_t strengthChange = 0;
  bool isNew = false;
};

/// A policy that changed.
struct PBPolicyUpdate {
  int32_t policyId = 0;
  bool isNew = false;
};

/// A weapon that changed.
struct PBEquipUpdate {
  int32_t weaponId = 0;  ///< unit type
  bool isStronger = true;
};

/// What is new in the battle.
struct LCBattleUpdateInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 899);
  struct Data {
    List<PBGangEffectUpdate> listGangEffect;
    List<PBOfficerUpdate> listOfficer;
    List<PBPolicyUpdate> listPolicy;
    List<PBEquipUpdate> listEquip;
    int32_t curPolicy = 0;
    int32_t oldPolicy = 0;
    int32_t maxPolicy = 0;
    int32_t nextUpdateTime = 0;
  };
};

/// Something is new in the battle.
struct LCNewBattleUpdateInfo {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 900);
  struct Data {};
};

/// Asks which alliances are recommended.
struct GangRecommendReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 901);
  struct Data {
    int32_t pageNum = 0;  ///< 0, then that of the last answer
  };
};

/// An alliance that can be joined.
struct LogicGangRecommendBean {
  int64_t gangId = 0;
  Text gangName;
  int32_t rank = 0;  ///< below 1: none
  Text gangLeadername;
  int32_t memberNum = 0;
  int32_t memberLimit = 0;
  int32_t applyState = 0;  ///< 1: the player has applied
  int64_t seqId = 0;
  int32_t varPoint = 0;       ///< victory points
  int32_t condition = 0;      ///< the honour level it asks for
  Vector2D pos;               ///< logic units
  int32_t applyStrategy = 0;  ///< how one joins, as in LogicPlayerCreateGangReq
  GangFlagBean gangFlagBean;
  int32_t memberAliveNum = 0;
  float distance = 0;
  int32_t gangLevel = 0;
  int64_t score = 0;
  int32_t lobbyMemberNum = 0;
  int32_t lobbyMemberTop = 0;
};

/// Recommended alliances.
struct GangRecommendRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 902);
  struct Data {
    List<LogicGangRecommendBean> gangList;
    int32_t pageNum = 0;
  };
};

/// Asks to which alliances the player applied.
struct PlayerApplyGangsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 903);
  struct Data {};
};

/// The alliances to which the player applied.
struct PlayerApplyGangsRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 904);
  struct Data {
    List<LogicGangRecommendBean> gangList;
  };
};

/// Asks for the alliances of a name.
struct BattlefieldAllGangsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 905);
  struct Data {
    Text gangName;  ///< empty: all
  };
};

/// The alliances found.
struct BattlefieldAllGangsRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 906);
  struct Data {
    List<LogicGangRecommendBean> gangList;
  };
};

/// Founds an alliance.
struct LogicPlayerCreateGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 907);
  struct Data {
    Text name;
    Text badgeId;
    int32_t strategy = 0;       ///< how others join, 1 or 2
    int32_t strategyLevel = 0;  ///< the honour level they need
  };
};

/// Applies to an alliance. BattlefiedlApproveGangRes answers if it takes everybody.
struct BattlefieldJoinGangApplyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 908);
  struct Data {
    int64_t gangId = 0;
  };
};

/// Whether the application is recorded.
struct BattlefieldJoinGangApplyRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 909);
  struct Data {
    int32_t result = 0;
  };
};

/// Answers an application.
struct BattlefieldApproveGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 910);
  struct Data {
    int64_t targetId = 0;       ///< the applicant
    int32_t operationCode = 0;  ///< 1 accepts, 0 refuses
    int64_t gangId = 0;
  };
};

/// An application was answered. It reaches the member who did and the applicant.
struct BattlefiedlApproveGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 911);
  struct Data {
    int64_t gangId = 0;  ///< the applicant's alliance now
    int32_t result = 0;
  };
};

/// Removes a member.
struct BattlefieldKickOffGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 912);
  struct Data {
    int64_t targetRoleId = 0;
  };
};

/// Whether the member is removed.
struct BattlefieldKickOffGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 913);
  struct Data {
    int32_t result = 0;
  };
};

/// The new alliance.
struct LogicPlayerCreateGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 914);
  struct Data {
    int64_t gangId = 0;
    int32_t resultCode = 0;
  };
};

/// Leaves the alliance. Disbanding it has no message of its own in a battle.
struct BattlefieldQuitGangReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 915);
  struct Data {};
};

/// Whether the role left.
struct BattlefieldQuitGangRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 916);
  struct Data {
    int32_t result = 0;
  };
};

/// Invites a role without an alliance.
struct BattlefieldGanginviteReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 917);
  struct Data {
    int64_t roleId = 0;  ///< who invites
    int64_t targetRoleId = 0;
    int64_t gangId = 0;
  };
};

/// Whether the invitation is on its way.
struct BattlefieldGanginviteRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 918);
  struct Data {
    int32_t result = 0;
  };
};

/// Asks for the reinforcements of a place.
struct ReinforceListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 919);
  struct Data {
    int32_t sceneId = 0;  ///< the battle
    MapObjId objId;
  };
};

/// An application of the role's own.
struct SelReinforceItem {
  int32_t id = 0;         ///< 0: new
  int32_t productId = 0;  ///< the PBReinforceItem applied for
  int32_t goodsId = 0;
  int32_t num = 0;
  int32_t portion = 0;
  uint8_t state = 0;     ///< 1: applied
  int64_t leftTime = 0;  ///< seconds
};

/// The reinforcements of a place.
struct ReinforceListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 920);
  struct Data {
    int32_t sceneId = 0;
    MapObjId objId;
    List<SelReinforceItem> selected;  ///< in the order of the queue
    List<PBReinforceItem> options;
    int32_t maxPortion = 0;
    int32_t availablePortion = 0;
    int32_t retCode = 0;
  };
};

/// An application, as it is sent.
struct ModReinforceItem {
  int32_t id = 0;         ///< 0: new
  int32_t productId = 0;  ///< the PBReinforceItem applied for
};

/// Changes the role's applications. The list holds all that remain.
struct ReinforceModifyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 921);
  struct Data {
    int32_t sceneId = 0;  ///< the battle
    MapObjId objId;
    List<ModReinforceItem> selected;  ///< in the order of the queue
  };
};

/// The reinforcements after the change.
struct ReinforceModifyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 922);
  struct Data {
    int32_t sceneId = 0;
    MapObjId objId;
    List<SelReinforceItem> selected;
    List<PBReinforceItem> options;
    int32_t maxPortion = 0;
    int32_t availablePortion = 0;
    int32_t retCode = 0;
  };
};

/// Asks what a new alliance costs.
struct BattleFieldCreateGangInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 923);
  struct Data {};
};

/// What a new alliance costs.
struct BattleFieldCreateGangInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 924);
  struct Data {
    int32_t level = 0;  ///< the honour level it takes
    int32_t costMoney = 0;
    int32_t moneyLobby = 0;
  };
};

/// Applications to the role's alliance wait, or none does.
struct LogicJoinGangApply {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 928);
  struct Data {
    bool haveNew = true;
  };
};

/// Has the server look up the role's alliance after an invitation was answered.
struct UpdateGangInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 930);
  struct Data {};
};

/// The role's alliance.
struct UpdateGangInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 931);
  struct Data {
    int64_t gangId = 0;
  };
};

/// Asks for a role's figures in this battle.
struct ShowBattleRoleInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 932);
  struct Data {
    int64_t targetId = 0;  ///< the role shown
    int64_t roleId = 0;    ///< who asks
  };
};

/// A role's figures in this battle.
struct RoleInfoBean {
  int32_t battleType = 0;
  int32_t battleLevel = 0;
  int32_t battleExp = 0;
  int32_t battleMaxExp = 0;  ///< -1: no limit
  int32_t battleRank = 0;
  int32_t killCount = 0;
  int32_t deadCount = 0;
  int32_t score = 0;
  Text camp;
  int32_t campId = 0;
};

/// A role's figures in this battle.
struct ShowbattleRoleInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 934);
  struct Data {
    RoleInfoBean dataStatistics;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::gang
