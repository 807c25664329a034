/*
 * Simulates small particles and hands them out in world space. Advance moves and ages them, drops
 * the old ones and then calls Emit for the new; AddParticlesTo works out size and colour from the
 * age when they are asked for. A system is shown either by the scenery or, if its object has a
 * ParticleWidget, by that widget on a canvas.
 */
#include "engine/space/particles.hpp"

#include <algorithm>

#include "base/numbers.hpp"
#include "base/random.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/space/scenery.hpp"

namespace engine {
namespace {

constexpr size_t MOST = 1000;  // of one system at a time

Vec3 AnyInBall() {
  const auto [x, y, z] = Random::Main().InBall();
  return {x, y, z};
}

}  // namespace

COMPONENT(ParticleSystem) {
  type.Field("emitting", &Self::isEmitting);
  Bind<&Self::rate, &Self::lifetime, &Self::startSize, &Self::growth, &Self::velocity, &Self::spread, &Self::pull,
       &Self::startColor, &Self::endColor>(type);
  Bind<&Self::burst, &Self::duration, &Self::startRadius, &Self::drag, &Self::variety>(type);
  type.Field("additive", &Self::isAdditive);
  type.Field("particle", &Self::sprite);
  type.Field("local", &Self::isLocal);
}

void ParticleSystem::Shown() {
  Moving::Shown();
  // Registering one that has a widget would show it twice.
  if (!GetObject().Get<ParticleWidget>()) World::Current().Service<Scenery>().Add(*this);
}

/// What is used again, such as a ruin's smoke, is shown at another place.
void ParticleSystem::Hidden() {
  World::Current().Service<Scenery>().Remove(*this);
  Clear();
}

// Makes the burst due again and restarts the duration, while particles already in the air fly on.
void ParticleSystem::Play() {
  isEmitting = true;
  _played = 0;
  _hasBurst = false;
}

void ParticleSystem::Emit(int count) {
  const Object& object = GetObject();
  // Whatever goes beyond MOST is dropped, not made up for later.
  for (; count > 0 && _particles.size() < MOST; --count) {
    const Vec3 place = startRadius > 0 ? AnyInBall() * startRadius : Vec3{};
    // The scatter grows with the speed, so a system without velocity has none, whatever its
    // spread.
    const Vec3 way = velocity + AnyInBall() * (velocity.Length() * spread);
    // The share shortens a particle's life and shrinks its size alike. A variety of 0.4 and a draw
    // of 0.5 give 1 - 0.4 × 0.5 = 0.8.
    const float share = variety > 0 ? 1 - std::min(variety, 1.0f) * std::fabs(AnyInBall().x) : 1;
    // Local particles follow their object as it moves. The others are placed in the world once, at
    // birth, and stay behind.
    if (isLocal) {
      _particles.push_back({place, way, 0, share});
    } else {
      _particles.push_back({object.ToWorld(place), object.WorldRotation() * Scale(way, object.WorldScale()), 0, share});
    }
  }
}

void ParticleSystem::Advance(float seconds) {
  // Without the limit, a strong drag over a long step would turn particles round: 5 × 0.3 gives 1
  // - 1.5 = -0.5.
  const float kept = std::max(0.0f, 1 - drag * seconds);
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity = particle.velocity * kept + pull * seconds;
    particle.place += particle.velocity * seconds;
  }
  // Going before the emission, this makes room below MOST.
  std::erase_if(_particles, [&](auto& particle) { return particle.age >= lifetime * particle.share; });
  // A stopped system still lets its last particles live out their time.
  if (!isEmitting) return;
  if (!std::exchange(_hasBurst, true)) Emit(burst);
  // Fractions are carried over. A rate of 10 with steps of 0.05 seconds adds 0.5 each, so every
  // other step brings one on average.
  _due += rate * seconds;
  const int count = ToInt(_due);
  _due -= static_cast<float>(count);
  Emit(count);
  _played += seconds;
  // A duration of 0 sets no end.
  if (duration > 0 && _played >= duration) Stop();
}

std::vector<ParticleSystem::Seen> ParticleSystem::Particles() const {
  std::vector<Seen> seen;
  AddParticlesTo(seen);
  return seen;
}

void ParticleSystem::AddParticlesTo(std::vector<Seen>& seen) const {
  if (_particles.empty()) return;
  const float scale = GetObject().WorldScale().x;
  // The colour runs over the particle's own life: with a lifetime of 5 and a share of 0.8 it nears
  // `endColor` at 4 seconds. Negative growth stops at size 0.
  for (const Particle& particle : _particles) {
    seen.push_back({isLocal ? GetObject().ToWorld(particle.place) : particle.place,
                    std::max(0.0f, startSize + growth * particle.age) * particle.share * scale,
                    Lerp(startColor, endColor, particle.age / (lifetime * particle.share))});
  }
}

const TexturePtr& ParticleSystem::GetTexture() const {
  // The sprite is rendered again only when its name has changed.
  if (_textureName != sprite) _texture = sprite.empty() ? nullptr : Style::GetSprite(sprite).RenderScaled(1);
  _textureName = sprite;
  return _texture;
}

COMPONENT(ParticleWidget) { type.Extends<Widget>(); }

void ParticleWidget::Draw(Canvas& canvas) const {
  const auto system = GetObject().Get<ParticleSystem>();
  if (!system) return;
  const float scale = GetObject().WorldScale().x;
  for (const auto& particle : system->Particles()) {
    const Vec3 at = GetObject().ToLocal(particle.place);
    // The size already includes the object's scale, which is taken out again here because the
    // drawing is in local units.
    const float size = scale > 0 ? particle.size / scale : 0;
    // Half the size is taken off to centre the picture, and y is negated because it runs downward
    // on the canvas.
    canvas.Picture(system->GetTexture(), {at.x - size / 2, -at.y - size / 2, size, size},
                   {.tint = particle.color * GetColor()});
  }
}

}  // namespace engine
