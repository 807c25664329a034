#include "engine/space/particles.hpp"

#include <algorithm>

#include "base/numbers.hpp"
#include "base/random.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/space/scenery.hpp"

namespace engine {
namespace {

constexpr size_t Most = 1000;  // of one system at a time

}  // namespace

COMPONENT(ParticleSystem) {
  type.Field("emitting", &Self::isEmitting);
  Bind<&Self::rate, &Self::lifetime, &Self::startSize, &Self::growth, &Self::velocity, &Self::spread, &Self::pull,
       &Self::startColor, &Self::endColor>(type);
  type.Field("particle", &Self::sprite);
  type.Field("local", &Self::isLocal);
}

void ParticleSystem::Shown() {
  Moving::Shown();
  if (!GetObject().Get<ParticleWidget>()) World::Current().Service<Scenery>().Add(*this);
}

void ParticleSystem::Emit(int count) {
  const Object& object = GetObject();
  for (; count > 0 && _particles.size() < Most; --count) {
    const auto [x, y, z] = Random::Main().InBall();
    const Vec3 way = velocity + Vec3{x, y, z} * (velocity.Length() * spread);
    if (isLocal) {
      _particles.push_back({{}, way, 0});
    } else {
      _particles.push_back({object.WorldPosition(), object.ToWorld(way) - object.WorldPosition(), 0});
    }
  }
}

void ParticleSystem::Advance(float seconds) {
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.velocity += pull * seconds;
    particle.place += particle.velocity * seconds;
  }
  std::erase_if(_particles, [&](auto& particle) { return particle.age >= lifetime; });
  if (!isEmitting) return;
  _due += rate * seconds;
  const int count = ToInt(_due);
  _due -= static_cast<float>(count);
  Emit(count);
}

std::vector<ParticleSystem::Seen> ParticleSystem::Particles() const {
  std::vector<Seen> seen;
  const float scale = GetObject().WorldScale().x;
  for (const Particle& particle : _particles) {
    seen.push_back({isLocal ? GetObject().ToWorld(particle.place) : particle.place,
                    std::max(0.0f, startSize + growth * particle.age) * scale,
                    Lerp(startColor, endColor, particle.age / lifetime)});
  }
  return seen;
}

const TexturePtr& ParticleSystem::GetTexture() const {
  if (!_texture || _textureName != sprite) _texture = Style::GetSprite(sprite).RenderScaled(1);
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
    const float size = scale > 0 ? particle.size / scale : 0;
    canvas.Picture(system->GetTexture(), {at.x - size / 2, -at.y - size / 2, size, size},
                   {.tint = particle.color * GetColor()});
  }
}

}  // namespace engine
