#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws armour.
class TanksPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(TanksPresenter);

 public:
  void PlaySpecialMove() { _currentState = MapObjState::Executing; }
  void EnterSpecialMove() { OnEnter(); }
  void LeaveSpecialMove() { OnLeave(); }

  Event<> OnEnter, OnLeave;  ///< of its special move
};

}  // namespace kx
