#pragma once

#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

/// From this zoom layer on, troops are chips and buildings are icons.
inline constexpr int32_t FIRST_FAR_LAYER = 2;

inline int32_t ZoomLayerIndex() { return TerrainCamera::Instance()->LayerIndex(); }
inline bool IsFarLayer() { return ZoomLayerIndex() >= FIRST_FAR_LAYER; }

}  // namespace kx
