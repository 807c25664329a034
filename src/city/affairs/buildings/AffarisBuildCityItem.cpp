/*
 * Draws an area's header from all of its centres and, while it is open, one line for each of them.
 * The name, the marks and the queue numbers are worked out afresh on each SetData; nothing about
 * the area is kept here.
 */
#include "city/affairs/buildings/AffarisBuildCityItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/buildings/AffarisBuildCityDetailItem.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using ls::protocol::globallist::CityAreaCenter;
using ls::protocol::globallist::CityList;
using ls::protocol::globallist::CityListArea;

bool IsGangCity(const CityAreaCenter& centre) {
  return listed::ArmyTypeOf(centre.weapType) == path::eArmyType::GangCityArea;
}

/// After its city, or else its first centre. What has no city of the player's is named by its kind alone.
std::string NameOfArea(const CityList& area) {
  const std::string kind = Localization::Get(area.type == CityListArea::Gang      ? "CityList_GangCity"
                                             : area.type == CityListArea::NoOwner ? "CityList_NoOwnerArea"
                                                                                  : "CityList_CityArea1");
  std::string name;
  // A city replaces whatever was found before it, while another centre counts only as long as the
  // name is empty. Centre A followed by city B gives B's name, and so does B followed by A. An
  // area without centres gets an empty name.
  for (const CityAreaCenter& centre : area.centers) {
    const int32_t armyType = listed::ArmyTypeOf(centre.weapType);
    if (IsGangCity(centre) || area.type != CityListArea::City) {
      name = kind;
    } else if (ActorKinds::IsCity(armyType) || (name.empty() && ActorKinds::IsCenterBuildingTp(armyType))) {
      name = NameToShow(centre.name) + kind;
    }
  }
  return name;
}

AffarisBuildCityDetailItem::Queues SumOfQueues(const CityList& area) {
  AffarisBuildCityDetailItem::Queues sums;
  // Starts with the queues hidden, as ShowQueues shows those of state 0.
  sums.fill({.state = 1});
  for (const CityAreaCenter& centre : area.centers) {
    const auto queues = AffarisBuildCityDetailItem::QueuesOf(centre);
    for (size_t i = 0; i < sums.size(); ++i) {
      sums[i].idleNum += queues[i].idleNum;
      // One centre with state 0 is enough to show the sum. If two centres have idleNum 1 and 2 and
      // only the second has state 0, the header shows 3, since the places are added whatever the
      // state.
      if (queues[i].state == 0) sums[i].state = 0;
    }
  }
  return sums;
}

}  // namespace

COMPONENT(AffarisBuildCityItem) {
  Bind<&Self::_name, &Self::_arrow, &Self::_gangItem, &Self::_centerObj, &Self::_padObj, &Self::_grid,
       &Self::_detailObj, &Self::_item>(type);
}

void AffarisBuildCityItem::SetData(const CityList& info, bool showDetail, const std::optional<MapObjId>& selected) {
  _name->SetText(NameOfArea(info));
  _gangItem->SetActive(std::ranges::any_of(info.centers, IsGangCity));
  _centerObj->SetActive(std::ranges::any_of(info.centers, &CityAreaCenter::isCapital));
  _padObj->SetActive(std::ranges::any_of(info.centers, [](const CityAreaCenter& centre) {
    return CommonInfoManager::GetInternalAffarisBuildPads().Contains(centre.id);
  }));
  AffarisBuildCityDetailItem::ShowQueues(_grid, SumOfQueues(info));
  _arrow->SetSprite(showDetail ? "arrow-down" : "arrow-right");
  _detailObj->SetActive(showDetail);
  // The lines of a folded area are left as they were; they are hidden and get filled when it
  // opens.
  if (!showDetail) return;
  FillRows<AffarisBuildCityDetailItem>(_detailObj, _item, info.centers,
                                       [&](AffarisBuildCityDetailItem& line, const CityAreaCenter& centre) {
                                         // With nothing selected the comparison is false for every
                                         // centre.
                                         line.SetData(centre, centre.id == selected);
                                       });
}

}  // namespace kx
