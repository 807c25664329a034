#pragma once

#include <vector>

#include "net/protocol.hpp"

namespace kxio {

/// All messages that the client sends or receives.
struct ProtocolConfig {
  /// Appends a row with a new message object for each of them.
  static void LoadPrococols(std::vector<ProtocolItem>& list);
};

}  // namespace kxio
