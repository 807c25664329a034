#pragma once

#include <optional>

#include "battlefield/command/TargetCommand.hpp"
#include "battlefield/command/orders/Aim.hpp"

namespace kx {
/// Whether an attack there would be one on another commander, and so end the player's protection.
bool IsNearHostilePlayer(const Vector2D& place);

/// An order to a place on the map that warns first: when it would end the player's protection, and when a newcomer
/// sends too few against a garrison. It goes on waiting while a warning is open.
class GuardedOrder : public TargetCommand {
 public:
  void Stop() override;

 protected:
  using TargetCommand::TargetCommand;

  /// Nothing speaks against it: sends the orders and finishes.
  virtual void TrueOnSelecting(const Picks& pis, const Aim& aim) = 0;

 private:
  struct Pending {
    Picks pis;
    Aim aim;
  };

  void Take(const Picks& pis) final;
  void NewbieCannotWin();
  void Proceed();

  std::optional<Pending> _pending;  ///< none once it was stopped, so that a late yes orders nothing
};

}  // namespace kx
