#pragma once

#include <vector>

#include "battlefield/command/ICommand.hpp"
#include "battlefield/command/PickInfo.hpp"

namespace kx {

/// Offers the commands that fit the selection, and runs the one that the player chooses.
class CommandManager : public SceneSingleton<CommandManager> {
  COMPONENT_CLASS(CommandManager);

 public:
  static constexpr int32_t COMMAND_ID_NONE = 0;

  /// A button of the bar was pressed.
  void InvokeCmd(int32_t commandId);
  /// The running command has done its work.
  void NotifyFinished(ICommand& command);
  /// Cancels it.
  void StopCurrentCommand();
  /// Builds the bar anew where what it offers has changed, or in any case; not while a chosen command runs.
  void UpdateCommandsBar(bool forceUpdate);
  void MonitingSelectionChange(bool moniting) { _monitingSelection = moniting; }

  int32_t RunningCommandId() const { return _runningCommandId; }
  const OrderedMap<int32_t, Ref<ICommand>>& Commands() const { return _commands; }

  std::vector<PickInfo> _CurrentExecutor;  ///< those that the running command acts on
  bool isShowCancel = false;               ///< the bar shows the strip that cancels it
  Event<> OnCommandConfirm;                ///< a command has finished

 private:
  void SetRunningCommand(int32_t commandId);

  OrderedMap<int32_t, Ref<ICommand>> _commands;
  int32_t _runningCommandId = COMMAND_ID_NONE;
  Ref<ICommand> _runningCommand;
  bool _monitingSelection = true;
};

}  // namespace kx
