/*
 * Turns the daily missions' chest text into typed pairs and enters the mission messages in the
 * protocol's rows.
 */
#include "protocol/lobby/mission.hpp"

#include "base/text.hpp"
#include "net/registry.hpp"

namespace kx::lobby::protocol::mission {

std::vector<StarChest> StarChests(const std::string& chestConf) {
  std::vector<StarChest> chests;
  for (const std::vector<int32_t>& chest : base::ParseRows(chestConf, "|", ":")) {
    // "5:101|10:102" gives {5, 101} and {10, 102}, in the text's order. A row without exactly two
    // numbers is dropped, so its chest is missing from the result.
    if (chest.size() == 2) chests.push_back({chest[0], chest[1]});
  }
  return chests;
}

void Register(ProtocolRows& rows) {
  rows.Add<SynMissionDataReq>();
  rows.Add<SynMissionDataRep>();
  rows.Add<SubmitMissionReq>();
  rows.Add<SubmitMissionRep>();
  rows.Add<RefreshDayMissionReq>();
  rows.Add<RefreshDayMissionRep>();
  rows.Add<PickChestReq>();
  rows.Add<PickChestRep>();
  rows.Add<SynDailyMissionDataReq>();
  rows.Add<SynDailyMissionDataRep>();
}

}  // namespace kx::lobby::protocol::mission
