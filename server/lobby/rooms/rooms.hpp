#pragma once

#include <vector>

#include "server/world.hpp"

/// Rooms, in which players gather to go into a battle together. That of an alliance is open to all its members; a
/// personal one to those who were invited and to the alliance of its leader.
namespace server {

/// The texts stand in assets/texts/rooms.txt.
struct RoomCode {
  enum : int32_t {
    Closed = 520,
    NotInRoom = 2050,
    NotLeader = 2051,
    Full = 2052,
    Busy = 2053,  ///< with a room or a battle of this kind
    Queued = 2054,
    TooFew = 2055,
    OtherIsIn = 2056,
    OtherIsStranger = 2057,
    OtherIsComputer = 2058,
    AlreadyInvited = 2059,
    NoSuchMember = 2060,
    OnlyAlliances = 2061,
    AllianceTooLow = 2062,
    TooFewCups = 2063,
    RegistrationOver = 2064,
    AlreadyOpen = 2065,
    TooManyBattles = 2066,
    OtherSide = 2067,
    AlreadyChallenged = 2068,
    RivalIsBusy = 2069,
    ChallengeLapsed = 2070,
    NoSeasonReward = 2071,
  };
};

struct BattleRoom {
  int64_t id = 0;
  int32_t prototype = 0;
  int64_t allianceId = 0;  ///< 0 for a personal room
  int64_t leaderId = 0;
  kxio::List<int64_t> members;  ///< in the order in which they came
  kxio::Set<int64_t> invited;
  int64_t openTime = 0;
  int64_t queueTime = 0;  ///< 0 while it gathers
};

/// The oldest first. The pointers hold until a room is opened or closed.
std::vector<BattleRoom*> RoomsOfAlliance(World& world, int64_t allianceId);
/// Refuses a role that is in a room for battles of this `memberType`.
void CheckNotInRoom(World& world, const Role& role, int32_t memberType);

/// How many members a room needs, and how many it holds.
struct RoomSize {
  int32_t least = 1, most = 1;
};
RoomSize RoomSizeOf(const World& world, int32_t prototype);

}  // namespace server
