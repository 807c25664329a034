#pragma once

#include <unordered_map>
#include <vector>

#include "app/kx.hpp"

namespace engine {
class AnimationPlayer;
class ParticleSystem;
}  // namespace engine

namespace kx {

/// What an effect does once as it appears, and again whenever the pool hands it out anew.
class EffectStarter : public Component {
 public:
  virtual void Play() = 0;

 private:
  void Start() override { Play(); }
};

/// Lends copies of shots, flashes and blasts. It takes one back when the clip that would destroy it is over, or as soon
/// as it is inactive, also through the unit that carries it. All of them go with the scene.
///
///     EffectPool::Spawn(_groundHit, place);
class EffectPool : public SceneSingleton<EffectPool> {
 public:
  /// At a place in the world, and as much enlarged as troops are in this zoom layer. None without a template.
  static Ref<Object> Spawn(const Ref<Object>& original, const Vec3& position, const Quaternion& rotation = {});
  /// The same as a child, at its parent's own place.
  static Ref<Object> Attach(const Ref<Object>& original, Object& parent);
  /// For those that know their own end.
  static void Release(Object& effect) { effect.SetActive(false); }

  size_t LentCount() const { return _lent.size(); }

 private:
  struct Effect {
    const Object* original = nullptr;
    Ref<Object> object;
    Ref<AnimationPlayer> clock;  ///< none when no clip ends it
    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Ref<EffectStarter>> starters;
    bool wasUsed = false;

    bool IsOver() const;
  };

  static EffectPool& OfScene();
  void Late() override;
  Ref<Object> Lend(const Ref<Object>& original, Object& parent, const Vec3& position, const Quaternion& rotation,
                   const Vec3& scale);
  Effect Take(const Ref<Object>& original);

  std::vector<Effect> _lent;
  std::unordered_map<const Object*, std::vector<Effect>> _spares;  ///< by their template
  Ref<Object> _workshop;                                           ///< inactive: new copies wake only in their place
};

}  // namespace kx
