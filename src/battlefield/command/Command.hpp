#pragma once

#include <initializer_list>

#include "battlefield/command/CommandManager.hpp"

namespace kx {

/// What all commands share. A row of "tcommand_type" names the class, and "tcombatarmytype" tells who offers it. One
/// of each lives as long as the battle; it needs no header unless others call it.
///
///     class CmdMakeSupply : public Command {
///       bool CanRun() override { return IsFreeOf({MapObjState::RUIN, MapObjState::Buiding}); }
///       void Run() override {
///         OpenPopup<PanelMakeSupply>();
///         Finish();
///       }
///     };
///     COMMAND(CmdMakeSupply);
///
/// Those that wait for a place or an object derive from `TargetCommand`.
class Command : public Component, public ICommand {
 public:
  bool CanRun() override { return true; }
  using Component::Run;  // for tasks
  void Run() override = 0;
  void Stop() override {}

 protected:
  /// Its work is done: the manager stops it, and the bar comes back.
  void Finish() { CommandManager::Instance()->NotifyFinished(*this); }
  /// False once it has finished or was cancelled. Boxes and replies that come later ask before they `Finish`.
  bool IsCurrent() const { return CommandManager::Instance()->IsCurrent(*this); }
  void AwaitNewState(const MapObjId& id) const { CommandManager::Instance()->AwaitNewState(*this, id); }

  /// Those of the selection that the player commands and that have this command.
  static const Picks& Executors() { return CommandManager::Instance()->_CurrentExecutor; }
  static List<MapObjId> ExecutorIds();
  static const Picks& Selections();
  /// Null before the first pick.
  static const PickInfo* ActivePick();
  /// None for the ground, and for an object that is out of view.
  static Ref<Actor> ActiveActor();

  /// For `CanRun`: false when exactly one object is selected, and it is in one of these states of `MapObjState`.
  static bool IsFreeOf(std::initializer_list<int32_t> states);
  /// Tells the player why not, by the key of a text.
  static void Refuse(std::string_view key);
};

}  // namespace kx

/// Makes a class known to the table of commands by its own name, or by another one that begins with "Cmd".
#define COMMAND(Class) COMMAND_AS(Class, #Class)
#define COMMAND_AS(Class, key)                                                                                   \
  [[maybe_unused]] static const bool registered##Class = ::engine::Type::Register(                               \
      key, []() -> const auto& {                                                                                 \
        static const auto type = ::engine::TypeBuilder<Class>::Build(key, [](::engine::TypeBuilder<Class>&) {}); \
        return type;                                                                                             \
      })
