#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Shows the shield over a protected city.
class BhGod : public ActorBehaviour {
 public:
  void Begin() override { CheckBuildingState(); }

 private:
  void Listen() override;
  void Recheck() override { CheckBuildingState(); }
  void CheckBuildingState();
};

}  // namespace kx
