/*
 * Turns the deposits of a place into a row of icons, and keeps the row placed and scaled to the
 * zoom layer. `InitData` stores the logical place, fills the row and applies the current layer
 * itself; later changes of the layer arrive through the camera's event.
 */
#include "battlefield/overhead/PanelResourceGrow.hpp"

#include "base/text.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/client_settings.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

namespace {

/// From 1 to 3.
size_t GradeOfDeposit(const path::ResourceDisAttr& deposit) {
  const std::string levels = ClientSetting("eResLevelDefine").value_or("");
  for (const auto& row : ParseRows(levels, ",", "|")) {  // goods, first level, second level
    // With a row of 5,100,200, a total of 100 gives 1, 199 gives 2 and 200 gives 3. Goods without
    // a complete row fall through to 1.
    if (row.size() == 3 && row[0] == deposit.resId) return deposit.total <= row[1] ? 1 : deposit.total < row[2] ? 2 : 3;
  }
  return 1;
}

}  // namespace

COMPONENT(PanelResourceGrow) { Bind<&Self::_objProtoItem, &Self::_offsetTrans>(type); }

std::vector<std::string> PanelResourceGrow::IconsOf(const path::ResourceGrowAttr& attr) {
  std::vector<path::ResourceDisAttr> deposits(attr.growattrs.begin(), attr.growattrs.end());
  // Sorted by resource, so that icons of one kind stand together whatever the order in the data.
  std::ranges::stable_sort(deposits, {}, &path::ResourceDisAttr::resId);
  std::vector<std::string> icons;
  for (const auto& deposit : deposits) {
    // Goods that the tables don't know get no icon.
    if (const path::Goods* goods = GoodsManager::GetGoods(deposit.resId))
      icons.insert(icons.end(), GradeOfDeposit(deposit), goods->icon.Get() + "_s");
  }
  return icons;
}

void PanelResourceGrow::InitData(const Vec3& logicPos, const path::ResourceGrowAttr& attr, bool isCity) {
  _logicPos = logicPos + Vec3{0, 5, isCity ? -20.f : 0.f};
  FillRows<SpriteWidget>(_offsetTrans, _objProtoItem, IconsOf(attr),
                         [](SpriteWidget& icon, const std::string& name) { icon.SetSprite(name); });
  OnLayerChange(0, ZoomLayerIndex());
}

void PanelResourceGrow::Start() {
  if (const auto camera = TerrainCamera::Instance()) camera->OnLayerChange.Add(this, &Self::OnLayerChange);
}

void PanelResourceGrow::OnLayerChange(int32_t, int32_t layer) {
  // The index is clamped, so layers above 3 share the last offset; the scale isn't, and layer 2
  // gives 0.7.
  constexpr float layerHeights[] = {-30, -30, -60, -130};
  const float scale = 1 - 0.15f * static_cast<float>(layer);
  GetObject().SetScale({scale, scale, 1});
  StandAt(TerrainCamera::LogicPosToWorldPos(_logicPos + Vec3{0, 0, layerHeights[std::clamp(layer, 0, 3)]}));
}

}  // namespace kx
