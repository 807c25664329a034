#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

/// A flat ribbon along some points that ends in an arrow head.
///
///     const auto arrow = Object::Copy(ResourceLoader::LoadFromKernelBundle("UI", "DragArrow"))->Get<DynamicLeader>();
///     arrow->_path = points;
///     arrow->RebuildMesh();
class DynamicLeader : public Component {
  COMPONENT_CLASS(DynamicLeader);

 public:
  float _width = 10;
  float _headLength = 10;
  float _headU = 0.5f;  ///< where the head begins in the texture
  bool _swapUV = false;
  std::vector<Vec3> _path;  ///< in the world, unless `_localSpace`
  bool _localSpace = false;
  Vec3 _upward{0, 1, 0};

  /// With fewer than two points the ribbon stays as it was.
  void RebuildMesh();
  void Clear();
  MeshRenderer& Renderer() const { return *_renderer; }

 private:
  struct PathSection {
    Vec3 point, widthDir;
  };

  void Wake() override;
  void Start() override { RebuildMesh(); }
  std::vector<PathSection> Sections() const;
  Mesh BuildMesh(const std::vector<PathSection>& sections) const;

  std::string _texture = "order-path";
  Color _color;
  Ref<MeshRenderer> _renderer;
};

}  // namespace kx
