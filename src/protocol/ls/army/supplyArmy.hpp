#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::army::supplyArmy {

// Two queues of a base: 1 fills troops up to their full strength, 2 raises their level.

/// Asks for a queue and the troops that can enter it.
struct SupplyArmyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1801);
  struct Data {
    int32_t type = 0;  ///< the queue
    MapObjId mapObjId;
  };
};

/// A troop that can enter a queue, or stands in one.
struct SupplyBean {
  MapObjId army;
  Text unit;
  int32_t officerId = 0;
  int32_t armyLevel = 0;  ///< now
  int32_t costPeople = 0;
  int32_t costMoney = 0;
  int32_t costMaterials = 0;  ///< of goodsId
  int32_t materials = 0;      ///< at hand
  int64_t costTime = 0;       ///< ms
  int32_t currHp = 0;
  int32_t maxHp = 0;
  int32_t goodsId = 0;
  int32_t weaponId = 0;  ///< unit type
  int32_t armyNum = 0;
};

/// A queue and the troops that can enter it.
struct SupplyArmyListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1802);
  struct Data {
    int32_t retCode = 0;
    List<SupplyBean> supplyList;
    List<SupplyBean> supplyQueue;  ///< the first is at work
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int64_t passTime = 0;  ///< ms the first has run
    int32_t type = 0;      ///< the queue
  };
};

/// Fills troops up.
struct SupplyArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1803);
  struct Data {
    int32_t type = 0;  ///< 0 queue them, 1 finish this one now for diamonds
    List<MapObjId> armys;
    MapObjId mapObjId;
  };
};

/// The troops filled up.
struct SupplyArmyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1804);
  struct Data {
    List<SupplyBean> armys;
    int32_t totalTime = 0;
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int32_t retCode = 0;
  };
};

/// Takes a troop out of the fill-up queue.
struct CancelSupplyArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1805);
  struct Data {
    MapObjId armys;  ///< one troop
    MapObjId mapObjId;
    int32_t index = 0;  ///< 0 is at work
  };
};

/// What came back for the troop.
struct CancelSupplyArmyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1806);
  struct Data {
    int32_t retCode = 0;
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int32_t materials = 0;
    int32_t goodsId = 0;
    MapObjId armys;
  };
};

/// Raises the level of troops.
struct UpLevelArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1807);
  struct Data {
    int32_t type = 0;  ///< 0 queue them, 1 finish this one now for diamonds
    List<MapObjId> armys;
    MapObjId mapObjId;
    int32_t num = 0;  ///< how many, when one troop is queued by hand
  };
};

/// The troops raised.
struct UpLevelArmyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1808);
  struct Data {
    List<SupplyBean> armys;
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int32_t passTime = 0;
    int32_t retCode = 0;
  };
};

/// Takes a troop out of the level-up queue.
struct CancelUpLevelArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1809);
  struct Data {
    MapObjId armys;  ///< one troop
    MapObjId mapObjId;
    int32_t index = 0;  ///< 0 is at work
  };
};

/// What came back for the troop.
struct CancelUpLevelArmyRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1810);
  struct Data {
    int32_t retCode = 0;
    MapObjId armys;
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int32_t materials = 0;
    int32_t goodsId = 0;
  };
};

/// Asks how a troop stands in a queue.
struct ArmyCostReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1811);
  struct Data {
    MapObjId mapObjId;  ///< the base
    MapObjId army;
    int32_t type = 0;  ///< the queue
  };
};

/// How a troop stands in a queue.
struct ArmyCostRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1812);
  struct Data {
    MapObjId mapObjId;  ///< the base
    MapObjId army;
    int32_t type = 0;  ///< the queue
    int32_t retCode = 0;
    bool status = true;
    int32_t level = 0;
    Text name;
  };
};

/// Asks what it costs to finish a troop now.
struct ArmyQuickCostReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1813);
  struct Data {
    MapObjId factory;
    MapObjId mapObjId;  ///< the troop
    int32_t type = 0;   ///< the queue
    int32_t index = 0;  ///< in the queue; -1: not in it
  };
};

/// What it costs to finish a troop now.
struct ArmyQuickCostRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1814);
  struct Data {
    MapObjId factory;
    MapObjId mapObjId;  ///< the troop
    int32_t type = 0;   ///< the queue
    int32_t diamond = 0;
    int64_t restTime = 0;
  };
};

/// Disbands troops in a base. A new StockInfoRep shows it.
struct SeveranceArmyReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1815);
  struct Data {
    MapObjId factory;
    List<MapObjId> mapObjId;  ///< the troops
  };
};

/// Asks for a base's troops; unused.
struct ClientArmyListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1816);
  struct Data {
    MapObjId mapObjId;
  };
};

/// A base's troops.
struct ClientArmyListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1817);
  struct Data {
    int32_t retCode = 0;
    List<SupplyBean> supplyList;
    int32_t people = 0;
    int32_t money = 0;
    int32_t diamond = 0;
    int64_t passTime = 0;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::army::supplyArmy
