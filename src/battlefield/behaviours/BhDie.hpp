#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Plays an actor's death, and then takes it off the map.
class BhDie : public ActorBehaviour {
 public:
  void Begin() override { OnChanged(); }

 private:
  void Listen() override;
  void OnChanged();
  Task Dying();
  void Revive();

  bool _dying = false;
};

}  // namespace kx
