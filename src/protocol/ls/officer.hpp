#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::officer {

// Officers are named like map objects: by their role and a number. Owner and instance 0 stand for none.

/// Unused.
struct OfficerFindByIdReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1601);
  struct Data {
    MapObjId officerId;
  };
};

/// Unused.
struct OfficerFindByIdRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1602);
  struct Data {
    MapObjId officerId;
    Vector2D pos;
  };
};

/// Unused.
struct OfficerChangeInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1603);
  struct Data {
    MapObjId officerId;
  };
};

/// Unused.
struct OfficerGetBelongByIdRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1604);
  struct Data {
    MapObjId officerId;
    MapObjId belongId;
  };
};

/// Unused.
struct OfficerChangeBelongConsumeInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1605);
  struct Data {
    MapObjId officerId;
    MapObjId newCityId;
  };
};

/// Unused.
struct OfficerChangeBelongConsumeInfoRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1606);
  struct Data {
    MapObjId officerId;
    MapObjId oldCityId;
    MapObjId newCityId;
    int32_t time = 0;
    int32_t state = 0;
  };
};

/// Unused.
struct OfficerChangeBelongReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1607);
  struct Data {
    MapObjId officerId;
    MapObjId mapObjId;
  };
};

/// Unused.
struct OfficerBackSoonInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1608);
  struct Data {
    MapObjId officerId;
  };
};

/// Unused.
struct OfficerBackSoonInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1609);
  struct Data {
    MapObjId officerId;
    int32_t diamond = 0;
  };
};

/// Unused.
struct OfficerBackSoonReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1610);
  struct Data {
    MapObjId officerId;
  };
};

/// Unused.
struct OfficerBackSoonRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1611);
  struct Data {
    MapObjId officerId;
  };
};

/// A troop that can get an officer.
struct OfficerDistributeTroopBean {
  MapObjId objId;
  Text name;
  MapObjId officerId;  ///< the present one
  int32_t beanId = 0;  ///< row of the weapon table
  int32_t currHp = 0;
  int32_t maxHp = 0;
  int32_t armyLevel = 0;
};

/// An officer for a troop.
struct OfficerDistributeOfficerBean {
  MapObjId officerId;
  int32_t beanId = 0;  ///< row of the officer table
  int32_t rankId = 0;
  int32_t plusLevel = 0;  ///< enhancement, shown as "+1" and so on
  int32_t power = 0;
  int32_t belong = 0;          ///< instance of the officer's city
  int32_t status = 0;          ///< 0 for a free officer
  int32_t directionLevel = 0;  ///< leads troops up to this level
};

/// Asks for the troops and officers of a city or base.
struct OfficerDistributeInfoReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1612);
  struct Data {
    MapObjId id;
  };
};

/// Its troops, and all officers of the role.
struct OfficerDistributeInfoRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1613);
  struct Data {
    MapObjId cityId;
    List<OfficerDistributeTroopBean> allTroops;
    List<OfficerDistributeOfficerBean> allOfficers;
  };
};

/// Gives each troop its officer.
struct OfficerDistributeReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1614);
  struct Data {
    MapObjId cityId;
    Map<MapObjId, MapObjId> disedMap;  ///< troop → officer
  };
};

/// An officer.
struct OfficerDetail {
  MapObjId officerId;
  int32_t prototypeId = 0;  ///< row of the officer table
  int32_t rank = 0;
  int32_t enhance_level = 0;
  int32_t status = 0;
  int32_t power = 0;
  int32_t army_addition_land = 0;
  int32_t army_addition_sea = 0;
  int32_t army_addition_air = 0;
  Map<int32_t, int32_t> skills;
  Map<int32_t, int32_t> equips;
  MapObjId cityId;
  int32_t time = 0;
  int32_t directionLevel = 0;
};

/// Unused.
struct OfficerListReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1616);
  struct Data {};
};

/// Unused.
struct OfficerListRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1617);
  struct Data {
    List<OfficerDetail> officers;
  };
};

/// Asks for an officer.
struct OfficerDetailReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1618);
  struct Data {
    MapObjId officerId;
  };
};

/// The officer.
struct OfficerDetailRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1619);
  struct Data {
    OfficerDetail detail;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::officer
