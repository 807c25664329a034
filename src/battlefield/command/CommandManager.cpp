/*
 * Decides which commands the selection is offered, shows them in the bar and runs one at a time. A
 * change of selection leads to UpdateCommandsBar, which gathers rows from CommandConfig, drops
 * those that can't run and sorts the rest. A press goes through InvokeCmd, which notes the
 * executors, may move the camera first, and ends in SetRunningCommand. While a chosen command
 * runs, _monitingSelection is false and the bar is only marked stale; StopCurrentCommand then
 * brings it up to date. LoadCommands has to come first, because everything else finds commands by
 * their id.
 */
#include "battlefield/command/CommandManager.hpp"

#include "app/device/AudioManager.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/Cheater.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandConfig.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/bar/PanelCommands.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/quick.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/PolicyCaster.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using ls::protocol::army::CancelProcessRes;
using ls::protocol::army::RepairRes;
using Rows = std::vector<const CommandType*>;

bool Holds(const Rows& rows, const CommandType* row) { return std::ranges::find(rows, row) != rows.end(); }

/// Buildings change their kind under the same id, when they are rebuilt.
int32_t ArmyTypeNow(const PickInfo& pick) {
  // Out of view there is no actor, and the type noted in the pick has to do.
  const auto actor = pick.FindActor();
  return actor ? actor->ArmyType() : pick._armyType;
}

// Common rows come first, and a row that is in both sets is taken once. Only the object's own set
// can bring an automatic command.
CommandSet CommandsOfOne(int32_t armyType, int32_t state) {
  CommandSet set = CommandConfig::GetCommonCommands();
  const CommandSet own = CommandConfig::GetMapObjCommands(armyType, state);
  for (const CommandType* row : own._commands) {
    if (!Holds(set._commands, row)) set._commands.push_back(row);
  }
  set._autoRunCommand = own._autoRunCommand;
  return set;
}

/// Those that every army type among the picks has, in any of the states that its troops are in.
CommandSet CommandsOfSeveral(const Picks& picks) {
  OrderedMap<int32_t, Rows> byArmyType;
  std::vector<const List<int32_t>*> known;  // hundreds of troops share a few lists
  for (const PickInfo& pick : picks) {
    const int32_t state = pick.StateNow();
    const auto* ids = CommandConfig::GetStateCommands(pick._armyType, state);
    // Lists are compared by address, which works because GetStateCommands points into the table. A
    // list is noted only once a pick under control has it; otherwise a foreign troop with the same
    // list would hide the player's own.
    if (std::ranges::find(known, ids) != known.end() || !CommandManager::UnderControl(pick)) continue;
    known.push_back(ids);
    Rows& rows = byArmyType.GetOrAdd(pick._armyType);
    for (const CommandType* row : CommandConfig::GetMapObjCommands(pick._armyType, state)._commands) {
      if (row->multiSel && !Holds(rows, row)) rows.push_back(row);
    }
  }
  if (byArmyType.IsEmpty()) return {};
  Rows common = byArmyType.begin()->second;
  // Within a type the states were united, between types only the shared rows stay. If one type has
  // A and B when idle and C when executing, and another has B and C, then B and C remain.
  for (const auto& entry : byArmyType) {
    std::erase_if(common, [&](const CommandType* row) { return !Holds(entry.second, row); });
  }
  return {common};
}

/// The table is downloaded, and must not be able to make just any component.
Ref<ICommand> MakeCommand(Object& holder, const std::string& key) {
  const engine::Type* type = key.starts_with("Cmd") ? engine::Type::Find(key) : nullptr;
  const Ref<Component> made = type ? holder.Add(*type) : nullptr;
  // An unknown key and a component that is no ICommand both end as null here, which LoadCommands
  // logs.
  auto* command = dynamic_cast<ICommand*>(made.Get());
  return command ? Ref<ICommand>(*made, command) : nullptr;
}

// Filter for the teaching battle: moving, attacking and capturing are withheld while isOccypying
// is set, the three ids below are offered throughout, and all others are left out.
bool IsTaughtNow(int32_t commandId) {
  constexpr int32_t CONSTRUCT = 55, FORM_TROOP = 61, FINISH_QUICKLY = 74;
  switch (commandId) {
    case ExecuteListBean::Move:
    case ExecuteListBean::Attack:
    case ExecuteListBean::Capture:
      return !MoveToEnterHandle::isOccypying;
    default:
      return commandId == CONSTRUCT || commandId == FORM_TROOP || commandId == FINISH_QUICKLY;
  }
}

/// What the first unit under the player's command says to an order, or to being selected, which has the id 0.
void PlayAudioEffect(int32_t cmdId) {
  const Picks& picks = Selector::Instance()->Selections();
  const auto speaker = std::ranges::find_if(picks, &CommandManager::UnderControl);
  if (speaker == picks.end()) return;
  const path::AudioEffectCmd* sounds =
      ResourceLoader::ConfigSets().GetConfig<path::TAudioEffectCmdWrap>().Get(speaker->_armyType);
  if (!sounds) return Log::Warning("can't find AudioEffectCmd by armyType:{}", speaker->_armyType);
  const auto clip = SoundOf(*sounds, cmdId);
  if (!clip) return Log::Warning("can't find audio ,armyType:{},id:{}", speaker->_armyType, cmdId);
  AudioManager::Play(*clip);
}

/// A pact or a war changes what may be done with the others' places.
void FollowDiplomacy(DiplomacyManager&) { CommandManager::Instance()->UpdateCommandsBar(false); }

}  // namespace

COMPONENT(CommandManager) {}

void CommandManager::Start() {
  // Loaded before the listeners are added, since a change of selection already looks commands up.
  LoadCommands();
  Selector& selector = *Selector::Instance();
  selector.OnSelectionChange.Add(this, &Self::HandleOnSelectionChange);
  selector.OnSelectionStateChange.Add(this, &Self::HandleOnSelectionStateChange);
  selector.OnActorDoubleTap.Add(this, &Self::HandleOnActorDoubleTap);
  DiplomacyManager::Instance()->OnDiplomacyChange.Add(&FollowDiplomacy);
  ListenForRefusals<ls::protocol::common::RequestRes, RepairRes, CancelProcessRes,
                    ls::protocol::quick::QuickProgressRes, ls::protocol::gang::CreateGangCityRes,
                    ls::protocol::gang::CreateGangMiracleRes>();
}

void CommandManager::LoadCommands() {
  const auto holder = Object::Create("cmd");
  // Rows with the same script share one component. A key that failed stays null and is tried again
  // at its next row.
  std::map<std::string, Ref<ICommand>> byKey;
  for (const CommandType& row : ResourceLoader::ConfigSets()._configCommands) {
    const std::string& key = row.script.Stored();
    Ref<ICommand>& command = byKey[key];
    if (!command) command = MakeCommand(*holder, key);
    if (!command) {
      Log::Error("{}: command not found! id {}", key, row.id);
      continue;
    }
    _commands.Add(row.id, command);
    // The first row of a command is kept. If rows 5 and 9 name the same script, both ids run it,
    // but GetCommandType and Resume know it as 5.
    if (const auto [first, isNew] = _mapCmdType.emplace(command.Get(), &row); !isNew) {
      Log::Error("cmd script is repeation, exsit:{},to add:{}", first->second->script.Stored(), key);
    }
  }
}

const CommandType* CommandManager::GetCommandType(const ICommand& ic) const {
  const auto found = _mapCmdType.find(&ic);
  return found == _mapCmdType.end() ? nullptr : found->second;
}

// What is offered.

bool CommandManager::UnderControl(const PickInfo& pi) {
  if (!pi._id) return false;
  const int64_t owner = pi._id->owner;
  // Of the gang's objects only buildings count, while the player's own count whatever they are.
  // Either way the list for the present state must not be empty.
  const bool isOwn = Actor::IsMyId(owner) || (Actor::IsMyGangId(owner) && Actor::IsBuildingTp(pi._armyType));
  return isOwn && CommandConfig::HasMapObjCommands(pi._armyType, pi.StateNow());
}

CommandSet CommandManager::GetCommands(int32_t armyType, int32_t state) const {
  return FilterAndSort(CommandsOfOne(armyType, state));
}

CommandSet CommandManager::GetCurrentCommandsSorted() const {
  const Picks& picks = Selector::Instance()->Selections();
  // An empty selection goes this way too and yields an empty set, so exactly one pick is left
  // below.
  if (picks.size() != 1) return FilterAndSort(CommandsOfSeveral(picks));
  const PickInfo& pick = picks.front();
  if (!UnderControl(pick)) return FilterAndSort(CommandConfig::GetCommonCommands());
  CommandSet set = GetCommands(ArmyTypeNow(pick), pick.StateNow());
  // Hides what was already ordered for this object and is still unanswered. At finds every id,
  // because FilterAndSort has dropped those without a command.
  std::erase_if(set._commands, [this](const CommandType* row) { return AwaitsNewState(*_commands.At(row->id)); });
  return set;
}

CommandSet CommandManager::FilterAndSort(CommandSet set) const {
  std::erase_if(set._commands, [this](const CommandType* row) {
    const Ref<ICommand>* command = _commands.Find(row->id);
    return !command || !(*command)->CanRun();
  });
  // Rows of equal order stay as they were gathered, so for a single object the common ones precede
  // its own.
  std::ranges::stable_sort(set._commands, {}, &CommandType::order);
  return set;
}

void CommandManager::UpdateCommandsBar(bool forceUpdate) {
  // While a chosen command runs, its buttons stay, and the mark tells StopCurrentCommand and
  // InvokeCmd to renew them.
  _isBarStale = !_monitingSelection;
  if (!_monitingSelection) return;
  CommandSet offered = GetCurrentCommandsSorted();
  if (GameLobbyManager::IsTeachBattle) {
    std::erase_if(offered._commands, [](const CommandType* row) { return !IsTaughtNow(row->id); });
  }
  // An equal offer leaves the running automatic command alone and only shows the panel again,
  // which may have been hidden.
  if (offered == _currentCommands && !forceUpdate) {
    if (_cmdPanel && !offered._commands.empty()) _cmdPanel->GetObject().SetActive(true);
    return;
  }
  // Stored before SetRunningCommand, which takes the automatic command from it.
  _currentCommands = std::move(offered);
  ShowBar();
  SetRunningCommand(COMMAND_ID_NONE);
}

void CommandManager::ShowBar() {
  if (!_cmdPanel) {
    const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorBottom, "Panels", "panelCommands");
    root->name = "panelCommands(Clone)";  // guides look for it
    root->SetPosition(root->Position() + Vec3{0, SystemInfoConfig::GetiPhoneXHomeSize().y, 0});
    _cmdPanel = root->Get<PanelCommands>();
  }
  // Cleared for all commands, also those no longer offered, before Reset gets the new rows.
  for (const auto& [id, command] : _commands) command->Cmd = nullptr;
  _cmdPanel->GetObject().SetActive(!_currentCommands._commands.empty());
  if (!_currentCommands._commands.empty()) _cmdPanel->Reset(_currentCommands._commands);
}

// Running.

void CommandManager::InvokeCmd(int32_t commandId) {
  if (_isBarStale) {  // the running command has kept the buttons of a former selection, which may be gone
    // Stopping renews the bar, so the next line can ask whether the pressed command is still
    // offered.
    StopCurrentCommand();
    if (std::ranges::count(_currentCommands._commands, commandId, &CommandType::id) == 0) return;
  }
  _CurrentExecutor.clear();
  for (const PickInfo& pick : Selector::Instance()->Selections()) {
    // Only an object's own list counts, so a common command that isn't in it runs without
    // executors.
    if (UnderControl(pick) && CommandConfig::ContainsMapObjCommands(ArmyTypeNow(pick), pick.StateNow(), commandId)) {
      _CurrentExecutor.push_back(pick);
    }
  }
  if (!GoesThereFirst(commandId)) SetRunningCommand(commandId);
}

/// The player may have moved the map since he selected the object.
bool CommandManager::GoesThereFirst(int32_t commandId) {
  // A new order replaces one that still waits for the camera.
  _arrival.Stop();
  const Ref<ICommand>* command = _commands.Find(commandId);
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  const bool isAway = command && (*command)->NeedsView() && pick && pick->_id && !pick->FindActor();
  if (!isAway || PanelInternalAffarisBuild::Instance()) return false;  // that page knows what it has picked
  // RunOnArrival waits only while _monitingSelection is true; with another command still running
  // it would end at once and lose the order.
  if (!_monitingSelection) StopCurrentCommand();
  TerrainCamera::Instance()->LookAtLogicPos(pick->_logicPos);
  _arrival = Run(RunOnArrival(commandId, *pick->_id));
  return true;
}

/// One that doesn't come into view is gone, as the command will tell.
Task CommandManager::RunOnArrival(int32_t commandId, MapObjId id) {
  constexpr double LONGEST = 3;
  const double start = World::Current().GameTime();
  const auto isSelected = [id] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick && pick->_id == id;
  };
  // Selecting something else or starting another command drops the order silently.
  while (isSelected() && _monitingSelection) {
    const bool isThere = ActorManager::Instance()->TryGetActor(id) && !TerrainCamera::Instance()->Gliding();
    // It runs once the actor exists and the camera rests, or after 3 seconds in any case.
    if (isThere || World::Current().GameTime() - start > LONGEST) co_return SetRunningCommand(commandId);
    co_await NextFrame();
  }
}

void CommandManager::SetRunningCommand(int32_t commandId) {
  // The field is emptied before Stop is called, so a call back into the manager from there doesn't
  // stop the same command twice.
  if (const auto previous = std::exchange(_runningCommand, nullptr)) previous->Stop();
  _monitingSelection = !_commands.Find(commandId);
  const CommandType* automatic = _currentCommands._autoRunCommand;
  // If row 12 is automatic, an id that no command has runs 12 and leaves _monitingSelection true,
  // so the bar goes on following the selection. The id of a loaded command runs that one instead
  // and holds the bar.
  _runningCommandId = !_monitingSelection ? commandId : automatic ? automatic->id : COMMAND_ID_NONE;
  if (const Ref<ICommand>* command = _commands.Find(_runningCommandId)) {
    // All fields are set before Run, because a command may finish within it, and NotifyFinished
    // reads and changes them.
    _runningCommand = *command;
    (*command)->Run();
  }
}

// Makes a command current again without calling its Run. It must be one that LoadCommands has
// entered, since its id is taken from there.
void CommandManager::Resume(ICommand& command) {
  if (const auto previous = std::exchange(_runningCommand, nullptr)) previous->Stop();
  _runningCommandId = _mapCmdType.at(&command)->id;
  _runningCommand = _commands.At(_runningCommandId);
  _monitingSelection = false;
}

void CommandManager::EnableCancel(const std::string& info, const std::string& detail) {
  // StopWaiting goes by this flag, which is set even when there is no panel yet.
  isShowCancel = true;
  if (_cmdPanel) _cmdPanel->ShowCancel(info, detail, {this, &Self::StopCurrentCommand});
}

void CommandManager::NotifyFinished(ICommand& command) {
  // A mismatch is only logged, and whatever runs now is stopped all the same. Late callers
  // therefore ask IsCurrent first.
  if (!IsCurrent(command)) Log::Error("Command closed not match command record in manager !");
  // Played before the stop, which resets the id and may change the selection's commands.
  if (_runningCommandId != COMMAND_ID_NONE) PlayAudioEffect(_runningCommandId);
  StopCurrentCommand();
  OnCommandConfirm();
}

void CommandManager::StopCurrentCommand() {
  if (_cmdPanel) _cmdPanel->HideCancel();
  isShowCancel = false;
  // Has to precede the update of the bar, which would only mark itself stale again while
  // _monitingSelection is false.
  SetRunningCommand(COMMAND_ID_NONE);
  Selector::Instance()->SetSelectSortor({});
  if (_isBarStale) UpdateCommandsBar(false);
  OnCommandEnd();
}

void CommandManager::StopWaiting() {
  // Only a command that shows its cancel button is stopped; others go on.
  if (isShowCancel) StopCurrentCommand();
  PolicyCaster::CancelChoice();
}

void CommandManager::CallOffOrder() {
  if (PolicyCaster::IsAwaitingTarget()) return;  // it was about a policy, which can still be enacted elsewhere
  StopCurrentCommand();
  UIManager::ShowErrorMessage(Localization::Get("ORDER_CALLED_OFF"));
}

void CommandManager::DropExecutors(const std::function<bool(const PickInfo&)>& isGone) {
  const bool hasLost = std::erase_if(_CurrentExecutor, isGone) > 0;
  // Stops only when this call removed the last executor, so a command that started without any
  // goes on.
  if (hasLost && _CurrentExecutor.empty() && !_monitingSelection) StopCurrentCommand();
}

// Orders that have no answer of their own.

CommandManager::Activity CommandManager::ActivityOf(const PickInfo& pick) {
  const auto actor = pick.FindActor();
  // The count of processes shows a change that the state alone doesn't: a second process beside
  // the first turns 1 into 2. Out of view it counts as 0.
  return {pick.StateNow(), actor ? actor->Attr().objAttr.curState.processes.Size() : 0};
}

void CommandManager::AwaitNewState(const ICommand& command, const MapObjId& id) {
  constexpr double LONGEST = 5;
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  // For an object no longer selected nothing is noted, as the bar doesn't offer its commands now.
  if (!pick || pick->_id != id) return;
  // Noted at 100 seconds of game time, the order lapses after 105 even if nothing changes.
  _awaited.push_back({&command, id, ActivityOf(*pick), World::Current().GameTime() + LONGEST});
  UpdateCommandsBar(false);
}

bool CommandManager::AwaitsNewState(const ICommand& command) const {
  // Needs an active selection; GetCurrentCommandsSorted asks only when there is exactly one pick.
  const PickInfo& pick = *Selector::Instance()->ActiveSelection();
  return std::ranges::any_of(
      _awaited, [&](const Awaited& order) { return order.command == &command && order.object == pick._id; });
}

void CommandManager::Frame() {
  if (_awaited.empty()) return;
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  const auto isOver = [&](const Awaited& order) {
    const bool isSelected = pick && pick->_id == order.object;
    // An object that isn't selected isn't compared, so its order ends by time alone, unless it is
    // selected again before.
    return World::Current().GameTime() > order.end || (isSelected && ActivityOf(*pick) != order.former);
  };
  if (std::erase_if(_awaited, isOver) > 0) OfferAgain();
}

template <class... Results>
void CommandManager::ListenForRefusals() {
  (SocketWorker::AddProtListener<Results>(this, &Self::OnResult<typename Results::Data>), ...);
}

void CommandManager::StopAwaitingNewState() {
  // The list is emptied first, so that the renewed bar finds nothing awaited and shows the buttons
  // again.
  if (!std::exchange(_awaited, {}).empty()) OfferAgain();
}

/// In the bar, and beside the list of buildings, which has buttons of its own.
void CommandManager::OfferAgain() {
  UpdateCommandsBar(false);
  if (const auto buildings = PanelInternalAffarisBuild::Instance()) buildings->HandleOnCommandConfirm();
}

// Following the selection.

void CommandManager::HandleOnSelectionChange() {
  if (const auto queue = PanelExecuteQueue::Instance()) queue->RefreshUI(true);
  // Comes before the next line, since the panel is made only when a bar is first shown.
  UpdateCommandsBar(false);
  if (_cmdPanel) StandForPicks(_cmdPanel->GetObject(), Selector::Instance()->Selections());
  PlayAudioEffect(COMMAND_ID_NONE);
}

void CommandManager::HandleOnActorDoubleTap(const Ref<Actor>& actor) {
  if (!Cheater::GetValue("DoubleTapUpgrade") || !actor->IsBuilding()) return;
  // Goes through a copy, because a command that runs may renew the bar and replace
  // _currentCommands during the loop.
  for (const CommandType* row : Rows(_currentCommands._commands)) _commands.At(row->id)->RunOnDoubleTap(actor);
}

}  // namespace kx
