/*
 * Adds the two base-building requests to the caller's table; no answer type is registered here.
 */
#include "protocol/ls/build.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::build {

void Register(ProtocolRows& rows) {
  rows.Add<BuildBuildingListReq>();
  rows.Add<BuildAutoSortieChangeReq>();
}

}  // namespace kx::ls::protocol::build
