#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/space/particles.hpp"

namespace kx {

/// Starts the emitters of an effect one after the other, stops them all together, and destroys the effect when its last
/// particle has gone.
class ParticleGroup : public Component {
  COMPONENT_CLASS(ParticleGroup);

 public:
  float _duration = 5;  ///< seconds; below 0 they never stop
  std::vector<Ref<ParticleSystem>> _emmiters;
  std::vector<float> _delays;  ///< seconds, for each emitter; those beyond its end start at once

 private:
  void Wake() override { _played.resize(_emmiters.size()); }
  void Frame() override;
  void StartDue();
  void StopAll();

  std::vector<bool> _played;
  float _timePassed = 0;
};

}  // namespace kx
