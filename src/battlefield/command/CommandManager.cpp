#include "battlefield/command/CommandManager.hpp"

#include "battlefield/command/Selector.hpp"

namespace kx {

COMPONENT(CommandManager) {}

void CommandManager::InvokeCmd(int32_t commandId) {
  _CurrentExecutor = Selector::Instance()->Selections();
  SetRunningCommand(commandId);
}

void CommandManager::NotifyFinished(ICommand& command) {
  if (_runningCommand != &command) Log::Error("Command closed not match command record in manager !");
  StopCurrentCommand();
  OnCommandConfirm();
}

void CommandManager::StopCurrentCommand() {
  isShowCancel = false;
  SetRunningCommand(COMMAND_ID_NONE);
  Selector::Instance()->SetSelectSortor({});
}

/// No commands are registered yet, so that there is no bar to build.
void CommandManager::UpdateCommandsBar(bool forceUpdate) {
  if (_monitingSelection && forceUpdate) SetRunningCommand(COMMAND_ID_NONE);
}

void CommandManager::SetRunningCommand(int32_t commandId) {
  if (_runningCommand) _runningCommand->Stop();
  const Ref<ICommand>* command = _commands.Find(commandId);
  _runningCommand = command ? *command : nullptr;
  _runningCommandId = command ? commandId : COMMAND_ID_NONE;
  _monitingSelection = !command;
  if (command) _runningCommand->Run();
}

}  // namespace kx
