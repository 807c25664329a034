#pragma once

#include "battlefield/behaviours/IActorBehaviour.hpp"

namespace kx {

/// Owns an actor's model, which it borrows while the actor is exposed, and the lamp that lights the fog around the
/// units of the player's side. It decides on exposure first; after that `ScoutManager` does.
class BhScout : public ActorBehaviour {
 public:
  void Begin() override;
  /// Whether the player sees what objects of this owner see.
  static bool IsShareView(int64_t playerId, int64_t gangId, int32_t campId);

 private:
  void Listen() override;
  void OnVisible(bool show);
  void OnChanged();
  void CheckScout();
  void AddLamp();
  void FitLamp();
  void RemoveLamp();
  void AttachModel();
  void DetachModel();

  Ref<Object> _lamp;
  Ref<Object> _model;
  uint32_t _modelKey = 0;  ///< its pool
  int32_t _weaponType = 0, _level = 0;
  bool _sharesView = false;
};

}  // namespace kx
