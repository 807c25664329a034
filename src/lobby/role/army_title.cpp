/*
 * Fills a localized pattern with the army's number and the descriptions of its type and grade; a
 * grade that the table lacks only leaves its part blank.
 */
#include "lobby/role/army_title.hpp"

#include "base/format.hpp"
#include "config/ConfigSets.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

std::string ArmyTitle(int32_t number, int32_t armyType, int32_t armyGrade) {
  const auto* type = ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyType>().Get(armyType);
  const auto* grade = ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyGrade>().Get(armyGrade);
  if (!type) return {};
  return Format(Localization::Get("ARMY_INFO_FORMAT2"), number, type->desc.Get(), grade ? grade->desc.Get() : "");
}

}  // namespace kx
