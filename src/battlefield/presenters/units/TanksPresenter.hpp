#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws armour and other vehicles, whose turret turns to each shot.
class TanksPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(TanksPresenter);

 public:
  TanksPresenter() : AnimatedPresenter({.aimsAlongBarrel = true}) {}

  /// Ends its fire, its dust and its sound, and leaves its clip playing.
  void PlaySpecialMove() { SetCurrentState(MapObjState::Executing); }
  void EnterSpecialMove() { OnEnter(); }
  void LeaveSpecialMove() { OnLeave(); }

  Event<> OnEnter, OnLeave;  ///< of its special move
};

}  // namespace kx
