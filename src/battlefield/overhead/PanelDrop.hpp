#pragma once

#include "app/kx.hpp"

namespace kx {

/// Goods that rise over a place of the map. It shows nothing yet.
class PanelDrop : public Component {
  COMPONENT_CLASS(PanelDrop);

 public:
  /// `drops` are counts by goods.
  void Init(const OrderedMap<int32_t, int32_t>& drops, const Vec3& worldPos);
};

}  // namespace kx
