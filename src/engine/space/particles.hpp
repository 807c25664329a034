#pragma once

#include <string>
#include <vector>

#include "engine/draw/texture.hpp"
#include "engine/motion/motions.hpp"
#include "engine/ui/widget.hpp"

namespace engine {

/// Lets small pictures fly off from its object until they fade: smoke, dust, sparks. Every camera sees them, or, beside
/// a ParticleWidget, the panel shows them.
class ParticleSystem : public Moving {
  COMPONENT_CLASS(ParticleSystem);

 public:
  bool isEmitting = true;  ///< off, those in the air still live their time
  float rate = 10;         ///< how many a second
  float lifetime = 1;      ///< seconds
  float startSize = 1;     ///< in the measures of the object, as all lengths here
  float growth = 0;        ///< of the size, a second
  Vec3 velocity{0, 1, 0};  ///< a second
  float spread = 0.3f;     ///< how far the ways may differ, as a part of the speed
  Vec3 pull;               ///< what falls or rises gets faster by this, a second
  Color startColor, endColor{1, 1, 1, 0};
  std::string sprite = "spark";  ///< of the style; none is a soft round puff
  bool isAdditive = false;       ///< they glow: fire, sparks
  int burst = 0;                 ///< so many at once when it starts to play
  float duration = 0;            ///< seconds after which it stops emitting; 0 is never
  float startRadius = 0;         ///< of the ball in which they appear
  float drag = 0;                ///< the part of their speed that they lose in a second
  float variety = 0;             ///< by what part their sizes and lifetimes may fall short
  /// Whether they go with the object once they are in the air.
  bool isLocal = true;

  /// Starts from the beginning, as it does by itself in its first frame if it is emitting.
  void Play();
  void Stop() { isEmitting = false; }
  /// Takes those away that are in the air.
  void Clear() { _particles.clear(); }
  /// This many at once, also while it isn't emitting.
  void Emit(int count);
  /// Whether there is something to see, now or later.
  bool IsAlive() const { return isEmitting || !_particles.empty(); }
  void Advance(float seconds) override;

  /// A particle as it is now.
  struct Seen {
    Vec3 place;  ///< in the world
    float size;
    Color color;
  };
  std::vector<Seen> Particles() const;
  /// The same, added to a list.
  void AddParticlesTo(std::vector<Seen>& seen) const;
  /// None for puffs.
  const TexturePtr& GetTexture() const;

 private:
  struct Particle {
    Vec3 place, velocity;  // of the object or of the world
    float age, share;      // of the full size and lifetime
  };
  void Shown() override;
  void Hidden() override;

  std::vector<Particle> _particles;
  float _due = 0;     // parts of the next one
  float _played = 0;  // seconds
  bool _hasBurst = false;
  mutable TexturePtr _texture;
  mutable std::string _textureName;
};

/// Draws the particles of its object among the widgets of a panel, which clips them.
class ParticleWidget : public Widget {
  COMPONENT_CLASS(ParticleWidget);

 public:
  void Draw(Canvas& canvas) const override;
};

}  // namespace engine
