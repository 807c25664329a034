#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Tells where the camera looks, once it is at rest.
class PanelPosition : public Component {
  COMPONENT_CLASS(PanelPosition);

 public:
  /// Takes the camera to a point in logic units.
  static void OnGoto(int32_t x, int32_t y);

 private:
  void Late() override;
  void OnGotoClick();

  Ref<Label> _lbX;
  Vec3 _tempPos;             ///< of the frame before
  int32_t _samePosTime = 0;  ///< frames at rest since the text was written
};

}  // namespace kx
