/*
 * Holds the lookups and rules that the achievement list and its rows share: finding table rows,
 * deciding whether a reward can be claimed, and ordering the states for display. Both the order
 * and the claim button rest on CanClaim, so they agree.
 */
#include "lobby/achievements/achievement_rules.hpp"

#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

const path::LobbyAchievement* AchievementRow(int32_t id) {
  return ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievement>().Get(id);
}

const path::LobbyAchievementSteps* AchievementStep(int32_t id, int32_t step) {
  return ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementSteps>().Get(id, step);
}

bool CanClaim(const AchievementState& state) {
  const auto* step = AchievementStep(state.achievementId, state.step);
  // A step missing from the table can't be claimed; progress equal to the goal is enough.
  return !state.isFinished && step && state.progress >= step->Goal();
}

List<AchievementState> InOrderOfDisplay(const Map<int32_t, AchievementState>& states) {
  List<AchievementState> shown;
  for (const auto& [id, state] : states) {
    if (!AchievementRow(state.achievementId)) continue;
    // A finished achievement stays even if its step has no row.
    if (state.isFinished || AchievementStep(state.achievementId, state.step)) shown.Add(state);
  }
  std::ranges::stable_sort(shown, {}, [](const AchievementState& state) {
    // False sorts before true: claimable gives (false, false), under way (false, true), finished
    // (true, true).
    return std::tuple(state.isFinished, !CanClaim(state), state.achievementId);
  });
  return shown;
}

std::string DesignationText(const path::LobbyAchievementMetal& medal, std::string_view key) {
  const auto* title = ResourceLoader::ConfigSets().GetConfig<path::TArmyDesignation>().Get(medal.designationId);
  return title ? Format(Localization::Get(key), title->name.Get()) : "";
}

}  // namespace kx
