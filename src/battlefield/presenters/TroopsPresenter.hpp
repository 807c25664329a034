#pragma once

#include "battlefield/presenters/AnimatedPresenter.hpp"

namespace kx {

/// Draws infantry and guns as a formation: the children "troop", "building" and "wall" are its three looks.
class TroopsPresenter : public AnimatedPresenter {
  COMPONENT_CLASS(TroopsPresenter);

 public:
  /// Turns the soldiers, each on his spot.
  void SetTransformRot(const Quaternion& rotation);

  void PlaySetup() { ShowLook(false, true, false); }
  void EnterPostition() { ShowLook(true, false, true); }
  void LeavePostition() { ShowLook(true, false, false); }
  void EnterCannonade() { _currentState = MapObjState::SpecialBehavior2; }

 private:
  void Wake() override;
  void ShowLook(bool troop, bool building, bool wall);

  Ref<Object> _model;  ///< the template of its soldiers
  Ref<Object> _troopMode, _buildingMode, _wallMode;
  std::vector<Ref<Object>> _soldiers;
};

}  // namespace kx
