#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::lobby::protocol::officer {

// Officers come in two kinds: recruitable ones with a level (OfficerInfo, bought one by one), and commanders with a
// rank, skills and equipment (LobbyOfficerDetail).

/// An equipment slot of a commander.
struct LobbyEquitDetail {
  int32_t status = 0;  ///< 1 the slot's piece is worn
  int32_t equipId = 0;
};

/// A commander.
struct LobbyOfficerDetail {
  int32_t officerId = 0;    ///< unique among the role's officers
  int32_t prototypeId = 0;  ///< what officer it is
  int32_t rank = 0;
  int32_t enhance_level = 0;
  int32_t status = 0;
  int32_t power = 0;
  int32_t army_addition_land = 0;
  int32_t army_addition_sea = 0;
  int32_t army_addition_air = 0;
  Map<int32_t, int32_t> skills;           ///< the values are the skills, the first three count
  Map<int32_t, LobbyEquitDetail> equips;  ///< slots 1 to 6, in that order
  int32_t directionLevel = 0;
};

/// Asks for all commanders.
struct LobbyOfficerListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 803);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// All commanders.
struct LobbyOfficerListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 804);
  struct Data {
    int32_t retCode = 0;
    int32_t currCnt = 0;
    int32_t maxCnt = 0;
    List<LobbyOfficerDetail> result;
  };
};

/// Asks for the commanders that may go into a battle; unused.
struct LobbyOfficerBeforeBattleReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 823);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t battlePrototypeId = 0;
    int32_t instanceId = 0;
  };
};

/// The commanders that may go into a battle.
struct LobbyOfficerBeforeBattleRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 824);
  struct Data {
    int32_t retCode = 0;
    int32_t maxEnterCnt = 0;
    Text limits;
    List<LobbyOfficerDetail> result;
    List<int32_t> activeOfficerIds;
  };
};

/// Chooses the commanders for a battle; unused.
struct LobbySaveActiveBattleOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 825);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> ids;
    int32_t sceneId = 0;
  };
};

/// Whether they were chosen.
struct LobbySaveActiveBattleOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 826);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Asks for one commander; unused.
struct LobbySyncOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 827);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t officerId = 0;
  };
};

/// One commander.
struct LobbySyncOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 828);
  struct Data {
    LobbyOfficerDetail lobbyOfficerDetail;
  };
};

/// Asks for the recruitable officers and the goods that buy more of them.
struct LobbyOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 840);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The recruitable officers of the role.
struct LobbyOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 841);
  struct Data {
    List<OfficerInfo> officerList;
    Map<int32_t, int32_t> havaGoodsMap;  ///< goods → count
  };
};

/// An officer gained by recruiting.
struct OfficerResult {
  int64_t officerId = 0;
  int32_t prototypeId = 0;
};

/// Stones that enhance a commander.
struct StoneInfo {
  int32_t stoneId = 0;
  int32_t stoneNum = 0;
};

/// Asks for the state of the recruit page; unused.
struct LobbyOfficerMainReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 805);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The state of the recruit page.
struct LobbyOfficerMainRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 806);
  struct Data {
    int32_t retCode = 0;
    int32_t todayUseGoldCnt = 0;
    int32_t todayMaxGoldCnt = 0;
    int64_t coolingGoldTime = 0;
    int64_t coolingGemTime = 0;
    int32_t currGold = 0;
    int32_t currGem = 0;
    int32_t goldSingleCnt = 0;
    int32_t goldTenCnt = 0;
    int32_t gemSingleCnt = 0;
    int32_t gemTenCnt = 0;
    int32_t curVipLevel = 0;
    int32_t vipExchangeLevel = 0;
    int32_t exchangeNormalGoodsCnt = 0;
    int32_t exchangeVipGoodsCnt = 0;
  };
};

/// Recruits officers; unused.
struct LobbyOfficerRecruitReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 801);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t type = 0;
    int32_t isBatch = 0;
  };
};

/// The officers gained.
struct LobbyOfficerRecruitRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 802);
  struct Data {
    int32_t retCode = 0;
    List<OfficerResult> result;
  };
};

/// Buys a recruitable officer.
struct LobbyBuyOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 838);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t buyType = 0;  ///< paid in: 1 money, 2 diamonds, 4 goods
    int32_t oid = 0;
  };
};

/// Whether the officer was bought.
struct LobbyBuyOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 839);
  struct Data {
    int32_t retCode = 0;
  };
};

/// Upgrades a commander; unused.
struct LobbyOfficerUpgradeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 809);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t officerId = 0;
    Map<int32_t, int32_t> slots;
  };
};

/// The commander afterwards.
struct LobbyOfficerUpgradeRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 810);
  struct Data {
    int32_t retCode = 0;
    int32_t power = 0;
    int32_t officerLevel = 0;
  };
};

/// Asks how far a commander is enhanced; unused.
struct LobbyOfficerEnhanceViewReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 813);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t officerId = 0;
  };
};

/// How far a commander is enhanced.
struct LobbyOfficerEnhanceViewRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 814);
  struct Data {
    int32_t curExp = 0;
    int32_t curLevel = 0;
    List<StoneInfo> stoneNumList;
    int32_t curGold = 0;
    float expCostGoldFactor = 0;
  };
};

/// Enhances a commander with stones; unused.
struct LobbyOfficerEnhanceReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 815);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t officerId = 0;
    int32_t prototypeId = 0;
    List<StoneInfo> stoneNumList;
  };
};

/// The commander afterwards.
struct LobbyOfficerEnhanceRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 816);
  struct Data {
    int32_t errCode = 0;
    Text errVars;
    int32_t power = 0;
    int32_t curExp = 0;
    int32_t curLevel = 0;
    List<StoneInfo> stoneNumList;
    int32_t curGold = 0;
    float expCostGoldFactor = 0;
    int32_t srcArmyAbility = 0;  ///< before
    int32_t srcAirAbility = 0;
    int32_t srcNavyAbility = 0;
    int32_t curArmyAbility = 0;  ///< after
    int32_t curAirAbility = 0;
    int32_t curNavyAbility = 0;
    List<int32_t> unlockSkillIdList;
  };
};

/// Asks for the equipment that no commander wears.
struct LobbyOfficerEquipListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 817);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The equipment that no commander wears.
struct LobbyOfficerEquipListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 818);
  struct Data {
    int32_t retCode = 0;
    Map<int32_t, int32_t> equipList;  ///< equipment → pieces
  };
};

/// Puts a piece of equipment on a commander.
struct LobbyOfficerUseEquipReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 811);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    Map<int32_t, int32_t> slots;  ///< the first key is the slot
    int32_t officerId = 0;
  };
};

/// Whether the commander wears it.
struct LobbyOfficerUseEquipRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 812);
  struct Data {
    int32_t retCode = 0;
    int32_t power = 0;  ///< of the officer, with the piece on
  };
};

/// Goods in the bag.
struct OfficerBagBean {
  int32_t itemId = 0;
  int32_t itemNum = 0;
  int64_t updateTime = 0;
};

/// Asks for the bag.
struct LobbyBagListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 807);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// What is in the bag.
struct LobbyBagListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 808);
  struct Data {
    List<OfficerBagBean> itemList;
    List<int32_t> labelList;  ///< goods labels that get a tab
  };
};

/// Sells goods of the bag.
struct LobbySoldGoodsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 829);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t goodId = 0;
    int32_t goodNum = 0;
  };
};

/// What they brought.
struct LobbySoldGoodsRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 830);
  struct Data {
    int32_t money = 0;  ///< gained
  };
};

/// Uses goods of the bag.
struct LobbyExchangeGoodsReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 831);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t goodId = 0;
    int32_t goodNum = 0;
  };
};

/// The medal that a key of `goods` in LobbyExchangeGoodsRep names; 0: it names goods.
constexpr int32_t MedalOf(int32_t key) { return key & 0x1000000 ? key & 0xFFFFFF : 0; }

/// What goods of the bag, or the alliance's reward chests, held.
struct LobbyExchangeGoodsRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 832);
  struct Data {
    int32_t money = 0;
    int32_t diamond = 0;
    int32_t exp = 0;
    int32_t crystal = 0;
    Map<int32_t, int32_t> goods;     ///< goods or medal (see MedalOf) → count
    Map<int32_t, int32_t> officers;  ///< recruitable officer → count
  };
};

/// An officer on offer.
struct OfficerExchangeBean {
  int32_t id = 0;
  int32_t officerPrototypeId = 0;
  int32_t power = 0;
  int32_t price = 0;
  int32_t limitCnt = 0;
  int32_t limitTime = 0;
  bool isOwn = true;
};

/// Asks for the officers that are on offer; unused.
struct LobbyOfficerExchangeListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 836);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t exchangeType = 0;
  };
};

/// The officers on offer.
struct LobbyOfficerExchangeListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 837);
  struct Data {
    List<OfficerExchangeBean> exchangeList;
    int32_t exchangeGoodsId = 0;
    int32_t exchangeGoodsCnt = 0;
    int32_t nextRefreshTime = 0;
  };
};

/// Takes an offer; unused.
struct LobbyExchangeOfficerReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 833);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    int32_t id = 0;
  };
};

/// The officer gained.
struct LobbyExchangeOfficerRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 834);
  struct Data {
    int32_t officerPrototypeId = 0;
  };
};

/// An officer that can be broken up.
struct LobbyOfficerDecListItem {
  int32_t officerId = 0;
  int32_t prototypeId = 0;
  int32_t rankId = 0;
  int32_t enhance = 0;
};

/// Goods that came of it.
struct LobbyOfficerDecRepItem {
  int32_t goodsId = 0;
  int32_t num = 0;
};

/// Asks for the officers that can be broken up into goods; unused.
struct LobbyOfficerDecListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 819);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
  };
};

/// The officers that can be broken up.
struct LobbyOfficerDecListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 820);
  struct Data {
    List<LobbyOfficerDecListItem> result;
  };
};

/// Breaks officers up; unused.
struct LobbyOfficerDecReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 821);
  struct Data {
    int64_t roleId = 0;
    Text sessionId;
    List<int32_t> selection;
  };
};

/// What came of it.
struct LobbyOfficerDecRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(20, 822);
  struct Data {
    List<LobbyOfficerDecRepItem> result;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::lobby::protocol::officer
