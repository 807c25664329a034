#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

/// A band along the way that its object has come, which goes through several colours with its age. Where two will do,
/// a `TrailRenderer` is cheaper: it needs no mesh of its own.
class SimpleTrailRenderer : public Component {
  COMPONENT_CLASS(SimpleTrailRenderer);

 public:
  Ref<MeshRenderer> _trailMaterial;  ///< a template that lends its material; none for plain colours
  float _lifeTime = 1;               ///< seconds
  float _startWidth = 1, _endWidth = 1;
  std::vector<Color> _colors{Color()};  ///< from the newest point to the oldest; a single one fades away
  float _pointDistance = 0.5f;
  bool _autoDestruct = false;  ///< its object ends with the last point
  bool _emit = true;           ///< off, the band stays as it is
  bool _faceCamera = true;     ///< otherwise it lies flat

  /// None while it has fewer than two points.
  const MeshPtr& GetMesh() const { return _mesh; }

 private:
  struct Point {
    Vec3 pos;  ///< logic
    double time = 0;
  };

  void Start() override;
  void Late() override;
  bool Record();
  bool Age();
  MeshPtr BuildMesh() const;
  /// `newness` is 0 at the oldest point and 1 at the newest.
  Color ColorAt(float newness) const;
  size_t Length() const { return _endIndex - _startIndex; }
  /// From the oldest that lives.
  const Point& At(size_t index) const { return _points[(_startIndex + index) % _points.size()]; }

  std::vector<Point> _points;             ///< a ring
  size_t _startIndex = 0, _endIndex = 0;  ///< among all points that it ever had
  MeshPtr _mesh;
  MaterialPtr _material;
};

}  // namespace kx
