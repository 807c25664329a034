#pragma once

#include "battlefield/map/data/MapDataSet.hpp"

namespace kx::path {

struct CityOutPath {
  List<PathBean> _cityOutPath;
};

/// How a map's roads connect, from the map makers' own files.
struct ConnectInfo {
  Map<int32_t, CityOutPath> _cityPathBeanMap;
  Set<Vec2Int> _connects;
  Map<Vec2, PathBean> cityPath;
  Map<Vec2Int, PathBean> landConset;
  Map<Vec2Int, PathBean> seaConset;
};

}  // namespace kx::path
