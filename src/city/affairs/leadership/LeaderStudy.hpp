#pragma once

#include <map>

#include "config/battlefield.hpp"
#include "protocol/ls/login.hpp"

namespace kx {

/// The arithmetic of studying leadership: what the amounts that the player has chosen are worth, and where they lead.
class LeaderStudy {
 public:
  using State = ls::protocol::login::LeaderMaxLimitRep::Data;
  /// It never reaches the highest level: a full bar below it says so.
  struct Preview {
    int32_t level = 0;
    int32_t exp = 0;  ///< within that level
    bool operator==(const Preview&) const = default;
  };

  LeaderStudy(const path::TLeaderShipPointLevel& levels, State told) : state(std::move(told)), _levels(levels) {}

  State state;

  int32_t MaxImproveLevel() const;
  bool IsComplete() const { return state.studyLeader >= MaxImproveLevel(); }
  /// A row of zeros where the table has none.
  path::LeaderShipPointLevel GetConfig(int32_t level) const;

  /// Chooses up to `num` of a resource: no more than the study can use, and nothing that falls short of a whole point
  /// of experience.
  void Choose(int32_t resId, int32_t num);
  int32_t Chosen(int32_t resId) const;
  bool HasChoice() const;
  /// The least that is worth more than what is chosen.
  int32_t NextStep(int32_t resId) const;
  Preview Outcome() const;

 private:
  float ScaleOf(int32_t resId) const;
  int64_t ConvertToExp(int32_t resId, int32_t num) const;
  int32_t ConvertFromExp(int32_t resId, int64_t exp) const;
  int64_t ChosenExp() const;

  const path::TLeaderShipPointLevel& _levels;
  std::map<int32_t, int32_t> _chosen;  ///< by goods
};

}  // namespace kx
