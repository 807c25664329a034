#pragma once

#include <array>
#include <optional>
#include <string>

#include "app/kx.hpp"
#include "config/MissionTargetType.hpp"
#include "config/mission.hpp"

namespace kx {

using path::MissionTargetType;

enum class MissionState : uint8_t {
  Unfinished,
  Finished,  ///< its targets are reached, and it can be submitted
  Completed  ///< submitted
};

/// One of the three things that a mission asks for, and how far the player is with it.
struct ExtMissionTarget {
  MissionTargetType Type{};
  int32_t Param1 = 0, Param2 = 0;
  int32_t Progress = 0;

  bool IsEmpty() const { return static_cast<int32_t>(Type) < 1; }
  /// Something has to be held for `Param2` minutes, and `Progress` counts those that have passed.
  bool IsTimed() const {
    return Type >= MissionTargetType::ProtectDistrict && Type <= MissionTargetType::ProtectMiracle;
  }
  int32_t Total() const;
};

/// A mission of the lobby or of a battle: its row, and what the server has told of it.
///
///     if (const auto mission = ExtMission::Of(record)) label->SetText(mission->GetPercent());
class ExtMission {
 public:
  // Values of `Mission::misType`.
  static constexpr int32_t Main = 1, BattleCommon = 2, Day = 3, BattleGang = 21, BattleShare = 22;

  explicit ExtMission(const path::Mission& proto);
  /// From a `LogicMissionData` or a `MissionData`. None, and a line in the log, when the tables don't know it.
  template <class Data>
  static std::optional<ExtMission> Of(const Data& record) {
    std::optional<ExtMission> mission = WithId(record.id);
    if (mission) mission->Update(record);
    return mission;
  }
  /// The record of another mission changes nothing.
  template <class Data>
  void Update(const Data& record) {
    if (record.id != Id()) return;
    _state = static_cast<MissionState>(record.state);
    _targets[0].Progress = record.progress1;
    _targets[1].Progress = record.progress2;
    _targets[2].Progress = record.progress3;
  }

  const path::Mission& Proto() const { return *_proto; }
  int32_t Id() const { return _proto->id; }
  MissionState State() const { return _state; }
  void SetState(MissionState state) { _state = state; }
  bool IsFinished() const { return _state == MissionState::Finished; }
  const std::array<ExtMissionTarget, 3>& Targets() const { return _targets; }
  bool IsGoalMission() const { return _proto->isGoal == 1; }
  bool IsNewBeeMission() const { return _proto->isGoal == 3; }

  std::string GetDes() const { return _proto->name; }
  int32_t GetSort() const { return _sortId; }
  /// For lists whose order the server gives.
  void SetSort(int32_t sortId) { _sortId = sortId; }
  /// Of the first target: "2/5".
  std::string GetPercent() const;

  bool operator==(const ExtMission& other) const { return Id() == other.Id(); }

  bool IsNew = false;  ///< the player hasn't seen it yet

 private:
  static std::optional<ExtMission> WithId(int32_t id);

  const path::Mission* _proto;
  MissionState _state = MissionState::Unfinished;
  std::array<ExtMissionTarget, 3> _targets;
  int32_t _sortId;
};

}  // namespace kx
