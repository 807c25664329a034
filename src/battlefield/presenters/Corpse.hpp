#pragma once

#include "app/kx.hpp"

namespace kx {

/// What is left of a unit, under its actor. An aircraft's spins down before it explodes.
class Corpse : public Component {
  COMPONENT_CLASS(Corpse);

 private:
  void Wake() override;
  void Frame() override;
  void OnLayerChange(int32_t oldLayer, int32_t newLayer);
  void Explode();

  bool _crashDown = false;
  Ref<Object> _groundExplo;  ///< a template, or none

  Vec3 _axis;  ///< of its fall
  float _startY = 0;
};

}  // namespace kx
