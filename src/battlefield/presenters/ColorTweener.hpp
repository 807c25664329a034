#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

/// Takes the renderers of an effect through some colours, once.
class ColorTweener : public Component {
  COMPONENT_CLASS(ColorTweener);

 public:
  struct ColorTweenerData {
    float time = 0;  ///< seconds after the start
    Color color;
  };

  std::vector<Ref<MeshRenderer>> _renders;
  std::vector<ColorTweenerData> _colors;  ///< in templates: "0,FFFFFF;0.5,FF000000"

 private:
  void Wake() override { _startTime = World::Current().GameTime(); }
  void Frame() override;

  double _startTime = 0;
};

void ReadValue(ColorTweener::ColorTweenerData& key, std::string_view text);

}  // namespace kx
