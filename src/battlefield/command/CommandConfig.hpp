#pragma once

#include "app/kx.hpp"
#include "battlefield/command/CommandSet.hpp"

namespace kx {

/// Reads from the tables which commands an object has in a state.
struct CommandConfig {
  // The commands that code knows by their ids, beside those of `ExecuteListBean`.
  static constexpr int32_t TROOPS_IN_HOUSE = 4, CAPTURE = 10;

  /// Their ids; null for an unknown army type.
  static const List<int32_t>* GetStateCommands(int32_t armyType, int32_t state);
  static bool HasMapObjCommands(int32_t armyType, int32_t state);
  static bool ContainsMapObjCommands(int32_t armyType, int32_t state, int32_t commandId);
  static CommandSet GetMapObjCommands(int32_t armyType, int32_t state);
  /// Those for any single pick, whoever's it is; each decides by its `CanRun`.
  static CommandSet GetCommonCommands();
  static bool MatchState(int32_t state, int32_t bitPos);
};

}  // namespace kx
