#pragma once

namespace kx {

/// A panel over a unit of the battlefield. Those of nearer units lie over the others.
class NamePanel {
 public:
  virtual ~NamePanel() = default;
  /// How far away its unit is: the z of the point over which the panel stands, or 0 without one.
  virtual float SortZ() const = 0;
  /// Its place among all of them; 0 is the farthest.
  virtual void ResetDepth(int index) = 0;
};

}  // namespace kx
