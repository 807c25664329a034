/*
 * Compiles the reflection of `MapDataSet` here through an explicit template instantiation.
 */
#include "battlefield/map/data/MapDataSet.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::MapDataSet>;
