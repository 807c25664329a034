/*
 * Keeps effects for reuse instead of copying and destroying them each time. Lend takes a spare or
 * a new copy, places it, wakes it and notes it as lent; Late looks through the lent ones and puts
 * those that are over back among the spares of their template. The pool and its inactive workshop
 * are created on first use.
 */
#include "battlefield/effects/EffectPool.hpp"

#include "battlefield/chips/ChipManager.hpp"
#include "engine/motion/animation_player.hpp"
#include "engine/space/particles.hpp"

namespace kx {

EffectPool& EffectPool::OfScene() {
  if (Instance()) return *Instance();
  EffectPool& pool = *Object::Create("Effects")->Add<EffectPool>();
  pool._workshop = Object::Create("Workshop", &pool.GetObject());
  pool._workshop->SetActive(false);
  return pool;
}

Ref<Object> EffectPool::Spawn(const Ref<Object>& original, const Vec3& position, const Quaternion& rotation) {
  if (!original) return {};
  EffectPool& pool = OfScene();
  const Vec3 scale = ChipManager::Instance() ? ChipManager::ModelScale() : Vec3{1, 1, 1};
  return pool.Lend(original, pool.GetObject(), position, rotation, scale);
}

Ref<Object> EffectPool::Attach(const Ref<Object>& original, Object& parent) {
  return original ? OfScene().Lend(original, parent, {}, {}, {1, 1, 1}) : nullptr;
}

Ref<Object> EffectPool::Lend(const Ref<Object>& original, Object& parent, const Vec3& position,
                             const Quaternion& rotation, const Vec3& scale) {
  Effect effect = Take(original);
  Object& object = *effect.object;
  object.SetParent(&parent);
  object.SetPosition(position);
  object.SetRotation(rotation);
  object.SetScale(scale);
  object.SetActive(true);
  // The first time, the starters play through their own Start as the copy wakes. A reused copy has
  // had its Start, so its particles and starters are set off here.
  if (std::exchange(effect.wasUsed, true)) {
    for (const Ref<ParticleSystem>& particles : effect.particles) {
      particles->Clear();
      particles->Play();
    }
    for (const Ref<EffectStarter>& starter : effect.starters) starter->Play();
  }
  _lent.push_back(std::move(effect));
  return &object;
}

EffectPool::Effect EffectPool::Take(const Ref<Object>& original) {
  if (std::vector<Effect>& spares = _spares[original.Get()]; !spares.empty()) {
    Effect spare = std::move(spares.back());
    spares.pop_back();
    return spare;
  }
  const Ref<Object> copy = Object::Copy(original, _workshop);
  // It is switched off itself before it leaves the workshop, otherwise it would wake under its new
  // parent before Lend has placed it.
  copy->SetActive(false);
  const auto player = copy->Get<AnimationPlayer>();
  // The player may no longer destroy the object at the end of its clip, since the pool wants it
  // back; the clip serves as the clock for IsOver instead.
  const bool endsByClip = player && std::exchange(player->endsObject, false);
  return {.original = original.Get(),
          .object = copy,
          .clock = endsByClip ? player : nullptr,
          .particles = copy->AllBelow<ParticleSystem>(true),
          .starters = copy->AllBelow<EffectStarter>(true)};
}

bool EffectPool::Effect::IsOver() const {
  return !object || !object->IsActive() || (clock && !clock->IsPlaying(clock->autoPlay));
}

void EffectPool::Late() {
  // Going backwards makes the swap harmless: the entry that moves from the end into place i has
  // already been looked at in this pass.
  for (size_t i = _lent.size(); i-- > 0;) {
    if (!_lent[i].IsOver()) continue;
    std::swap(_lent[i], _lent.back());
    if (Effect& effect = _lent.back(); effect.object) {  // else it was destroyed with what carried it
      effect.object->SetActive(false);
      effect.object->SetParent(&GetObject());
      _spares[effect.original].push_back(std::move(effect));
    }
    _lent.pop_back();
  }
}

}  // namespace kx
