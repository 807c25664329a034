#pragma once

#include "app/kx.hpp"
#include "protocol/client.hpp"

namespace kx {

/// Marks on the map where the selected units go. No scene has one yet.
class SelectHandler : public SceneSingleton<SelectHandler> {
 public:
  /// A flag for each queued order.
  void ShowExeQueueFlagTarget(const client::protocol::AddExecuteListRep::Data&) {}
};

}  // namespace kx
