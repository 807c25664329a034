#pragma once

#include <vector>

#include "engine/core.hpp"
#include "engine/space/material.hpp"

namespace engine {

/// A band through points of the world that always faces the camera: ranges, beams, links.
class LineRenderer : public Component {
  COMPONENT_CLASS(LineRenderer);

 public:
  std::vector<Vec3> points;  ///< in the world, wherever its object is
  float startWidth = 1, endWidth = 1;
  Color startColor, endColor;
  bool isAdditive = false;  ///< it glows
  TexturePtr texture;       ///< u goes along it; without one its edges are soft

 protected:
  void Shown() override;
  void Hidden() override;
};

/// The way that its object has come lately: tracers, wakes, the smoke of rockets. The line starts at the object.
class TrailRenderer : public LineRenderer {
  COMPONENT_CLASS(TrailRenderer);

 public:
  TrailRenderer() { endColor.a = 0; }

  float lifetime = 0.5f;   ///< seconds
  float spacing = 2;       ///< the least distance between two of its points
  bool isEmitting = true;  ///< off, what is there still lives its time

  /// Forgets the way, as after a jump. Hiding it does so, too.
  void Clear();

 private:
  void Late() override;
  void Hidden() override;

  std::vector<double> _times;  // when the object was at each point
};

}  // namespace engine
