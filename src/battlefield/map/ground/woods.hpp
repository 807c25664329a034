#pragma once

#include <span>
#include <vector>

#include "battlefield/map/ground/Landscape.hpp"
#include "engine/space/mesh.hpp"

// The trees of a landscape. There are too many to be objects: those of a patch of ground make one mesh.

namespace kx {

struct Tree {
  engine::Vec3 foot;
  float radius = 0;  ///< of its crown
  bool isConifer = false, isBush = false;
  engine::Color color;
  float turn = 0;  ///< from 0 to 1
};

/// Always the same ones for a place, from north to south.
std::vector<Tree> FindTrees(const Landscape& land, const engine::Rect& area);
/// The bushes between fields, which only show from near.
std::vector<Tree> FindHedges(const Landscape& land, const engine::Rect& area);

enum class TreeDetail { Fine, Plain };
/// Those of the trees that stand in the area, with its low corner as the origin.
engine::Mesh ShapeWoods(std::span<const Tree> trees, const engine::Rect& area, TreeDetail detail);

}  // namespace kx
