/*
 * Adds a guarding flag to the animated presenter; it is off at first, and callers alone switch and
 * read it.
 */
#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws an aircraft.
class PlanePresenter : public AnimatedPresenter {
  COMPONENT_CLASS(PlanePresenter);

 public:
  void EnterGuarding() { _isGuarding = true; }
  void LeaveGuarding() { _isGuarding = false; }
  bool IsGuarding() const { return _isGuarding; }

 private:
  bool _isGuarding = false;
};

}  // namespace kx
