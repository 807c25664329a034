#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Draws a troop as a red ghost while it is being deployed, and ends that when its time is over.
class BhSpawn : public ActorBehaviour {
 public:
  void Begin() override;

 private:
  void OnModelChange(const Ref<BasePresenter>& old, const Ref<BasePresenter>& model);
  void CheckState();
  void AwaitEnd();
  Task EndSpawn(float seconds);

  int64_t _lastUpdateTime = 0;  ///< of the newest record that it has acted on
  bool _isSpawn = false;        ///< how the model looks
  Task _ending;
};

}  // namespace kx
