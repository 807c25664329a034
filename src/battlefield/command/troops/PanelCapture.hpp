#pragma once

#include "app/kx.hpp"

namespace kx {

class Actor;

/// Asks which troop is to capture a ruin. It has no template yet.
class PanelCapture : public Component {
 public:
  void Init(const Ref<Actor>& actor) { _actor = actor; }

 private:
  Ref<Actor> _actor;
};

}  // namespace kx
