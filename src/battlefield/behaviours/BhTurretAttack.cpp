/*
 * Aims a turret's muzzles while its actor attacks and calls Shoot only when the target is new.
 * CheckAttackState switches the frames on and off and forgets the last target when the attack ends
 * or the model changes.
 */
#include "battlefield/behaviours/BhTurretAttack.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/presenters/Presenter.hpp"

namespace kx {

void BhTurretAttack::CheckAttackState() {
  const bool attacks = _actor->HasState(MapObjState::ATTACK);
  SetEnabled(attacks);
  if (!attacks || _shooter != _actor->CurrentPresenter()) {
    // Whatever it attacks next is new to the presenter, even the same place.
    _shooter = _actor->CurrentPresenter();
    _curTarget = nullptr;
    _curTargetLogicPos = {};
  }
  if (attacks) return UpdateNewTarget();
  if (_shooter && !_actor->HasState(MapObjState::DEAD)) _shooter->PlayIdle();
}

void BhTurretAttack::Frame() {
  const Presenter* presenter = _actor->PresenterAs<Presenter>();
  // Without a fitting presenter it sleeps until the next CheckAttackState.
  if (!presenter) return SetEnabled(false);
  if (!IsCheckDue()) return;
  UpdateNewTarget();
  if (const auto aim = AimRotation()) {
    for (const Ref<Object>& muzzle : presenter->Shooting()._muzzles) {
      if (muzzle) muzzle->SetWorldRotation(*aim);
    }
  }
  constexpr float SAME_PLACE = 10;
  // Targets with an actor are compared by identity, bare places by distance: a shift of 6 along
  // both x and z gives 72, below 100, and is still the same place.
  const bool isNew = _newTarget ? _newTarget != _curTarget
                                : SqrLength(_curTargetLogicPos - _newTargetLogicPos) > SAME_PLACE * SAME_PLACE;
  if (isNew) Shoot();
  _curTarget = _newTarget;
  _curTargetLogicPos = _newTargetLogicPos;
}

}  // namespace kx
