#pragma once

#include <vector>

#include "protocol/lobby/officer.hpp"
#include "server/world.hpp"

/// A role has officers of two kinds. It hires its staff, who serve all of its army; those who lead single troops, its
/// corps, join it as its level rises.
namespace server {

using kx::lobby::protocol::officer::LobbyOfficerDetail;

/// The texts stand in assets/texts/officers.txt.
enum OfficerCode : int32_t {
  OfficerHiredAlready = 1900,
  NoSuchOfficer = 1901,
  OfficerLeadsAnother = 1902,
  EquipmentIsWorn = 1903,
  DrillIsLocked = 1910,
  DrillHasBegun = 1911,
  DrillIsNotDone = 1912,
  DrillLacksOfficers = 1913,
  DrillIsFull = 1914,
  OfficerIsDrilling = 1915,
};

/// Of a role: the staff that it has hired.
struct OwnedOfficers {
  kxio::Map<int32_t, kx::protocol::common::OfficerInfo> byId;
};

/// Gives a role a member of staff, unless it has him.
void Hire(World& world, Role& role, int32_t officer);

/// The strongest first. An officer's id is that of his row.
std::vector<LobbyOfficerDetail> CorpsOf(const World& world, const Role& role);
/// One of them as he is now; his row has to exist.
LobbyOfficerDetail DescribeOfficer(const World& world, const Role& role, int32_t officer);

}  // namespace server
