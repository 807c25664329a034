/*
 * Adds a guarding flag to an animated presenter; it starts cleared, and only the enter and leave
 * calls change it.
 */
#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws a ship.
class ShipPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(ShipPresenter);

 public:
  void EnterGuarding() { _isGuarding = true; }
  void LeaveGuarding() { _isGuarding = false; }
  bool IsGuarding() const { return _isGuarding; }

 private:
  bool _isGuarding = false;
};

}  // namespace kx
