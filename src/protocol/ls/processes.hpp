#pragma once

#include "protocol/ls/quick.hpp"

namespace kx::ls::protocol {

/// The process that cancelling means for an object with these state bits; 0 if it runs none that can be cancelled.
int32_t ProcessToCancel(int32_t state);

/// The process that crystals finish for an object with these state bits; type 0 if it runs none of them.
quick::QuickFunction ProcessToFinish(int32_t state);

}  // namespace kx::ls::protocol
