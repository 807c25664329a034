/*
 * Drives map objects by short command texts. Wake loads the table that links objects to scripts,
 * UpdateScript binds the scripts of objects present in the world, and StartWaitingScripts looks
 * once a second for bound ones that can start. RunningScript then alternates between DoCmd, which
 * gives the order, and WaitForEffect. An object's progress lies in `_roleScripts`, `_runScripts`
 * and `_finishScript`, and SaveScriptData carries the finished ones over into the table.
 */
#include "mission/tutorial/scripts/TeachBattleScirptManager.hpp"

#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "mission/tutorial/small_handlers.hpp"

namespace kx {
namespace {

// The order must match ScriptType, because ParseAll casts the position in this list to the enum.
constexpr std::string_view SCRIPT_TYPE_NAMES[] = {
    "BhAttack", "BhIdle", "BhMove", "BhDie", "BhStartNextMission", "BhChangeRelationShip", "BhAddActors"};

MoveToEnterHandle& ScriptedWorld() { return *TeachBattleManager::GetTeachBattleProtocol<MoveToEnterHandle>(); }

// Empty unless there are exactly two readable numbers; DoCmd then gives no order for the attack or
// move.
std::optional<Vector2D> TryVector2ByString(const std::vector<std::string>& numbers) {
  if (numbers.size() != 2) return {};
  const auto x = TryParse<float>(numbers[0]), y = TryParse<float>(numbers[1]);
  return x && y ? std::optional(Vector2D{*x, *y}) : std::nullopt;
}

/// Counted from 1; null outside the list.
template <class T>
const T* Numbered(const std::vector<T>& list, int32_t number) {
  return number >= 1 && number <= std::ssize(list) ? &list[number - 1] : nullptr;
}

}  // namespace

std::vector<ScriptCommand> ScriptCommand::ParseAll(std::string_view script) {
  std::vector<ScriptCommand> commands;
  for (const std::string& text : SplitFilled(script, ";")) {
    // Without an opening bracket both searches give npos, so a bare "BhIdle" is left out with a
    // warning, while "BhIdle()" is read.
    const size_t open = text.find('('), close = text.find(')', open);
    const auto* name = std::ranges::find(SCRIPT_TYPE_NAMES, Trim(std::string_view(text).substr(0, open)));
    if (close == std::string::npos || name == std::end(SCRIPT_TYPE_NAMES)) {
      Log::Warning("can't find script type:{}", text);
      continue;
    }
    commands.push_back(
        {static_cast<ScriptType>(name - SCRIPT_TYPE_NAMES), Split(text.substr(open + 1, close - open - 1), ",")});
  }
  return commands;
}

COMPONENT(TeachBattleScirptManager) {}

void TeachBattleScirptManager::Wake() {
  tutorial::Seeds seeds = tutorial::Seeds::Load();
  _sciriptOption = std::move(seeds.scriptOption);
  _missionIds = std::move(seeds.missionOption);
  // Only the table comes from the save. Its numbers are positions in the two lists above, so
  // reordering the scripts or missions in tutorial.json changes what an existing save refers to.
  _data = tutorial::ReadScriptSave().value_or(seeds.data);
}

std::vector<MapObjId> TeachBattleScirptManager::ObjectsOf(int32_t missionId) const {
  std::vector<MapObjId> ids;
  for (size_t i = 0; i < _data.keys.Size(); ++i) {
    // `missionID` is a position counted from 1, not the mission's own number: with `_missionIds`
    // {3, 7}, a row holding 2 belongs to mission 7. Objects of the initial world hold 0 and belong
    // to none.
    const int32_t* mission = Numbered(_missionIds, _data.values[i].missionID);
    if (mission && *mission == missionId) ids.push_back(_data.keys[i]);
  }
  return ids;
}

void TeachBattleScirptManager::SaveScriptData() {
  for (size_t i = 0; i < _data.keys.Size(); ++i) {
    // Number 0 stands for no script, so UpdateScript won't bind this one after the next load.
    if (_finishScript.Contains(_data.keys[i])) _data.values[i].scriptId = 0;
  }
  tutorial::WriteScriptSave(_data);
}

void TeachBattleScirptManager::UpdateScript() {
  for (size_t i = 0; i < _data.keys.Size(); ++i) {
    const MapObjId& id = _data.keys[i];
    const std::string* script = Numbered(_sciriptOption, _data.values[i].scriptId);
    // Binding again while a script runs does no harm to its progress: the id is still in
    // `_runScripts`, so no second run starts.
    if (script && ScriptedWorld().GetAttrByID(id) && !_finishScript.Contains(id)) _roleScripts.Set(id, *script);
  }
}

/// A script waits until its object has an actor, which alone can follow orders.
Task TeachBattleScirptManager::StartWaitingScripts() {
  while (true) {
    // The ids are copied first, because a script with a single command ends without waiting and
    // erases its entry in `_roleScripts`.
    std::vector<MapObjId> waiting;
    for (const auto& [id, script] : _roleScripts) waiting.push_back(id);
    for (const MapObjId& id : waiting) {
      // An object that died before it had an actor counts as ready, so that commands waiting
      // behind its death still get their turn.
      const bool isReady = ActorManager::Instance()->TryGetActor(id) || ScriptedWorld().CheckIsDead(id);
      if (isReady && _runScripts.Add(id)) Run(RunningScript(id, ScriptCommand::ParseAll(_roleScripts.At(id))));
    }
    co_await Seconds(1);
  }
}

/// The script ends with its last command, without waiting for the effect.
Task TeachBattleScirptManager::RunningScript(MapObjId id, std::vector<ScriptCommand> commands) {
  for (const ScriptCommand& command : commands) {
    Guard("a script of the tutorial", [&] { DoCmd(id, command); });
    if (&command == &commands.back()) break;
    // A BhIdle before the last command stops here and leaves the id in `_runScripts`, so the
    // commands after it don't run and the script isn't started again by the loop.
    if (command.type == ScriptType::BhIdle) co_return;
    co_await WaitForEffect(id, command.type);
  }
  _runScripts.Remove(id);
  _roleScripts.Remove(id);
  // Leaving out scripts that end with an attack is what lets UpdateScript bind them anew. The test
  // for an empty list must come first, as back() needs an element.
  if (commands.empty() || commands.back().type != ScriptType::BhAttack) _finishScript.Add(id);
}

void TeachBattleScirptManager::DoCmd(const MapObjId& id, const ScriptCommand& command) {
  const std::vector<std::string>& arguments = command.arguments;
  switch (command.type) {
    case ScriptType::BhAttack:
      if (const auto place = TryVector2ByString(arguments)) {
        SocketWorker::Send<client::protocol::AttackToReq>({id, AttackToReqHandle::SCRIPTED, *place});
      }
      return;
    case ScriptType::BhMove:
      if (const auto place = TryVector2ByString(arguments)) ScriptedWorld().OrderMove(id, *place);
      return;
    case ScriptType::BhStartNextMission:
      return TeachBattleManager::GetTeachBattleProtocol<LogicSynMissionDataReqHandle>()->RunNextMission(
          Parse(arguments.at(0)), arguments.size() > 1 ? Parse(arguments[1]) : LogicSynMissionDataReqHandle::ALL_OF_IT);
    case ScriptType::BhChangeRelationShip:
      return ScriptedWorld().ChangeRelationShip(id, Parse<int64_t>(arguments.at(0)));
    case ScriptType::BhAddActors:
      return ScriptedWorld().UpdateMissionActor(Parse(arguments.at(0)));
    case ScriptType::BhIdle:
    // These two give no order; they matter only in how RunningScript and WaitForEffect treat them.
    case ScriptType::BhDie:
      return;
  }
}

// The id is taken by value and so lives in the coroutine's frame, where the conditions below can
// refer to it throughout the wait.
Task TeachBattleScirptManager::WaitForEffect(MapObjId id, ScriptType type) {
  constexpr float CAPTURE_SECONDS = 3;
  co_await Seconds(type == ScriptType::BhChangeRelationShip ? CAPTURE_SECONDS : 0);
  if (type == ScriptType::BhAttack || type == ScriptType::BhMove) {
    // Death ends the wait too, since a dead object would never arrive. For an attack, arriving is
    // enough; the fight needn't be over.
    co_await Until([&] { return ScriptedWorld().CheckRoleIsInPos(id) || ScriptedWorld().CheckIsDead(id); });
  } else if (type == ScriptType::BhDie) {
    co_await Until([&] { return ScriptedWorld().CheckIsDead(id); });
  }
}

}  // namespace kx
