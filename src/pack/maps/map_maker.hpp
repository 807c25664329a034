#pragma once

#include "battlefield/map/data/MapDataSet.hpp"
#include "pack/maps/sketch.hpp"

namespace pack {

/// Makes the map of a battlefield from its sketch, always the same one.
kx::path::MapDataSet MakeMap(const Sketch& sketch);

}  // namespace pack
