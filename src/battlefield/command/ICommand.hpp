#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;

/// An order that the player can give. `CommandManager` runs one at a time.
class ICommand {
 public:
  virtual ~ICommand() = default;

  /// Whether the bar may offer it for what is selected.
  virtual bool CanRun() = 0;
  /// Begins it for `CommandManager::_CurrentExecutor`.
  virtual void Run() = 0;
  virtual void Stop() = 0;
  /// For testers, with the switch "DoubleTapUpgrade": a building was tapped twice while the bar offers this command.
  virtual void RunOnDoubleTap(const Ref<Actor>&) {}
  /// Whether the selected object has to be in view for it.
  virtual bool NeedsView() const { return false; }

  Ref<Object> Cmd;  ///< its button, while the bar offers it
};

}  // namespace kx
