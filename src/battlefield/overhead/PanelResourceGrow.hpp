#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

namespace path {
struct ResourceGrowAttr;
}

/// The row of icons below a place that yields something: one to three of each resource, by how rich it is.
class PanelResourceGrow : public FloatingWidget {
  COMPONENT_CLASS(PanelResourceGrow);

 public:
  void InitData(const Vec3& logicPos, const path::ResourceGrowAttr& attr, bool isCity);
  /// The sprites of the row, from the left.
  static std::vector<std::string> IconsOf(const path::ResourceGrowAttr& attr);

 private:
  void Start() override;
  void OnLayerChange(int32_t, int32_t layer);

  Ref<Object> _objProtoItem, _offsetTrans;
  Vec3 _logicPos;
};

}  // namespace kx
