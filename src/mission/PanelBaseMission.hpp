#pragma once

#include <vector>

#include "mission/ExtMission.hpp"

namespace kx {

/// A list of missions, as its rows know it.
class PanelBaseMission : public Component {
 public:
  /// What can be submitted comes first and what has been comes last; among equals the smaller number.
  static void Sort(std::vector<ExtMission>& missions);

  virtual void SendSubmitMissionReq(int32_t missionId) = 0;
  virtual void OnClose() = 0;
  /// Whether the row of a finished mission has a button to submit it. Others are submitted in a window of their own.
  virtual bool IsSubmittedHere(const ExtMission& mission) const = 0;
  /// Whether a button of the row leads to where the mission is done. In the lobby that is another window.
  virtual bool HasWayTo(const ExtMission& mission) const;
  /// Closes the list, and goes there.
  virtual void GoTo(const ExtMission& mission);
  /// The number of missions in the chain, for rows that show their place in it.
  virtual int32_t TotalCount() const { return 999; }
};

}  // namespace kx
