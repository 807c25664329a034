#pragma once

#include <optional>
#include <vector>

#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/ls/mission.hpp"

namespace kx {

namespace path {
struct Mission;
}

/// The tutorial's missions: a chain, of which the player has one at a time. Each submission saves the tutorial.
class LogicSynMissionDataReqHandle : public IReqProtocol {
 public:
  using LogicMissionData = ls::protocol::mission::LogicMissionData;
  static constexpr int32_t ALL_OF_IT = 100;

  /// The rows of the chain, in order. It ends where a link is broken.
  static std::vector<const path::Mission*> Chain();

  void SetData(std::span<const uint8_t> bytes) override;
  void ProcessRequestProtocol(const SharedRecord& request) override;

  int32_t Index() const { return _index; }
  bool IsCurrent(int32_t missionId) const { return _current && _current->id == missionId; }
  /// Adds to a mission's progress. Only the current one counts.
  void RunNextMission(int32_t missionId, int32_t process = ALL_OF_IT);
  /// Completes the current mission if the player has already done what it asks for.
  void CheckCurMission();
  /// Rewards the current mission and goes on to the next; after the last one the battle closes.
  std::optional<LogicMissionData> GetNextMissionData();
  void DestroyPolicyGuide();

 private:
  static constexpr float POLICY_GUIDE_DELAY = 2;

  void Wake() override;
  void Frame() override;
  void Gone() override;
  void Init();
  void Begin();
  bool AreTargetsGone() const;
  void ShowArrow();
  void RefreshGuideLOD(int32_t oldLayer, int32_t newLayer);
  void StartPolicyGuide();

  bool _isDirty = false;  ///< a reply is due
  ls::protocol::mission::LogicSynMissionDataRep::Data _data;
  std::vector<const path::Mission*> _missions;
  int32_t _index = 0;
  std::optional<LogicMissionData> _current;  ///< none before the first request
  Ref<Object> _arrow, _policyGuide;
};

}  // namespace kx
