#pragma once

#include "app/kx.hpp"

namespace kx {

/// Adds copies of a seed to its object, on and on.
class ParticleSpawner : public Component {
  COMPONENT_CLASS(ParticleSpawner);

 private:
  void Start() override { Run(Spawn()); }
  Task Spawn();

  float _delay = 0, _interval = 0;  ///< seconds
  Ref<Object> _seed;
};

}  // namespace kx
