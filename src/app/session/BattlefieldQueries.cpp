/*
 * Answers questions about battlefields from the config tables, and counts per role how often the
 * pointing finger was shown. While the tables aren't loaded, and for rows they lack, the lookups
 * give null, which the methods turn into 0, false or a default. The role and its battle come from
 * `GameLobbyManager::EnterBattleData`.
 */
#include "app/session/BattlefieldQueries.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/enum_name.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/client.hpp"
#include "config/combat.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

// The position is the number that `GetOfficerCountry` casts, from 0 for China, so a new country
// belongs at the end.
enum class CountryEnum { China, Usa, France, Italy, UK, Germany, Japan, Soviet, Poland };

constexpr int32_t FINGER_TIMES = 3;  ///< where the tables don't say
const Preference<int32_t> fingeTime{"fingeTime_{0}"};

/// A row of a table; null where there is none.
template <class Table, class Key>
auto Find(const Key& key) -> decltype(std::declval<const Table&>().Get(key)) {
  return ResourceLoader::HasConfigSets() ? ResourceLoader::ConfigSets().GetConfig<Table>().Get(key) : nullptr;
}

int32_t KindForNewcomers(int32_t battlefield) {
  const auto* row = Find<path::TBattlefield>(battlefield);
  return row ? row->missiongoalisOpen : 0;
}

// Counted under the role's id, so two roles on one device see the finger independently.
Preference<int32_t> OwnFingeTime() { return fingeTime.For(GameLobbyManager::EnterBattleData.roleId); }

}  // namespace

int32_t BattlefieldQueries::CurrentBattlefield() { return GameLobbyManager::EnterBattleData.battleId; }

int32_t BattlefieldQueries::EnterBattleType(int32_t battlefield) {
  if (!ResourceLoader::HasConfigSets()) return 0;
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldLegacy>().battlefieldMap.Find(battlefield);
  // 0 is neither of the member types, so an unknown battlefield is neither personal nor a gang's.
  return row ? row->memberType : 0;
}

bool BattlefieldQueries::IsNewbieBattlefield(int32_t battlefield) { return KindForNewcomers(battlefield) == 1; }
bool BattlefieldQueries::IsNewbieBattlefield2(int32_t battlefield) { return KindForNewcomers(battlefield) == 2; }

bool BattlefieldQueries::IsNewBieCannotWinShow(int32_t battlefield) {
  const auto* row = Find<path::TInitGConfig>(battlefield);
  return row && row->eNPCStrengthShow == 1;
}

std::pair<float, float> BattlefieldQueries::GetNewBieCannotWinShowPercent(int32_t battlefield) {
  if (!IsNewBieCannotWinShow(battlefield)) return {1, 1};
  // The row is there, since `IsNewBieCannotWinShow` has just found it. "0.5|0.8" gives {0.5, 0.8},
  // and "0.5" alone {0.5, 1}.
  const auto bounds = Split(Find<path::TInitGConfig>(battlefield)->eNPCStrengthNum.Stored(), "|");
  return {ParseOr(bounds[0], 0.0f), bounds.size() > 1 ? ParseOr(bounds[1], 0.0f) : 1};
}

const path::RecommendTroops* BattlefieldQueries::GetNewBieRecommondTroops(int32_t battlefield, int32_t buildingId,
                                                                          int32_t buildLevel) {
  if (!ResourceLoader::HasConfigSets()) return nullptr;
  for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TRecommendTroops>()) {
    if (row.battlefieldId == battlefield && row.buildingId == buildingId && row.level == buildLevel) return &row;
  }
  return nullptr;
}

bool BattlefieldQueries::IsCureentShowMissionFinge(int32_t battlefield) {
  const auto* row = Find<path::TBattlefield>(battlefield);
  return row && row->missionGuide == 1 && !IsCurUserFinishedFinge() && !LobbyGuideManager::CanSituationGuide();
}

bool BattlefieldQueries::IsCurUserFinishedFinge() {
  const auto* times = Find<path::TClientConfig>("eShowMissionGuideHandTimes");
  // Without the row the limit is 3, so the finger is finished after the third time. A value that
  // is no number makes it 0, and then the finger never shows.
  return OwnFingeTime() >= (times ? ParseOr(times->value.Stored(), 0) : FINGER_TIMES);
}

void BattlefieldQueries::AddCureentUserFingeTime() { OwnFingeTime() = OwnFingeTime() + 1; }

std::string BattlefieldQueries::GetOfficerCountry(const std::string& country) {
  const auto number = TryParse<int32_t>(country);
  // "1" becomes Usa and so "country_usa"; a text that doesn't parse as a number is returned
  // unchanged.
  return number ? "country_" + ToLower(EnumName(static_cast<CountryEnum>(*number))) : country;
}

}  // namespace kx
