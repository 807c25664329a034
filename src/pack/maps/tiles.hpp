#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "battlefield/map/data/TerrainTileSet.hpp"

namespace pack {

/// The kinds of ground at the corners of a cell: south-west, south-east, north-west, north-east.
using Corners = std::array<uint8_t, 4>;

enum class Side : uint8_t { NORTH, EAST, SOUTH, WEST };

/// The terrain models that all maps are laid with. There is one for each way in which kinds of ground may meet in a
/// cell, so that a map is laid by the corners of its cells alone; and some that cover more than one.
class Tiles {
 public:
  static const Tiles& All();

  const kx::path::TerrainTileSet& Set() const { return _set; }

  /// Whether there is a model for a cell with these corners.
  bool Has(const Corners& corners) const { return _byCorners.contains(corners); }
  /// One of them: any number chooses.
  uint8_t Find(const Corners& corners, uint32_t choice) const;

  static constexpr int BLOCKS[] = {4, 2};
  /// A model of one kind of ground for size × size cells, or 0.
  uint8_t FindBlock(uint8_t type, int size) const;

  static constexpr int SITE = 3;  ///< cells on each side of a place
  /// The ground of a place of this kind, a type of `KeyPoint`. Harbours look at the water.
  uint8_t FindSite(int32_t kind, Side water) const;

  /// A cell of a bridge: where a road leaves the southern or western bank, comes to the other one, or is in between.
  enum class Bridge : uint8_t { BEGIN, MIDDLE, END };
  uint8_t FindBridge(bool isEastward, Bridge part) const;

 private:
  Tiles();
  uint8_t Add(const std::string& name, int size, const std::function<uint8_t(float x, float y)>& paint);
  void AddMeetings();
  void AddBlocks();
  void AddSites();
  void AddBridges();

  kx::path::TerrainTileSet _set;
  std::map<Corners, std::vector<uint8_t>> _byCorners;
  std::map<std::pair<uint8_t, int>, uint8_t> _blocks;
  std::map<std::pair<int32_t, Side>, uint8_t> _sites;
  std::map<std::pair<bool, Bridge>, uint8_t> _bridges;
};

}  // namespace pack
