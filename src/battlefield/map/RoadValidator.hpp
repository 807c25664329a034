#pragma once

#include <vector>

#include "app/kx.hpp"
#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// For the map makers: draws a straight line between each two places that their file says are connected.
class RoadValidator : public SceneSingleton<RoadValidator> {
  COMPONENT_CLASS(RoadValidator);

 public:
  bool ShowRoadReq() const { return _showRoadReq; }
  /// A file that can't be read is logged.
  void ShowRoadReq(bool isShown);
  /// The pairs are codes of key points.
  void DrawRoadPair(const Set<path::Vec2Int>& conset);

 private:
  void LoadRoadReq();

  std::vector<Ref<Object>> _lines;
  bool _showRoadReq = false;
};

}  // namespace kx
