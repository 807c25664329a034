/*
 * Maps state bits to the poses of the unit presenters. A Recheck does nothing if the actor has no
 * presenter of its kind. It derives the pose from the present bits alone, so it can run at any
 * time and repeatedly.
 */
#include "battlefield/behaviours/poses.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/units/ShipPresenter.hpp"
#include "battlefield/presenters/units/TanksPresenter.hpp"
#include "battlefield/presenters/units/TransportPresenter.hpp"
#include "battlefield/presenters/units/TroopsPresenter.hpp"

namespace kx {
namespace {

// Leaving is asked for whenever the bit is missing, because nothing here remembers whether the
// unit was guarding.
void SetGuarding(auto& presenter, const Actor& actor) {
  if (actor.HasState(MapObjState::SpecialBehavior1)) return presenter.EnterGuarding();
  presenter.LeaveGuarding();
}

}  // namespace

void BhPlane::Recheck() {
  PlanePresenter* plane = _actor->PresenterAs<PlanePresenter>();
  if (!plane) return;
  SetGuarding(*plane, *_actor);
  if (!_actor->HasState(MapObjState::ATTACK)) return;
  // An actor is preferred as the target; the bare place serves only when there is none.
  if (const auto target = _actor->Target()) return plane->PlayShooting(target);
  plane->PlayShooting(_actor->TargetLogicPos());
}

void BhShip::Recheck() {
  if (ShipPresenter* ship = _actor->PresenterAs<ShipPresenter>()) SetGuarding(*ship, *_actor);
}

void BhTanks::Recheck() {
  TanksPresenter* tank = _actor->PresenterAs<TanksPresenter>();
  if (!tank) return;
  // The first bit wins if both are set; with neither, the special move is left.
  if (_actor->HasState(MapObjState::SpecialBehavior1)) return tank->EnterSpecialMove();
  if (_actor->HasState(MapObjState::Executing)) return tank->PlaySpecialMove();
  tank->LeaveSpecialMove();
}

void BhSoldier::Recheck() {
  TroopsPresenter* formation = _actor->MyTroopsPresenter();
  if (!formation) return;
  // Moving overrules both poses: a unit with MOVE and Executing leaves its position.
  const bool stands = !_actor->HasState(MapObjState::MOVE);
  if (stands && _actor->HasState(MapObjState::Executing)) return formation->PlaySetup();
  if (stands && _actor->HasState(MapObjState::SpecialBehavior1)) return formation->EnterPostition();
  formation->LeavePostition();
}

void BhAirSupply::Recheck() {
  TransportPresenter* transport = _actor->PresenterAs<TransportPresenter>();
  if (transport && _actor->HasState(MapObjState::Supplying)) transport->StartSupply();
}

}  // namespace kx
