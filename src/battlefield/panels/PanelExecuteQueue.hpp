#pragma once

#include "app/kx.hpp"

namespace kx {

/// The queued orders of the selected unit. No scene has one yet.
class PanelExecuteQueue : public SceneSingleton<PanelExecuteQueue> {
 public:
  static inline auto& MaxQueueNum = PerWorld<int32_t>(3);  ///< the places that the player has in a queue

  void RefreshUI(bool /*needReset*/) {}
};

}  // namespace kx
