/*
 * Instantiates the kxio description of `server::Memory` in this one place.
 */
#include "server/memory.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<server::Memory>;
