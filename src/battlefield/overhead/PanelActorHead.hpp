#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;

/// The widget over an actor. It shows nothing yet.
class PanelActorHead : public Component {
  COMPONENT_CLASS(PanelActorHead);

 public:
  void Attach(const Ref<Actor>& actor) { _actor = actor; }
  /// Gives it back to the panel manager.
  void Detach();
  const Ref<Actor>& actor() const { return _actor; }

 private:
  Ref<Actor> _actor;
};

}  // namespace kx
