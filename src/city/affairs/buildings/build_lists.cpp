/*
 * Orders the areas, centres, buildings and works shown on the page, and judges what can be built
 * or raised. Sorting works through keys: a KeyOf function turns a record into a number or tuple,
 * and a stable sort leaves ties as the server sent them. ListBuildings merges standing buildings
 * with the kinds on offer, and GroupOf ranks both on one scale with the help of CanLevelUpOrBuild.
 * No state is kept here; results follow from the RightData passed in and from the configured
 * kinds.
 */
#include "city/affairs/buildings/build_lists.hpp"

#include <algorithm>

#include "battlefield/hud/lists/listed.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"

namespace kx::build_lists {
namespace {

using ls::protocol::globallist::CityAreaCenter;

// The place of the army type in the table weighs more than the instance, as long as instances stay
// below STEP. A resource area with instance 1200 stands at place 2 and gets 2 * 500,000 + 1200 =
// 1,001,200. A type outside the table ranks with the cities.
int64_t KeyOfCentre(const CityAreaCenter& centre) {
  using path::eArmyType;
  constexpr int32_t ARMY_TYPES[] = {eArmyType::CityArea, eArmyType::VillageArea, eArmyType::ResourceArea,
                                    eArmyType::FortArea, eArmyType::PortArea};
  constexpr int64_t STEP = 500'000;
  const auto place = std::ranges::find(ARMY_TYPES, listed::ArmyTypeOf(centre.weapType));
  return centre.id.instance + (place == std::end(ARMY_TYPES) ? 0 : (place - ARMY_TYPES) * STEP);
}

// Reads the first centre only, so the centres must be sorted already. An area of type 2 whose
// first centre has instance 300 gets 100,300; one without a centre gets its bare type step,
// 100,000. The capital's 0 puts its area in front.
int64_t KeyOfArea(const CityList& area) {
  constexpr int64_t STEP = 50'000;
  const auto first = std::ranges::find_if(area.centers, IsCentreKind, &CityAreaCenter::weapType);
  if (first == area.centers.end()) return area.type * STEP;
  return first->isCapital ? 0 : area.type * STEP + first->id.instance;
}

/// Buildings and kinds name their next level alike.
template <class Offer>
bool CanRise(const RightData& data, const Offer& offer, int32_t weapType, int32_t level) {
  // Without a configured weapon there is no level limit, and only price and conditions decide.
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weapType);
  if ((weapon && level >= weapon->maxLevel) || data.money < offer.money) return false;
  // A price of 0 or less counts as held even when that stock is missing from the reply; a positive
  // one needs a stock that covers it.
  const auto isHeld = [&](const auto& part) {
    const auto* stock = data.ress.Find(part.first);
    return part.second <= 0 || (stock && stock->num >= part.second);
  };
  return std::ranges::all_of(offer.conditions, &ls::protocol::army::UnLockCondition::state) &&
         std::all_of(offer.ress.begin(), offer.ress.end(), isHeld);
}

/// The groups of the common order.
enum class Group {
  Centre,
  Pacifying,
  Converting,
  Building,
  Upgrading,
  Demolishing,
  Ruin,
  Affordable,
  Upgradable,
  Waiting,
  Unaffordable,
  Locked,
  Complete
};

// Expects exactly one of the two records to be filled: without _buidInfo it reads _mapInfo
// unchecked.
Group GroupOf(const RightData& data, const BuildId& entry) {
  if (const auto& kind = entry._buidInfo) {
    return !kind->IsOffered()               ? Group::Locked
           : CanLevelUpOrBuild(data, *kind) ? Group::Affordable
                                            : Group::Unaffordable;
  }
  // The order of the rows is the precedence: a building whose state matches two of them takes the
  // earlier group.
  constexpr std::pair<int32_t, Group> BY_STATE[] = {
      {MapObjState::Pacifying, Group::Pacifying},    {MapObjState::RebuildingToCity, Group::Converting},
      {MapObjState::Destroying, Group::Demolishing}, {MapObjState::Buiding, Group::Building},
      {MapObjState::Leveluping, Group::Upgrading},   {MapObjState::RUIN, Group::Ruin}};
  const CurrBuildInfo& building = *entry._mapInfo;
  // Tested before the states, so a centre keeps the top place even while it is a ruin or being
  // converted.
  if (IsCentreKind(building.weapType)) return Group::Centre;
  for (const auto& [state, group] : BY_STATE) {
    if (MapObjState::Has(building.state, state)) return group;
  }
  if (CanLevelUpOrBuild(data, building)) return Group::Upgradable;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(building.weapType);
  // Waiting means that a next level exists but something for it is lacking; Complete means that
  // the highest level is reached.
  return !weapon || building.level < weapon->maxLevel ? Group::Waiting : Group::Complete;
}

/// The common order goes by groups. The other goes by kinds, and only puts the locked ones last. Within a group, kinds
/// that can be built stay in the server's order.
std::tuple<Group, int32_t, int32_t> KeyOfEntry(const RightData& data, const BuildId& entry, OrderType order) {
  // Group() is the value 0 and so ranks before Locked. By kind, an offered kind of type 7 gets (0,
  // 7, 0) and a standing building of that type with instance 31 gets (0, 7, 31), which puts them
  // side by side.
  const Group group = GroupOf(data, entry);
  const bool isGrouped = order != OrderType::Type || group == Group::Locked;
  if (entry._buidInfo) return isGrouped ? std::tuple(group, 0, 0) : std::tuple(Group(), entry._buidInfo->type, 0);
  return {isGrouped ? group : Group(), entry._mapInfo->weapType, entry._mapInfo->mapObjId.instance};
}

}  // namespace

// Compares identity and not content, so an entry still matches after its level or state has
// changed. A kind and a building raised from it are different entries.
bool BuildId::IsSame(const BuildId& other) const {
  if (_isMapObj != other._isMapObj) return false;
  return _isMapObj ? _mapInfo->mapObjId == other._mapInfo->mapObjId : _buidInfo->type == other._buidInfo->type;
}

void SortCities(List<CityList>& areas) {
  // The centres go first because KeyOfArea looks at the first one of each area.
  for (CityList& area : areas) std::ranges::stable_sort(area.centers, {}, KeyOfCentre);
  std::ranges::stable_sort(areas, {}, KeyOfArea);
}

std::vector<BuildId> ListBuildings(const RightData& data, OrderType order, int32_t mapType) {
  std::vector<BuildId> entries;
  // With 5 plots and 5 entries, one of which is the centre, 4 plots are taken and kinds are still
  // offered; a sixth entry ends the offer.
  for (const auto& [id, building] : data.currBuildInfoMap) entries.push_back({true, building, {}, mapType});
  // The centre is among the buildings, so with as many of them as plots there is one left.
  if (PlotsOf(FindCentre(data)) >= std::ssize(entries)) {
    for (const CreateUnitInfo& kind : data.createUnitInfoList) {
      if (kind.currnum != kind.maxnum) entries.push_back({false, {}, kind, mapType});
    }
  }
  std::ranges::stable_sort(entries, {}, [&](const BuildId& entry) { return KeyOfEntry(data, entry, order); });
  return entries;
}

std::vector<CurrBuildInfo> ListWorks(const RightData& data) {
  std::vector<CurrBuildInfo> works;
  for (const auto& [id, building] : data.currBuildInfoMap) {
    if (building.currState.type != 0 && building.currState.type != MapObjState::Repairing) works.push_back(building);
  }
  // The key is the time already spent, negated: 30 left of 100 gives -70 and 90 left of 100 gives
  // -10, so the work that has run longest comes first.
  std::ranges::stable_sort(works, {},
                           [](const auto& work) { return work.currState.restTime - work.currState.tatalTime; });
  return works;
}

bool IsCentreKind(int32_t weapType) { return ActorKinds::IsCenterBuildingTp(listed::ArmyTypeOf(weapType)); }

// The result points into data, so it must not outlive it.
const CurrBuildInfo* FindCentre(const RightData& data) {
  for (const auto& [id, building] : data.currBuildInfoMap) {
    if (IsCentreKind(building.weapType)) return &building;
  }
  return nullptr;
}

int32_t PlotsOf(const CurrBuildInfo* centre) {
  return centre ? CommonInfoManager::GetCenterCityCanBuildNum()[centre->weapType] : 0;
}

bool IsBlocked(const CurrBuildInfo& centre) {
  // Ruin is read from the lasting state, the other obstacles from the current work.
  const int32_t work = centre.currState.type;
  return MapObjState::Has(centre.state, MapObjState::RUIN) || work == MapObjState::Destroying ||
         work == MapObjState::RebuildingToCity || work == MapObjState::RebuildingToDistrict ||
         work == MapObjState::Pacifying;
}

bool CanLevelUpOrBuild(const RightData& data, const CurrBuildInfo& building) {
  return CanRise(data, building, building.weapType, building.level);
}

// A kind counts as level 0, so the same test asks whether its first level can be paid for.
bool CanLevelUpOrBuild(const RightData& data, const CreateUnitInfo& kind) { return CanRise(data, kind, kind.type, 0); }

std::string WorkName(const CurrBuildInfo& building) {
  // The same work has other names at a centre than at a common building, so these cases are
  // settled before the general text is asked for.
  const int32_t work = building.currState.type;
  const bool isCentre = IsCentreKind(building.weapType);
  if (work == MapObjState::Pacifying && !isCentre) return Localization::Get("PROGRESS_TYPE_REBUILD");
  if (work == MapObjState::Destroying && isCentre) {
    return Localization::Get(ActorKinds::IsMyGangId(building.mapObjId.owner) ? "BuildingStatus_10"
                                                                             : "BuildingStatus_8");
  }
  const std::string name = PanelActorHead::GetProcessString(work);
  return name == "--" ? "" : name;
}

}  // namespace kx::build_lists
