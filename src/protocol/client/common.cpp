/*
 * Adds RequestPosRes to the protocol rows that the caller passes in.
 */
#include "protocol/client/common.hpp"

#include "net/registry.hpp"

namespace kx::client::protocol::common {

void Register(ProtocolRows& rows) { rows.Add<RequestPosRes>(); }

}  // namespace kx::client::protocol::common
