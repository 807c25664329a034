/*
 * Shows a weapon's six assessments as coloured letters, pairing grades and labels by index.
 */
#include "battlefield/detail/TroopGrades.hpp"

#include "config/combat.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(TroopGrades) { Bind<&Self::_abilityLabels>(type); }

void TroopGrades::RefreshTroopAbilityStatePart(const WeaponInfoBean& weapon) {
  constexpr std::array LETTERS = {"-", "D", "C", "B", "A", "S"};
  // This order must be that of the labels in the template.
  const std::array grades = {weapon.assessAtkAir,  weapon.assessAtkArmy, weapon.assessAtkNavy,
                             weapon.assessDefence, weapon.assessSpeed,   weapon.assessHp};
  for (size_t i = 0; i < std::min(grades.size(), _abilityLabels.size()); ++i) {
    // The grade is an index into LETTERS, so 7 becomes 5, "S", and -1 becomes 0, "-".
    const int32_t grade = std::clamp<int32_t>(grades[i], 0, LETTERS.size() - 1);
    _abilityLabels[i]->SetText(LETTERS[grade]);
    _abilityLabels[i]->SetColor(UIManager::GetQualityColorRGB(grade));
  }
}

}  // namespace kx
