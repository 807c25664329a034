/*
 * Fills two pages of details: the units aboard a carrier, and stored goods sorted under headings.
 * Cargo is looked up weapon by weapon, and an id without a weapon adds neither a row nor load.
 * Both kinds of storage end in one private routine, which first sorts the items into groups and
 * then writes the groups in a fixed order. When BeginFilling returns false, no rows are written.
 */
#include "battlefield/detail/list_pages.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {

namespace {

// The order here is that of the headings on the page, and each value is an index into
// STORAGE_TITLES. A new group goes before StorageGroups, which is the count, and needs its title
// at the same place.
enum StorageGroup { ResourceGoods, SupplyGoods, LandArms, AirArms, ShipArms, StorageGroups };
constexpr const char* STORAGE_TITLES[StorageGroups] = {"ACTOR_DETAIL_INFO_RESOURCE", "ACTOR_DETAIL_INFO_SUPPLY_GOODS",
                                                       "ACTOR_DETAIL_INFO_LAND_ARM", "ACTOR_DETAIL_INFO_AIR_ARM",
                                                       "ACTOR_DETAIL_INFO_SHIP_ARM"};

// An army type below 1 marks goods that are no arms, sorted by their goods type; the others go by
// the service of their army type. What fits nowhere yields no group, and Fill leaves it out.
std::optional<StorageGroup> StorageGroupOf(const path::Goods& goods) {
  constexpr int32_t SUPPLY = 1, RESOURCE = 2;
  if (goods.armyType < 1) {
    if (goods.goodsType == RESOURCE) return ResourceGoods;
    if (goods.goodsType == SUPPLY) return SupplyGoods;
    Log::Error("Invalid good：{} , {}", goods.id, goods.name.Get());
  } else if (const auto* kind = ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(goods.armyType)) {
    if (kind->serviceType == ActorKinds::SERVICE_ARMY) return LandArms;
    if (kind->serviceType == ActorKinds::SERVICE_AIR) return AirArms;
    if (kind->serviceType == ActorKinds::SERVICE_NAVY) return ShipArms;
    Log::Error("Invalid arm：{} , {}", goods.id, goods.name.Get());
  }
  return {};
}

const char* TitleOfCargo(int32_t carrierArmyType) {
  constexpr int32_t AIRCRAFT_CARRIER = 201, TROOPSHIP = 208;
  if (ActorKinds::IsTransportAirTp(carrierArmyType) || carrierArmyType == TROOPSHIP)
    return "ACTOR_DETAIL_INFO_LAND_TROOP";
  return carrierArmyType == AIRCRAFT_CARRIER ? "ACTOR_DETAIL_INFO_AIR_TROOP" : "";
}

}  // namespace

COMPONENT(PanelActorDetail_CarrierArmyInfo) { type.Extends<PanelActorDetail_Info>(); }
COMPONENT(PanelActorDetail_StorageInfo) { type.Extends<PanelActorDetail_Info>(); }

void PanelActorDetail_CarrierArmyInfo::SetData(const WeaponInfoBean* weapon, const Cargo& carrierInfo) {
  // BeginFilling stands first in the condition, so it runs even when there is no weapon or no
  // cargo to list.
  if (!BeginFilling() || !weapon || carrierInfo.IsEmpty()) return;
  Items rows;
  for (const auto& [id, count] : carrierInfo) {
    // The third column is the load of the whole row: 4 units of body type 3 show 12. Widening
    // before the product keeps it from overflowing 32 bits.
    if (const WeaponInfoBean* aboard = ActorKinds::FindWeapon(id))
      rows.push_back({aboard->name, std::to_string(count), std::to_string(int64_t{aboard->bodyType} * count)});
  }
  GenerateOneTypeInfoS(TitleOfCargo(weapon->armyType), rows, "PanelActorDetail_SubTitle1",
                       "PanelActorDetail_SubTitle2");
}

void PanelActorDetail_CarrierArmyInfo::SetCarrierInfo(const WeaponInfoBean* weapon, const Cargo& carrierInfo,
                                                      int32_t maxLoad, int32_t extMaxLoad) {
  if (!_lblLoadInfo) return;
  _lblLoadInfo->SetText(weapon ? Format(Localization::Get("PanelActorDetail_CarrierInfo"), GetCurrLoadNum(carrierInfo),
                                        int64_t{maxLoad} + extMaxLoad)
                               : "");
}

int64_t PanelActorDetail_CarrierArmyInfo::GetCurrLoadNum(const Cargo& carryInfo) {
  int64_t load = 0;
  for (const auto& [id, count] : carryInfo) {
    if (const WeaponInfoBean* aboard = ActorKinds::FindWeapon(id)) load += int64_t{aboard->bodyType} * count;
  }
  return load;
}

void PanelActorDetail_StorageInfo::SetData(const Map<int32_t, int32_t>& storeInfo) {
  List<ls::protocol::view::PStorageItem> items;
  // A troop's goods come without a limit. The -1 in its place never shows, as the pattern "{0}"
  // uses the amount alone.
  for (const auto& [id, count] : storeInfo) items.Add({id, count, -1});
  Fill(items, "{0}");
}

void PanelActorDetail_StorageInfo::SetData(const List<ls::protocol::view::PStorageItem>& storeInfo,
                                           const MapObjId& mapObjId) {
  const bool isEnlarged = ActorKinds::IsMyId(mapObjId.owner) && GameLobbyManager::RoleData.vipLevel >= 1;
  Fill(storeInfo, isEnlarged ? "{0}/[66CC00]{1}[-]" : "{0}/{1}");
}

void PanelActorDetail_StorageInfo::Fill(const List<ls::protocol::view::PStorageItem>& items, const char* pattern) {
  if (!BeginFilling()) return;
  std::array<Items, StorageGroups> groups;
  for (const auto& item : items) {
    const path::Goods* goods = GoodsManager::GetTGoods().Get(item.goodsId);
    const auto group = goods ? StorageGroupOf(*goods) : std::nullopt;
    if (!group) continue;
    const std::string amount = UIManager::ChangeNumToFormatText(item.curNum);
    // Only resources go through the pattern: 5 of 100 becomes "5/100", while supplies and arms
    // show the bare amount.
    groups[*group].push_back({goods->name, group == ResourceGoods
                                               ? Format(pattern, amount, UIManager::ChangeNumToFormatText(item.maxNum))
                                               : amount});
  }
  // Groups are written after all items are sorted, so the order of the input doesn't matter
  // between groups, and an empty group gets no heading.
  for (size_t group = 0; group < groups.size(); ++group) {
    if (!groups[group].empty()) GenerateOneTypeInfo(STORAGE_TITLES[group], groups[group]);
  }
}

}  // namespace kx
