#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace kx::path {
struct RecommendTroops;
}

namespace kx {

/// Who fights on a battlefield: single players, or alliances.
enum class BattleMemberType { ROLE = 1, GANG = 2 };

/// Questions about a battlefield, by its id in the tables; without one about that of the role's battle. A battlefield
/// that the tables don't know answers no to all of them.
struct BattlefieldQueries {
  /// That of the battle which the role enters or is in; 0 for none.
  static int32_t CurrentBattlefield();

  /// A `BattleMemberType`.
  static int32_t EnterBattleType(int32_t battlefield = CurrentBattlefield());
  static bool IsInPersonalBattle() { return EnterBattleType() == 1; }
  static bool IsInGangBattle() { return EnterBattleType() == 2; }

  // For newcomers.
  static bool IsNewbieBattlefield(int32_t battlefield = CurrentBattlefield());
  static bool IsNewbieBattlefield2(int32_t battlefield = CurrentBattlefield());  ///< a second kind, which is soon over
  static bool IsFastBattlefield(int32_t id = CurrentBattlefield()) { return IsNewbieBattlefield2(id); }
  /// Whether newcomers are warned of battles that they can't win, and how strong the other side is then, as parts of
  /// their own strength.
  static bool IsNewBieCannotWinShow(int32_t battlefield = CurrentBattlefield());
  static std::pair<float, float> GetNewBieCannotWinShowPercent(int32_t battlefield = CurrentBattlefield());
  /// What to attack a building with; null when nothing is recommended.
  static const path::RecommendTroops* GetNewBieRecommondTroops(int32_t battlefield, int32_t buildingId,
                                                               int32_t buildLevel);

  // The finger that points at what a mission wants. Each role sees it a few times.
  static bool IsCureentShowMissionFinge(int32_t battlefield = CurrentBattlefield());
  static bool IsCurUserFinishedFinge();
  static void AddCureentUserFingeTime();

  /// The sprite of an officer's country, which is told by its number: "country_usa". Other texts stay as they are.
  static std::string GetOfficerCountry(const std::string& country);
};

}  // namespace kx
