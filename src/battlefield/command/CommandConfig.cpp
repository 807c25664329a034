/*
 * Turns an army type and a state into rows of the command table: the state chooses one of five
 * lists of ids, and each id is then looked up.
 */
#include "battlefield/command/CommandConfig.hpp"

#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "protocol/common.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

bool CommandConfig::MatchState(int32_t state, int32_t bitPos) { return MapObjState::Has(state, bitPos); }

const List<int32_t>* CommandConfig::GetStateCommands(int32_t armyType, int32_t state) {
  const path::CombatArmyType* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(armyType);
  if (!kind) return nullptr;
  // The first match wins: an object that is both Executing and in SpecialBehavior2 gets
  // cmdExecuting1.
  if (MatchState(state, MapObjState::Executing)) return &kind->cmdExecuting1;
  if (MatchState(state, MapObjState::Executing2)) return &kind->cmdExecuting2;
  if (MatchState(state, MapObjState::SpecialBehavior2)) return &kind->cmdState2;
  if (MatchState(state, MapObjState::SpecialBehavior1)) return &kind->cmdState1;
  return &kind->cmdNormal;
}

bool CommandConfig::HasMapObjCommands(int32_t armyType, int32_t state) {
  const auto* ids = GetStateCommands(armyType, state);
  return ids && !ids->IsEmpty();
}

bool CommandConfig::ContainsMapObjCommands(int32_t armyType, int32_t state, int32_t commandId) {
  const auto* ids = GetStateCommands(armyType, state);
  return ids && ids->Contains(commandId);
}

CommandSet CommandConfig::GetMapObjCommands(int32_t armyType, int32_t state) {
  CommandSet set;
  const auto* ids = GetStateCommands(armyType, state);
  if (!ids) return set;
  for (const int32_t id : *ids) {
    const CommandType* row = ResourceLoader::ConfigSets()._configCommands.Get(id);
    // Ids without a row are skipped, so the set can be empty although HasMapObjCommands, which
    // counts ids, is true.
    if (!row) continue;
    // This one is kept apart from the buttons; SetRunningCommand starts it whenever no chosen
    // command runs.
    if (row->script.Stored() == "CmdDragPath") {
      set._autoRunCommand = row;
    } else {
      set._commands.push_back(row);
    }
  }
  return set;
}

CommandSet CommandConfig::GetCommonCommands() {
  CommandSet set;
  // The order here matters only between rows of equal `order`, since CommandManager sorts them
  // afterwards.
  for (const int32_t id : {78, 79, 80, 81, 86, 87, 88, 89, TROOPS_IN_HOUSE, CAPTURE}) {
    if (const CommandType* row = ResourceLoader::ConfigSets()._configCommands.Get(id)) set._commands.push_back(row);
  }
  return set;
}

}  // namespace kx
