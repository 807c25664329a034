#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;
class BasePresenter;

/// Something that an actor does on the map. All behaviours of an actor are initialised before the first one begins.
class IActorBehaviour {
 public:
  virtual ~IActorBehaviour() = default;
  /// Takes the actor and listens to it; relies on no other behaviour.
  virtual void Initialize(Actor& actor) = 0;
  /// Makes its first decision.
  virtual void Begin() = 0;
};

/// A behaviour on its actor's own object, so that the two go together. It costs nothing in a frame until it enables
/// itself.
class ActorBehaviour : public Component, public IActorBehaviour {
 public:
  void Initialize(Actor& actor) final {
    _actor = &actor;
    Listen();
  }

 protected:
  virtual void Listen() {}
  /// For those that decide anew whenever the record or the model changes.
  void RecheckOnChangeAndModel();
  virtual void Recheck() {}

  Actor* _actor = nullptr;

 private:
  void Wake() override { SetEnabled(false); }
  void OnOtherModel(const Ref<BasePresenter>&, const Ref<BasePresenter>&) { Recheck(); }
};

/// The word with the bits of these states of `MapObjState`.
constexpr int32_t StateMask(std::same_as<int32_t> auto... states) { return (0 | ... | (1 << states)); }

}  // namespace kx
