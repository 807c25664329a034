#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Keeps track of a miracle's level and ruin. Miracles have no effects of their own beside those of all buildings.
class BhMiracleChangeEffect : public ActorBehaviour {
 public:
  void Begin() override {}

 private:
  void Listen() override;
  void CheckBuildingState();

  int32_t _lastLevel = 0;
  bool _hasRuin = false;
};

}  // namespace kx
