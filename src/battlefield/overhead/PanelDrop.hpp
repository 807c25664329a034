#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// Goods that rise over a place of the map.
class PanelDrop : public RisingLines {
  COMPONENT_CLASS(PanelDrop);

 public:
  /// `drops` are counts by goods.
  void Init(const OrderedMap<int32_t, int32_t>& drops, const Vec3& worldPos);

 private:
  void OnRisen() override { GetObject().Destroy(); }

  Ref<Object> _go_grid, _go_item;
};

}  // namespace kx
