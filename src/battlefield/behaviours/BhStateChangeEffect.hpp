#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Shows a building as a ruin or in scaffolds, with a blast when it falls and fireworks when a work is done. What
/// happens while it is hidden is judged when it is seen again.
class BhStateChangeEffect : public ActorBehaviour {
 public:
  void Begin() override { CheckBuildingState(); }

 private:
  void Listen() override;
  void Recheck() override { CheckBuildingState(); }
  void CheckBuildingState();
  bool HasJustFallen() const;
  bool HasJustFinishedWork() const;
  void Remember();

  // As it was last seen.
  int32_t _lastActorState = 0, _lastLevel = 0, _lastWeaponType = 0;
};

}  // namespace kx
