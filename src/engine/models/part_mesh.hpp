#pragma once

#include <vector>

#include "engine/models/shapes.hpp"
#include "engine/space/mesh.hpp"

namespace engine {

struct Coat {
  Color color;
  bool isOwners = false;  ///< the owner's colour multiplies it
};

/// Darker or, as far as it goes, lighter.
Color Shaded(const Color& color, float factor);

/// Gathers the shapes of one part of a model into one mesh.
class PartMesh {
 public:
  /// A lit part gets what the sun alone can't give: walls darken towards their foot, and no two shapes have quite the
  /// same tone.
  explicit PartMesh(bool isLit) : _isLit(isLit) {}

  void AddSolid(Solid solid, const Axes& axes, const Coat& coat);
  /// Rings around the origin that face up, each given as its radius and how opaque it is there.
  void AddDisc(const std::vector<Vec2>& rings, int sides, const Axes& axes, const Coat& coat);
  /// A rectangle that faces up and shows a whole texture, with its top towards +z.
  void AddPlate(Vec2 size, const Axes& axes, const Coat& coat);

  /// With a coarser mesh that lacks the smallest shapes. None when there are no shapes.
  MeshPtr Finish() const;

 private:
  /// Turns a flat shape's triangles to the side of its normals and takes it up.
  void AddFlat(Mesh shape, const Axes& axes, const Coat& coat);
  void Add(Mesh shape, const Coat& coat);

  const bool _isLit;
  std::vector<Mesh> _shapes;
};

}  // namespace engine
