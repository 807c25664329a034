#pragma once

#include <memory>

#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// What is known of the ground of the current battlefield.
class TerrainDatabase {
 public:
  /// None before the first battle.
  static const std::shared_ptr<const path::MapDataSet>& MapSet() { return TheMap(); }
  static void ChangeMap(std::shared_ptr<const path::MapDataSet> data) { TheMap() = std::move(data); }

 private:
  static std::shared_ptr<const path::MapDataSet>& TheMap() {
    static std::shared_ptr<const path::MapDataSet> map;
    return map;
  }
};

}  // namespace kx
