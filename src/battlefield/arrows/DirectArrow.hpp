#pragma once

#include "app/kx.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

/// A straight arrow on the ground that grows, stays and fades. The farther the zoom layer, the wider it is.
class DirectArrow : public Component {
  COMPONENT_CLASS(DirectArrow);

 public:
  /// The left half of `t` is the body, the right one the head.
  void BuildArrow(const Vec3& startPos, const Vec3& endPos, float speed, const TexturePtr& t);

 private:
  static constexpr float _Width_Half = 15;                                ///< for each zoom layer
  static constexpr float _playTime = 1, _stayTime = 1, _destroyTime = 5;  ///< seconds

  Task AnimaUVs(Ref<MeshRenderer> renderer);
};

}  // namespace kx
