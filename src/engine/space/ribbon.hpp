#pragma once

#include <span>
#include <vector>

#include "engine/space/mesh.hpp"

// Roads and borders:
//
//     renderer->SetMesh(Share(Ribbon(CurveThrough(nodes, CurveEnds::Guided, 24), {.width = 12})));

namespace engine {

enum class CurveEnds {
  Open,    ///< from the first node to the last
  Guided,  ///< from the second to the last but one; the outer two only shape the ends
  Closed   ///< back to the first, which is then also the last point
};

/// The `segments` + 1 points of a smooth curve (Catmull-Rom) through the nodes; none when there are too few nodes.
std::vector<Vec3> CurveThrough(std::span<const Vec3> nodes, CurveEnds ends, int segments);

struct RibbonStyle {
  float width = 1;
  float shift = 0;         ///< of its middle, to the right of the way
  float repeatLength = 0;  ///< after which u has grown by 1; with 0, u goes from 0 to 1 over the whole way
  Color left{}, right{};   ///< the colours of its edges
  float featherWidth = 0;  ///< of a strip outside each edge in which it fades away
};

/// A flat band along the points that faces up; u goes along it, v from 0 on the left to 1 on the right.
/// It closes without a seam where the last point is the first.
Mesh Ribbon(std::span<const Vec3> points, const RibbonStyle& style);

}  // namespace engine
