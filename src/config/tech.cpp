/*
 * Explicitly instantiates `kxio::Describe` for the tree and the four tables of the header.
 */
#include "config/tech.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::resouce::tech::Tech, kx::path::TPolicy, kx::path::TLobbyTechCost,
                               kx::path::TLobbyTechInfo, kx::path::TPolicyInfo>;
