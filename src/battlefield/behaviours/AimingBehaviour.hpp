#pragma once

#include <optional>

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// What the behaviours that attack share. The server decides every fight; these only turn a unit to its target and tell
/// its presenter, about once a second, what to shoot at.
class AimingBehaviour : public ActorBehaviour {
 public:
  void Begin() final { CheckAttackState(); }

 protected:
  static constexpr int32_t FRAMES_PER_CHECK = 30;
  static constexpr float AIMED = 5;  ///< degrees; who is farther off is still turning

  /// Whenever the record or the model changes: decides whether there is anything to do in a frame.
  virtual void CheckAttackState() = 0;
  void UpdateNewTarget();
  /// True in every 31st frame.
  bool IsCheckDue();
  /// None when it stands on its target.
  std::optional<Quaternion> AimRotation() const;
  void Shoot() const;

  Ref<Actor> _newTarget;  ///< none for a place, and for an object out of view
  Vec3 _newTargetLogicPos;

 private:
  void Listen() final { RecheckOnChangeAndModel(); }
  void Recheck() final { CheckAttackState(); }

  int32_t _frameCount = 0;
};

}  // namespace kx
