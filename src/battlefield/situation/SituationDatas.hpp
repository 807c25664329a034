#pragma once

#include "net/record.hpp"

namespace kx::client {

/// What the cache file keeps of a battlefield's situation map, which is costly to paint.
struct SituationDatas {
  Bytes colorArray;    ///< the map as last painted, a PNG file; empty before that
  Bytes colorArrayBG;  ///< the picture behind it, a PNG file
  int32_t battleId = 0;
  Map<int32_t, uint8_t> situationMap;  ///< who held which territory, as the server told last
};

}  // namespace kx::client
