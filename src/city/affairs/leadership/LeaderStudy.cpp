/*
 * Turns chosen amounts of goods into experience and back, and plays that experience through the
 * level table. Choose caps each new choice by what the other choices leave open, and Outcome reads
 * the sum of the choices for the preview.
 */
#include "city/affairs/leadership/LeaderStudy.hpp"

#include <algorithm>
#include <cmath>

#include "city/construction/building_texts.hpp"
#include "config/kinds.hpp"

namespace kx {

static constexpr float LEAST_SCALE = 0.001f;

int32_t LeaderStudy::MaxImproveLevel() const {
  return static_cast<int32_t>(std::distance(_levels.begin(), _levels.end())) - 1;
}

path::LeaderShipPointLevel LeaderStudy::GetConfig(int32_t level) const {
  const auto* row = _levels.Get(level);
  return row ? *row : path::LeaderShipPointLevel{level};
}

// The old choice of this resource goes first, so `missing` counts the experience held and the
// other choices but not the one being replaced. Once the study is complete the loop adds nothing,
// and nothing is chosen.
void LeaderStudy::Choose(int32_t resId, int32_t num) {
  _chosen.erase(resId);
  int64_t missing = -(state.exp + ChosenExp());
  for (int32_t level = state.studyLeader; level < MaxImproveLevel(); ++level) missing += GetConfig(level).exp;
  const int64_t worth = std::min(ConvertToExp(resId, num), missing);
  if (worth > 0) _chosen[resId] = std::min(ConvertFromExp(resId, worth), num);
}

int32_t LeaderStudy::Chosen(int32_t resId) const { return _chosen.contains(resId) ? _chosen.at(resId) : 0; }

bool LeaderStudy::HasChoice() const { return !_chosen.empty(); }

int32_t LeaderStudy::NextStep(int32_t resId) const {
  // With a scale of 0.25 and 4 chosen, worth 1 point, the next step is 2 / 0.25 = 8. The check
  // keeps a scale of 0 out of the division.
  return ScaleOf(resId) > 0 ? ConvertFromExp(resId, ConvertToExp(resId, Chosen(resId)) + 1) : 0;
}

LeaderStudy::Preview LeaderStudy::Outcome() const {
  int32_t level = state.studyLeader;
  int64_t exp = state.exp + ChosenExp();
  // Stops one level below the highest. With a highest level of 10, level 8 costing 100 and level 9
  // costing 200, 300 points from level 8 give level 9 with 200 of 200.
  for (; level + 1 < MaxImproveLevel() && exp >= GetConfig(level).exp; ++level) exp -= GetConfig(level).exp;
  return {level, static_cast<int32_t>(std::clamp<int64_t>(exp, 0, std::max(0, GetConfig(level).exp)))};
}

/// 0 for what is worth nothing.
float LeaderStudy::ScaleOf(int32_t resId) const {
  const float scale = resId == Good::MONEY    ? state.fortuneScale
                      : resId == Good::STEEL  ? state.steelScale
                      : resId == Good::RUBBER ? state.rubberScale
                      : resId == Good::OIL    ? state.oilScale
                                              : 0;
  return scale >= LEAST_SCALE ? scale : 0;
}

int64_t LeaderStudy::ConvertToExp(int32_t resId, int32_t num) const {
  return ToInt(static_cast<float>(num) * ScaleOf(resId));
}

/// Rounds up, but a scale that is all but whole divides evenly.
int32_t LeaderStudy::ConvertFromExp(int32_t resId, int64_t exp) const {
  const float scale = ScaleOf(resId);
  const int32_t whole = ToInt(scale);
  // At a scale of 2, 6 points take 3 units by whole division; 7 points go on to the ceiling and
  // take 4.
  if (whole > 0 && scale - static_cast<float>(whole) < LEAST_SCALE && exp % whole == 0) {
    return static_cast<int32_t>(exp / whole);
  }
  return ToInt(std::ceil(static_cast<float>(exp) / scale));
}

int64_t LeaderStudy::ChosenExp() const {
  int64_t exp = 0;
  for (const auto& [resId, num] : _chosen) exp += ConvertToExp(resId, num);
  return exp;
}

}  // namespace kx
