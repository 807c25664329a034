#pragma once

#include <optional>

#include "app/kx.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Tells a building's window when to close: the map has left the building, so that nothing more can be ordered of it.
/// Boxes over the window are answered first.
class BuildingWatch {
 public:
  bool HasLeft(const MapObjId& id, const Component& window);

 private:
  std::optional<Vec3> _place;  ///< where it was seen last
};

}  // namespace kx
