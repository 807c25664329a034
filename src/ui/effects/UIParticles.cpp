/*
 * Emits one particle when an effect wakes. Other particles are kept at one size, with depth and
 * layer following a widget; this is applied at waking and again each frame, so later changes take
 * effect.
 */
#include "ui/effects/UIParticles.hpp"

namespace kx {

COMPONENT(UIParticleClip) {}

void UIParticleClip::Wake() {
  if (const auto particles = GetObject().Below<ParticleSystem>()) particles->Emit(1);
}

COMPONENT(UIParticleDepth) {
  Bind<&Self::depth>(type);
  BindOptional<&Self::widget>(type);
  Bind<&Self::size, &Self::_includeSubs>(type);
}

void UIParticleDepth::Show() {
  const auto all = _includeSubs ? GetObject().AllBelow<ParticleSystem>(true) : GetObject().GetAll<ParticleSystem>();
  for (auto& particles : all) {
    particles->startSize = size;
    const auto picture = particles->GetObject().Get<ParticleWidget>();
    // The size needs no widget; only depth and layer do.
    if (!widget || !picture) continue;
    picture->depth = widget->depth + depth;
    particles->GetObject().layer = widget->GetObject().layer;
  }
}

}  // namespace kx
