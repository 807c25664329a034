#pragma once

#include <string>

#include "battlefield/command/Command.hpp"
#include "battlefield/command/Selector.hpp"

namespace kx {

/// A command that waits for its target. The bar says what it waits for, and every pick goes to `Take` instead of the
/// selection until it finishes or is cancelled.
///
///     struct CmdPatrol : TargetCommand {
///       CmdPatrol() : TargetCommand("PATROL") {}
///       void Take(const Picks& pis) override { …; Finish(); }
///     };
class TargetCommand : public Command {
 public:
  using Command::Run;
  void Run() override;
  void Stop() override;

 protected:
  /// `word` names its texts: "GAMEUNITFUNC_<word>_TIP" and "GAMEUNITFUNC_<word>_DETAIL".
  explicit TargetCommand(std::string word = {}) : _word(std::move(word)) {}

  /// Begins to wait, with texts as people read them.
  void Arm(const std::string& tip, const std::string& detail);
  /// Gets at least one pick. Without `Finish` it waits for another.
  virtual void Take(const Picks& pis) = 0;

  /// Whether the player has touched the map for them, and not a list.
  static bool IsPickedInScene(const Picks& pis);

 private:
  void OnSelecting(const Picks& pis, Selector::EventBroadcast& filter);

  std::string _word;
};

}  // namespace kx
