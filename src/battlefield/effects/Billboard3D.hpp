#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Turns its object's face to the camera, and eases it to a size for each zoom layer.
class Billboard3D : public Component {
  COMPONENT_CLASS(Billboard3D);

 private:
  void Start() override;
  void Frame() override;

  std::vector<float> _layerScale;
  Ref<Object> _cameraTrans;
};

}  // namespace kx
