/*
 * Ties particle systems to the UI: one component emits a single particle when it wakes, the other
 * sizes the systems of its object when shown and sorts them relative to a widget.
 */
#include "ui/UIParticles.hpp"

namespace kx {

COMPONENT(UIParticleClip) {}

void UIParticleClip::Wake() {
  if (const auto particles = GetObject().Below<ParticleSystem>()) particles->Emit(1);
}

COMPONENT(UIParticleDepth) {
  type.Field("depth", &Self::depth);
  type.Optional("widget", &Self::widget);
  type.Field("size", &Self::size);
  type.Field("_includeSubs", &Self::_includeSubs);
}

void UIParticleDepth::Show() {
  const auto all = _includeSubs ? GetObject().AllBelow<ParticleSystem>(true) : GetObject().GetAll<ParticleSystem>();
  for (auto& particles : all) {
    particles->startSize = size;
    const auto picture = particles->GetObject().Get<ParticleWidget>();
    // The size applies in any case; depth and layer need both widgets.
    if (!widget || !picture) continue;
    picture->depth = widget->depth + depth;
    particles->GetObject().layer = widget->GetObject().layer;
  }
}

}  // namespace kx
