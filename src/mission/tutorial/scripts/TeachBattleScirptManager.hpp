#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/actors/ActorKey.hpp"
#include "mission/tutorial/scripts/tutorial_seeds.hpp"

namespace kx {

enum class ScriptType { BhAttack, BhIdle, BhMove, BhDie, BhStartNextMission, BhChangeRelationShip, BhAddActors };

/// One step of a script: "BhMove(2168,2772)".
struct ScriptCommand {
  /// The steps between the semicolons. One that can't be read is left out, with a warning.
  static std::vector<ScriptCommand> ParseAll(std::string_view script);

  ScriptType type;
  std::vector<std::string> arguments;
};

/// Runs the scripts of the tutorial's objects; assets/builtin/tutorial.json lists their commands. A script runs once,
/// also across saves, unless it ends with an attack: that one begins anew whenever objects are added.
class TeachBattleScirptManager : public SceneSingleton<TeachBattleScirptManager> {
  COMPONENT_CLASS(TeachBattleScirptManager);

 public:
  /// Binds the scripts of the objects that are in the world now.
  void UpdateScript();
  /// Starts the bound scripts, also those that are bound later.
  void StartRunScript() { Run(StartWaitingScripts()); }
  /// Runs these commands for an object, each when the one before has had its effect.
  Task RunningScript(MapObjId id, std::vector<ScriptCommand> commands);

  /// The objects that a mission puts on the map.
  std::vector<MapObjId> ObjectsOf(int32_t missionId) const;
  void SaveScriptData();

 private:
  void Wake() override;
  Task StartWaitingScripts();
  static void DoCmd(const MapObjId& id, const ScriptCommand& command);
  static Task WaitForEffect(MapObjId id, ScriptType type);

  std::vector<std::string> _sciriptOption;
  std::vector<int32_t> _missionIds;
  tutorial::ScriptTable _data;
  OrderedMap<ActorKey, std::string> _roleScripts;  ///< that are bound and haven't ended
  OrderedSet<ActorKey> _runScripts, _finishScript;
};

}  // namespace kx
