#pragma once

#include <functional>
#include <map>
#include <string>

#include "battlefield/command/CommandSet.hpp"
#include "battlefield/command/ICommand.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "protocol/result.hpp"

namespace kx {

class PanelCommands;

/// Offers the commands that fit the selection, and runs the one that the player chooses. `Command` tells how one is
/// written.
class CommandManager : public SceneSingleton<CommandManager> {
  COMPONENT_CLASS(CommandManager);

 public:
  static constexpr int32_t COMMAND_ID_NONE = 0;

  /// A button of the bar was pressed.
  void InvokeCmd(int32_t commandId);
  /// Makes a command the running one without its `Run`, for one that goes on from a window or a shortcut.
  void Resume(ICommand& command);
  /// Shows what the running command waits for, and a button that cancels it, in place of the bar's buttons.
  void EnableCancel(const std::string& info, const std::string& detail);
  /// The running command has done its work.
  void NotifyFinished(ICommand& command);
  /// Cancels it.
  void StopCurrentCommand();
  /// Cancels a command, or a policy, that waits for its target: it would take a selection that the player makes by a
  /// button for that.
  void StopWaiting();
  /// The player has turned a warning about it down, or closed it in haste: he reads that nobody sets off.
  void CallOffOrder();
  /// An order to this object has gone out, which only its new state will answer. Until then, or until a refusal, the
  /// bar doesn't offer the command for it again.
  void AwaitNewState(const ICommand& command, const MapObjId& id);
  /// The order was refused, or waits its turn: the bar offers the command again.
  void StopAwaitingNewState();
  /// Objects are no more. A command that loses the last of its executors is cancelled.
  void DropExecutors(const std::function<bool(const PickInfo&)>& isGone);

  /// Builds the bar anew where what it offers has changed, or in any case; not while a chosen command runs.
  void UpdateCommandsBar(bool forceUpdate);
  void MonitingSelectionChange(bool moniting) { _monitingSelection = moniting; }
  /// What the bar would offer for one of the player's objects of this kind and state.
  CommandSet GetCommands(int32_t armyType, int32_t state) const;
  /// The same for what is selected.
  CommandSet GetCurrentCommandsSorted() const;
  /// Whether the player commands it, and it has any command.
  static bool UnderControl(const PickInfo& pi);

  int32_t RunningCommandId() const { return _runningCommandId; }
  bool IsCurrent(const ICommand& command) const { return _runningCommand.Get() == &command; }
  const OrderedMap<int32_t, Ref<ICommand>>& Commands() const { return _commands; }
  /// The first row that names it; null when none does.
  const CommandType* GetCommandType(const ICommand& ic) const;

  Picks _CurrentExecutor;     ///< those that the running command acts on
  bool isShowCancel = false;  ///< the bar shows the strip that cancels it
  Event<> OnCommandConfirm;   ///< a command has finished
  Event<> OnCommandEnd;       ///< a command has finished or was cancelled

 private:
  void Start() override;
  void LoadCommands();
  CommandSet FilterAndSort(CommandSet set) const;
  void ShowBar();
  void SetRunningCommand(int32_t commandId);
  bool GoesThereFirst(int32_t commandId);
  Task RunOnArrival(int32_t commandId, MapObjId id);

  bool AwaitsNewState(const ICommand& command) const;
  void Frame() override;
  template <class... Results>
  void ListenForRefusals();
  template <class Result>
  void OnResult(const Result& result) {
    if (*ResultIn(result) != 0) StopAwaitingNewState();
  }
  void OfferAgain();

  void HandleOnSelectionChange();
  void HandleOnSelectionStateChange() { UpdateCommandsBar(false); }
  void HandleOnActorDoubleTap(const Ref<Actor>& actor);

  OrderedMap<int32_t, Ref<ICommand>> _commands;
  std::map<const ICommand*, const CommandType*> _mapCmdType;
  CommandSet _currentCommands;
  Ref<PanelCommands> _cmdPanel;
  int32_t _runningCommandId = COMMAND_ID_NONE;
  Ref<ICommand> _runningCommand;
  bool _monitingSelection = true;  ///< false while a chosen command runs
  bool _isBarStale = false;        ///< the selection has changed meanwhile
  Task _arrival;                   ///< the map moves to the object of a chosen command

  /// What an object is at: its state, and how much goes on there.
  using Activity = std::pair<int32_t, size_t>;
  static Activity ActivityOf(const PickInfo& pick);
  struct Awaited {
    const ICommand* command;
    MapObjId object;
    Activity former;  ///< when it was ordered
    double end;       ///< in game time
  };
  std::vector<Awaited> _awaited;
};

}  // namespace kx
