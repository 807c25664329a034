/*
 * Reads pairs of connected key points from a file and draws a line for each, keeping the lines so
 * that the next switch can remove them.
 */
#include "battlefield/map/RoadValidator.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/data/ConnectInfo.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "engine/data/storage.hpp"
#include "engine/space/line_renderer.hpp"

namespace kx {

COMPONENT(RoadValidator) {}

// Old lines go in either case, so showing twice redraws instead of doubling them. The flag stays
// set even if the file can't be read.
void RoadValidator::ShowRoadReq(bool isShown) {
  _showRoadReq = isShown;
  for (const auto& line : std::exchange(_lines, {})) line->Destroy();
  if (isShown) LoadRoadReq();
}

void RoadValidator::LoadRoadReq() {
  Guard("LoadRoadReq", [this] {
    DrawRoadPair(Decode<path::ConnectInfo>(AsBytes(GetFiles().Read("MapBuilder/map_1.k9node")))._connects);
  });
}

void RoadValidator::DrawRoadPair(const Set<path::Vec2Int>& conset) {
  const auto placeOf = [](int32_t code) {
    // Columns run along x and rows along z: column 3, row 2 lies at (192, 1, 128) in logic units.
    // Height 1 lifts the line above the ground at 0.
    const auto node = path::KeyPoint::FromCode(code);
    return TerrainCamera::LogicPosToWorldPos({static_cast<float>(node.column) * Common::BASICBLOCK_SIDELEN, 1,
                                              static_cast<float>(node.row) * Common::BASICBLOCK_SIDELEN});
  };
  for (const path::Vec2Int& pair : conset) {
    const auto line = _lines.emplace_back(Object::Create("lr", &GetObject()));
    line->SetPosition(placeOf(pair.x));
    line->Add<LineRenderer>()->points = {placeOf(pair.x), placeOf(pair.y)};
  }
}

}  // namespace kx
