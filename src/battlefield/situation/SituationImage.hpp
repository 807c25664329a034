#pragma once

#include <optional>

#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/situation/SituationDatas.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/image.hpp"

namespace kx {

/// The territories of a battlefield in the colours of their holders, as pixels. It knows what it shows, so that only
/// changes need painting.
class SituationImage {
 public:
  using Cuts = kxio::Map<int32_t, path::SubAreaCut>;
  using Holders = kxio::Map<int32_t, uint8_t>;  ///< by territory, see `TerritoryOwner`

  static constexpr int32_t TYPE_NOBODY = 20;  ///< the colour type of a territory that the server doesn't list
  static engine::Color GetColorByType(int32_t iColor);

  /// As the snapshot has it. Without one that can be read, all land is nobody's.
  SituationImage(Cuts cuts, const client::SituationDatas& snapshot);

  const engine::Image& Picture() const { return _image; }
  /// The territories that it shows in another colour than these holders have.
  std::vector<int32_t> FindChanges(const Holders& holders) const;
  void Paint(int32_t terId, const Holders& holders);

  /// Nothing but the border of one territory, to lay over the picture.
  engine::Image Highlight(int32_t terId) const;
  /// The territory at a point, given as parts of the picture's side from its bottom left corner.
  std::optional<int32_t> FindTerritory(engine::Vec2 share, int32_t mapCells) const;

 private:
  Cuts _cuts;
  Holders _shown;
  engine::Image _image;
};

}  // namespace kx
