#pragma once

#include "base/delegate.hpp"
#include "base/per_world.hpp"
#include "protocol/common.hpp"

namespace kx {

/// What cities and shops have in common.
struct CommonInfoManager {
  /// Whether the numbers over a fight list the goods that it brings.
  static bool ShowDrop();

  /// Whether the random shop has something new.
  static bool GetRandomShopRedState() { return false; }
  static inline auto& RandomShopRedFresh = base::PerWorld<base::Event<>>();

  /// The centres that the server has marked for the player's attention. So far nobody listens to it.
  static const List<MapObjId>& GetInternalAffarisBuildPads() { return _buildPads; }
  static inline auto& AffarisBuildPadChangeFunc = base::PerWorld<base::Event<>>();

 private:
  static inline auto& _buildPads = base::PerWorld<List<MapObjId>>();
};

}  // namespace kx
