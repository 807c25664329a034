#pragma once

#include <vector>

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// What the objects of each army type are made of.
struct ActorConfig {
  static Ref<Actor> AddActorByArmyType(Object& object, int32_t armyType);
  /// In the order in which they are to be initialised and begun.
  static std::vector<IActorBehaviour*> AddBehavioursByArmyType(Object& object, int32_t armyType);
};

}  // namespace kx
