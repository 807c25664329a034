/*
 * Registers the one shared result message, RequestRes, in the caller's table.
 */
#include "protocol/ls/common.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::common {

void Register(ProtocolRows& rows) { rows.Add<RequestRes>(); }

}  // namespace kx::ls::protocol::common
