/*
 * Waits, copies an effect and lays it on its anchor, one entry after the other. The waits add up:
 * times of 0.5 and 0.2 set off the second effect after 0.7 seconds.
 */
#include "battlefield/effects/EffectTime_Follow.hpp"

#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

COMPONENT(EffectTime_Follow) {
  Bind<&Self::followTheTarget, &Self::effect, &Self::effectTime, &Self::effectPosition, &Self::scale>(type);
}

Task EffectTime_Follow::SetOff() {
  for (size_t i = 0; i < effect.size(); ++i) {
    // The other lists need an entry for each effect, as at() throws when one is too short; only
    // scale may be empty.
    co_await Seconds(effectTime.at(i));
    const Ref<Object> copy = Object::Copy(effect[i]);
    PresenterTools::CoincideTransform(*copy, *effectPosition.at(i), followTheTarget);
    if (!scale.empty()) copy->SetScale(Vec3{1, 1, 1} * scale.at(i));
  }
}

}  // namespace kx
