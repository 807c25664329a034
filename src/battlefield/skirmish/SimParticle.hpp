#pragma once

#include "app/kx.hpp"

namespace kx {

/// Ends an effect of a staged skirmish.
class SimParticle : public Component {
  COMPONENT_CLASS(SimParticle);

 private:
  void Start() override { GetObject().DestroyAfter(_duration); }

  float _duration = 5;  ///< seconds
};

}  // namespace kx
