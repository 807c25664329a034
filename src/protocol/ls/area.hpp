#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::area {

// Areas bear the numbers of the map data's sub-areas, from 1 on.

/// Asks which areas a role may join.
struct AreaCheckReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1000);
  struct Data {};
};

/// The places of an area.
struct AreaInfo {
  int32_t maxNum = 0;
  int32_t currNum = 0;

  bool IsFull() const { return currNum >= maxNum; }
  int32_t FreePlaces() const { return IsFull() ? 0 : maxNum - currNum; }
};

/// The areas and their places.
struct AreaCheckRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1001);
  struct Data {
    Map<int32_t, AreaInfo> areaMap;  ///< by area number
    int32_t limitArea = 0;           ///< the only one the role may join; -1: any
    int32_t nolimitTime = 0;         ///< seconds until the limit ends
  };
};

/// Joins an area.
struct AreaJoinReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1002);
  struct Data {
    int32_t index = 0;  ///< the area
  };
};

/// Where the role is in the joined area.
struct AreaJoinRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1003);
  struct Data {
    Vector2D pos;  ///< logic units
  };
};

/// Sends the client back to the lobby.
struct NotifyURKicked {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1004);
  struct Data {};
};

/// Lets the server choose the area and join it.
struct AreaCheckAndJoinReq {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1006);
  struct Data {
    int32_t index = 0;
  };
};

/// Where the role was put.
struct AreaCheckAndJoinRep {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1007);
  struct Data {
    Vector2D pos;        ///< logic units
    int32_t terId = 0;   ///< the territory; below 0: none was free
    int32_t campId = 0;  ///< below 1: none
    Text campName;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::area
