#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Miracles have no effects of their own beside those of all buildings.
class BhMiracleChangeEffect : public ActorBehaviour {
 public:
  void Begin() override {}
};

}  // namespace kx
