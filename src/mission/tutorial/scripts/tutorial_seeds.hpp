#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/client.hpp"

/// What a new tutorial begins with. All of it is made from assets/builtin/tutorial.json.
namespace kx::tutorial {

/// What belongs to an object besides its record. `scriptId` and `missionID` are places counted from 1; 0 means none.
struct ItemData {
  int32_t scriptId = 0;   ///< in `Seeds::scriptOption`
  int32_t missionID = 0;  ///< in `Seeds::missionOption`: the mission that puts it on the map
  int32_t num = 0;
  int32_t npcType = 0;  ///< of an owner below 10000: 0 for the player, 2 for the enemy
};

/// By object, as it is saved.
struct ScriptTable {
  List<MapObjId> keys;
  List<ItemData> values;
};

struct Seeds {
  /// Throws when the file is missing or faulty. The tables have to be loaded.
  static Seeds Load();

  List<client::protocol::EnterAttr> world;
  List<client::protocol::EnterAttr> missionAttrs;  ///< those of missions, and patterns for troops to be formed
  std::vector<std::string> scriptOption;
  std::vector<int32_t> missionOption;
  ScriptTable data;
};

/// The first record of a message's handler, in the form of its save; none for a handler that needs none.
std::optional<Octets> LoadFromResource(int32_t pid);

}  // namespace kx::tutorial
