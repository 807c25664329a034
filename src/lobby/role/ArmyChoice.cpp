/*
 * Lets the player put together an army's name from a number, a branch and a grade. Waking reads
 * both tables into selectors, Show or the arrow buttons change what is chosen, and Refresh writes
 * the texts. Show has to come after waking, because it looks ids up in the rows read there.
 */
#include "lobby/role/ArmyChoice.hpp"

#include <algorithm>

#include "base/format.hpp"
#include "base/numbers.hpp"
#include "config/role.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(ArmyChoice) {
  Bind<&Self::_numInput, &Self::_typeLabel, &Self::_gradeLabel, &Self::_name, &Self::AddArmyType, &Self::ReduceArmyType,
       &Self::AddArmyGrade, &Self::ReduceArmyGrade, &Self::Refresh>(type);
}

template <class Table>
void ArmyChoice::Selector::Read(const Table& table) {
  // Appends, so a second call would list the rows twice.
  for (const auto& row : table) _options.push_back({row.id, row.desc.Get()});
}

void ArmyChoice::Selector::Choose(int32_t id) {
  const auto found = std::ranges::find(_options, id, &Option::id);
  _chosen = found == _options.end() ? 0 : static_cast<size_t>(found - _options.begin());
}

void ArmyChoice::Selector::Turn(int step) {
  const size_t count = _options.size();
  // Adding count first keeps a step back from falling below zero: with 5 rows, row 0 and step -1
  // give 4, while row 4 and step 1 give 0. An empty table is left alone, as the remainder by 0 is
  // undefined.
  if (count > 0) _chosen = (_chosen + count + static_cast<size_t>(step)) % count;
}

void ArmyChoice::Wake() {
  _types.Read(ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyType>());
  _grades.Read(ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyGrade>());
  Refresh();
}

void ArmyChoice::Show(int32_t number, int32_t armyType, int32_t armyGrade) {
  _numInput->SetText(std::to_string(number));
  _types.Choose(armyType);
  _grades.Choose(armyGrade);
  Refresh();
}

void ArmyChoice::Turn(Selector& selector, int step) {
  selector.Turn(step);
  Refresh();
}

// Text that is no number counts as 0.
int32_t ArmyChoice::Number() const { return ParseOr<int32_t>(_numInput->Text(), 0); }

void ArmyChoice::Refresh() {
  _typeLabel->SetText(TypeText());
  _gradeLabel->SetText(GradeText());
  _name->SetText(NameOf(Number(), TypeText(), GradeText()));
}

std::string ArmyChoice::NameOf(int32_t number, const std::string& type, const std::string& grade) {
  return Format(Localization::Get("ARMY_INFO_FORMAT"), number, type, grade);
}

}  // namespace kx
