#pragma once

#include "city/construction/PanelPart_CityStocks.hpp"

namespace kx {

/// What the windows share that tell of one level of a building: its picture, its figures and its price. They are made
/// of the piece `BuildingSheet`.
class BuildingLevelSheet : public Component {
  COMPONENT_CLASS(BuildingLevelSheet);

 protected:
  /// `place` decides what the ground yields for works.
  void ShowBuilding(int32_t weaponType, const std::string& name, const Vector2D& place);
  /// The figures of a level, with what the next one adds if asked. Null, and nothing, where the table has no such row.
  const path::BuildingCost* ShowFigures(int32_t level, bool withGains);
  void ShowRequirement(const std::string& text);
  /// With how to get what it lacks. `site` is the building, or the centre that gets it.
  void ShowPrice(double seconds, const Stocks& price, const Stocks& held, const MapObjId& site);
  void HidePrice();

  Ref<Label> _lbLevel;
  Ref<Button> _btnCommit;
  Ref<PanelPart_CityStocks> _stocks;

 private:
  /// The territory whose centre is nearest; 0 on a map without any.
  static int32_t GetTerrainId(const Vector2D& place);
  /// What the ground yields in an hour, where `name` is the id of something that it has.
  std::optional<int32_t> GetBaseData(const std::string& name) const;

  Ref<Label> _lbName, _info, _lbLevelUpRequirement, _lbShortage;
  Ref<TextureWidget> _icon;
  Ref<Object> _itemObj, _costItem, _requirementPart, _costPart;
  int32_t _weaponType = 0;
  int32_t _terrainId = 0;
};

}  // namespace kx
