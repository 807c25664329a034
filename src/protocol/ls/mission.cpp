/*
 * Adds a row to the caller's table for the mission messages; LogicMissionData and the beans get
 * none, as they travel inside those messages.
 */
#include "protocol/ls/mission.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::mission {

void Register(ProtocolRows& rows) {
  rows.Add<LogicSynMissionDataReq>();
  rows.Add<LogicSynMissionDataRep>();
  rows.Add<LogicSubmitMissionReq>();
  rows.Add<LogicSubmitMissionRep>();
  rows.Add<LogicMissionCanSubmitRep>();
  rows.Add<LogicMissionLevelUpNewMissionNotify>();
  rows.Add<LogicSubmitNoobMissionReq>();
  rows.Add<LogicNoobMissionNumRep>();
}

}  // namespace kx::ls::protocol::mission

// Register adds no row for this type, because its PROTOCOL_TYPE equals that of
// LogicSynMissionDataRep; its description is instantiated here instead.
template struct kxio::Describe<kx::ls::protocol::mission::LogicSynMissionDataRepOld::Data>;
