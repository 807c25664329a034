/*
 * Compiles the reflection of `ConnectInfo` here through an explicit template instantiation.
 */
#include "battlefield/map/data/ConnectInfo.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::ConnectInfo>;
