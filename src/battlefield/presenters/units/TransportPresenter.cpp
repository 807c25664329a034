/*
 * Drops supplies at intervals while the aircraft is in the Supplying state. StartSupply enters
 * that state and enables the component; Frame then spawns the drops, and disables the component
 * once it finds another state.
 */
#include "battlefield/presenters/units/TransportPresenter.hpp"

#include "battlefield/effects/EffectPool.hpp"

namespace kx {

COMPONENT(TransportPresenter) {
  type.Extends<PlanePresenter>();
  BindNested<&Self::_supplying, &SupplyParams::_supplyObj, &SupplyParams::_timeRate>(type);
}

void TransportPresenter::StartSupply() {
  SetCurrentState(MapObjState::Supplying);
  SetEnabled(true);
}

void TransportPresenter::Frame() {
  if (CurrentState() != MapObjState::Supplying) return SetEnabled(false);
  const double now = World::Current().GameTime();
  if (now - _lastDropTime <= _supplying._timeRate) return;
  // The time is taken even when nothing is shown, so hidden drops aren't made up for later.
  _lastDropTime = now;
  if (_show) EffectPool::Spawn(_supplying._supplyObj, GetObject().WorldPosition(), GetObject().WorldRotation());
}

}  // namespace kx
