#pragma once

#include "app/kx.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

class Actor;

/// What draws an actor. Behaviours say when it stands, moves, shoots and dies; the presenter knows how that looks.
class IPresenter {
 public:
  virtual ~IPresenter() = default;

  /// Plain, shown and idle, as it goes back to its pool.
  virtual void Reset() = 0;
  virtual void ShowModel(bool bShow) = 0;
  virtual void SetTintColor(DiplomacyType type) = 0;
  virtual void DrawSelected(bool bSelected) = 0;

  virtual void PlayIdle() = 0;
  virtual void PlayMoving() = 0;
  virtual void PlayShooting(const Vec3& logicTarget) = 0;
  /// Follows the target.
  virtual void PlayShooting(const Ref<Actor>& target) = 0;
  /// Ends with a corpse.
  virtual void PlayDying() = 0;

  /// Logs what is wrong with the model's template.
  virtual void Check() = 0;
  /// Where the overhead widget stands.
  virtual Ref<Object> GetHUDTrans() const = 0;
  virtual void Init(const Ref<Actor>& actor) = 0;
};

}  // namespace kx
