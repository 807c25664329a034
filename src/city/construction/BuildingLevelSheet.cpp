/*
 * Fills the parts of a window that describe one level of a building. ShowBuilding has to come
 * first, because it stores the weapon type and the territory with which ShowFigures finds its
 * table row and works out hourly yields. ShowRequirement, ShowPrice and HidePrice need neither of
 * the two: they fill their own parts and switch them on or off.
 */
#include "city/construction/BuildingLevelSheet.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "city/construction/shortage.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(BuildingLevelSheet) {
  Bind<&Self::_lbLevel, &Self::_btnCommit, &Self::_stocks, &Self::_lbName, &Self::_info, &Self::_lbLevelUpRequirement,
       &Self::_lbShortage, &Self::_icon, &Self::_itemObj, &Self::_costItem, &Self::_requirementPart, &Self::_costPart>(
      type);
}

void BuildingLevelSheet::ShowBuilding(int32_t weaponType, const std::string& name, const Vector2D& place) {
  _weaponType = weaponType;
  _terrainId = GetTerrainId(place);
  _lbName->SetText(name);
  // A type that the table doesn't know leaves the picture and the description as they were; the
  // name is set all the same.
  if (const WeaponInfoBean* building = ActorKinds::FindWeapon(weaponType)) {
    _icon->SetTexture(PortraitOf(building));
    _info->SetText(building->description);
  }
}

int32_t BuildingLevelSheet::GetTerrainId(const Vector2D& place) {
  // Key points count in columns and rows, so the place is divided by the cell size before the two
  // are compared: (640, 128) is measured as column 10, row 2.
  constexpr float CELL = 64;
  if (!TerrainDatabase::MapSet()) return 0;
  const List<int32_t>& keyPoints = TerrainDatabase::Map()._keyPoints;
  const auto nearest = std::ranges::min_element(keyPoints, {}, [&](int32_t code) {
    const auto point = path::KeyPoint::FromCode(code);
    return std::hypot(static_cast<float>(point.column) - place.x / CELL,
                      static_cast<float>(point.row) - place.y / CELL);
  });
  // On an empty list min_element returns the end, which must not be dereferenced.
  return nearest == keyPoints.end() ? 0 : *nearest;
}

// Empty if the name isn't a number, no map is set, the territory has no entry or its entry lacks
// this resource. ShowFigures then shows the fields just as the table has them.
std::optional<int32_t> BuildingLevelSheet::GetBaseData(const std::string& name) const {
  const auto id = TryParse<int32_t>(name);
  const auto* ground = id && TerrainDatabase::MapSet() ? TerrainDatabase::ResDis().info.Find(_terrainId) : nullptr;
  if (!ground) return {};
  const auto deposit = std::ranges::find(ground->growattrs, *id, &path::ResourceDisAttr::resId);
  return deposit == ground->growattrs.end() ? std::nullopt : std::optional(deposit->total);
}

const path::BuildingCost* BuildingLevelSheet::ShowFigures(int32_t level, bool withGains) {
  const auto& costs = ResourceLoader::ConfigSets()._configBuildingCost;
  const path::BuildingCost* row = costs.Get(GameLobbyManager::CurrentBattlefield(), _weaponType, level);
  if (!row) return nullptr;
  std::vector<std::vector<std::string>> figures;  // name, value, gain
  for (const std::string& entry : Split(row->levelUpResult.Get(), "#")) {
    std::vector<std::string> fields = Split(entry, "|");
    // The lines below index three fields, so an entry with another count is logged and passed over
    // while the rest are still shown.
    if (fields.size() != 3) {
      Log::Error("upgrade error:id={},level={},levelUpResult={}.The format should be x|x|x#x|x|x.", row->buildingId,
                 row->level, row->levelUpResult.Get());
      continue;
    }
    // For what the ground yields, the second and third fields are factors of that yield. With a
    // yield of 200, factors of 0.5 and 0.1 become 100 and +20 an hour.
    if (const auto yield = GetBaseData(fields[0])) {
      const auto perHour = [&](const std::string& factor) {
        return ToText(static_cast<float>(*yield) * ParseOr(factor, 0.0f)) + "/" + Localization::Get("CN_TIME_H");
      };
      fields = {Localization::Get("PanelUpgradeCommonBuilding_" + fields[0]), perHour(fields[1]),
                fields[2].empty() ? "" : "+" + perHour(fields[2])};
    }
    // Emptied and not removed, since the row filler below reads all three fields of each line.
    if (!withGains) fields[2].clear();
    figures.push_back(std::move(fields));
  }
  FillRows(_itemObj->Parent(), _itemObj, figures, [](const Ref<Object>& line, const std::vector<std::string>& fields) {
    line->Find("Label")->Get<Label>()->SetText(fields[0]);
    line->Find("Label1")->Get<Label>()->SetText(fields[1]);
    line->Find("Label2")->Get<Label>()->SetText(fields[2]);
  });
  return row;
}

void BuildingLevelSheet::ShowRequirement(const std::string& text) {
  _requirementPart->SetActive(!text.empty());
  _lbLevelUpRequirement->SetText(text);
}

void BuildingLevelSheet::ShowPrice(double seconds, const Stocks& price, const Stocks& held, const MapObjId& site) {
  std::vector<CostLine> lines = CostLines(price, held);
  if (seconds != 0) lines.insert(lines.begin(), TimeLine(seconds));
  _costPart->SetActive(true);
  FillCosts(_costItem->Parent(), _costItem, lines);
  const std::string hindrance = ExplainHindrance(site, price, held);
  _lbShortage->SetText(hindrance);
  _lbShortage->GetObject().SetActive(!hindrance.empty());
  // Only the look follows the hindrance. The button isn't disabled here, so that is left to the
  // windows built on this sheet.
  _btnCommit->SetSkin(hindrance.empty() ? "button.primary" : "button.idle");
}

void BuildingLevelSheet::HidePrice() {
  _costPart->SetActive(false);
  _lbShortage->GetObject().SetActive(false);
}

}  // namespace kx
