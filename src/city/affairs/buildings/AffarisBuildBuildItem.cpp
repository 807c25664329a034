/*
 * Turns one entry of a centre's building list into a card, either for a building that stands or
 * for a kind that can be built. SetData picks the branch by `_isMapObj`, works out a single status
 * line from the centre's state and its waiting queue, fills the rest and then decides whether the
 * card can be chosen. The status helpers test their cases in order of precedence, and the first
 * that fits gives the text. ShowBuilding reads that text back from the label, so it has to be set
 * first.
 */
#include "city/affairs/buildings/AffarisBuildBuildItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/construction/building_texts.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/SetGreyed.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using build_lists::BuildId;
using build_lists::CreateUnitInfo;
using build_lists::CurrBuildInfo;
using build_lists::RightData;
using ls::protocol::army::ToBuildState;
using ls::protocol::globallist::WaitQueueBean;

/// What the player can do, what keeps him from it, and what happens by itself.
std::string Invitation(const char* key) { return "[39C900]" + Localization::Get(key); }
std::string Obstacle(const char* key) { return "[FF2F2F]" + Localization::Get(key); }
std::string Outlook(const char* key) { return Localization::Get(key); }

// This and BelongsToGang take null as a no, so the result of FindCentre can be passed on without a
// check.
bool LiesInRuins(const CurrBuildInfo* building) {
  return building && MapObjState::Has(building->state, MapObjState::RUIN);
}
bool BelongsToGang(const CurrBuildInfo* building) {
  return building && ActorKinds::IsMyGangId(building->mapObjId.owner);
}
bool HasNoOwner(const BuildId& entry) { return entry._mapType == build_lists::CityListArea::NoOwner; }

// A weapType without a config entry never counts as being at its highest level.
bool IsAtHighestLevel(const CurrBuildInfo& building) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(building.weapType);
  return weapon && building.level >= weapon->maxLevel;
}

// Needs an entry with `_mapInfo` set. Work under way comes first, then ruins, then a waiting order
// to tear down, then what holds the whole area back, and last the building's own level-up.
std::string StatusOfBuilding(const BuildId& entry, const RightData& data) {
  const CurrBuildInfo &building = *entry._mapInfo, *centre = build_lists::FindCentre(data);
  const bool isCentre = build_lists::IsCentreKind(building.weapType);
  const bool isBlocked = centre && build_lists::IsBlocked(*centre);
  // Matches the kind of work and this very building, so an order for a neighbour doesn't count.
  const auto awaits = [&](int32_t work) {
    return std::ranges::any_of(data.waitQueue, [&](const WaitQueueBean& order) {
      return order.type == work && order.mapObjId == building.mapObjId;
    });
  };
  if (std::string work = build_lists::WorkName(building); !work.empty()) return work;
  // A blocked centre keeps its other buildings from being restored, yet the centre itself can
  // still be, or the block could hide the way out. Other ruins fall through to the obstacles
  // below.
  if (LiesInRuins(&building) && (!isBlocked || isCentre)) {
    if (awaits(MapObjState::Pacifying)) return Outlook(isCentre ? "BuildingStatus_Wait_5" : "BuildingStatus_Wait_3");
    return Invitation(isCentre ? "BuildingStatus_22" : "BuildingStatus_21");
  }
  if (awaits(MapObjState::Destroying)) {
    if (!isCentre) return Outlook("BuildingStatus_Wait_4");
    return Outlook(BelongsToGang(&building) ? "BuildingStatus_Wait_8" : "BuildingStatus_Wait_9");
  }
  // Reached by a building that isn't itself an unblocked ruin; here it is the centre's ruin that
  // holds it back.
  if (LiesInRuins(centre)) return Obstacle("BuildQueue_status_8");
  if (HasNoOwner(entry)) return Obstacle("BuildingStatus_14");
  // It is paid for, so it no longer matters what is at hand.
  if (!isBlocked && awaits(MapObjState::Leveluping)) return Outlook("BuildingStatus_Wait_2");
  if (!isBlocked && build_lists::CanLevelUpOrBuild(data, building)) return Invitation("BuildingStatus_2");
  // The empty text at the highest level is what lets ShowBuilding switch on `_maxLevelObj`.
  return IsAtHighestLevel(building) ? "" : FirstUnmetCondition(building.conditions);
}

// Needs an entry with `_buidInfo` set. An empty result means that there is nothing to tell about
// this kind.
std::string StatusOfKind(const BuildId& entry, const RightData& data) {
  const CreateUnitInfo& kind = *entry._buidInfo;
  const CurrBuildInfo* centre = build_lists::FindCentre(data);
  if (kind.state.value == ToBuildState::locked) return UnmetConditions(kind.conditions);
  // At a centre of the player's gang such a kind gets a text only while the centre lies in ruins.
  // Elsewhere the one obstacle named is an area without an owner, and that needs a centre to be
  // found.
  if (kind.state.value == ToBuildState::cannot) {
    if (BelongsToGang(centre)) return LiesInRuins(centre) ? Obstacle("BuildQueue_status_8") : "";
    return centre && HasNoOwner(entry) ? Obstacle("BuildingStatus_14") : "";
  }
  if (!kind.IsOffered()) return {};
  if (LiesInRuins(centre)) return Obstacle("BuildQueue_status_8");
  // Counts what stands together with what is waiting to be built, so that orders can't be invited
  // beyond the plots. With 6 entries in the map and 2 waiting orders for other kinds, planned is
  // 8, and the invitation appears if PlotsOf gives 8 or more.
  auto planned = std::ssize(data.currBuildInfoMap);
  for (const WaitQueueBean& order : data.waitQueue) {
    if (order.type != MapObjState::Buiding) continue;
    // One waiting order of the same kind settles the text, whether or not there is room for more.
    if (order.weapType == kind.type) return Outlook("BuildingStatus_Wait_1");
    ++planned;
  }
  const bool hasRoom = centre && !build_lists::IsBlocked(*centre) && planned <= build_lists::PlotsOf(centre);
  return hasRoom ? Invitation("BuildingStatus_1") : "";
}

// At a centre of the player's gang even a kind marked `cannot` may be chosen; elsewhere IsOffered
// decides for the other states and `cannot` is refused.
bool CanBeChosen(const CreateUnitInfo& kind, const RightData& data) {
  return kind.state.value == ToBuildState::cannot ? BelongsToGang(build_lists::FindCentre(data)) : kind.IsOffered();
}

}  // namespace

COMPONENT(AffarisBuildBuildItem) {
  Bind<&Self::_lbName, &Self::_lbLv, &Self::_lbState, &Self::_lbTime, &Self::_lbHad, &Self::_texIcon, &Self::_bg,
       &Self::_product, &Self::_bloodSlider, &Self::_repariObj, &Self::_maxLevelObj, &Self::_kindObj,
       &Self::OnShowDetail>(type);
}

void AffarisBuildBuildItem::SetData(const BuildId& entry, const RightData& data) {
  _type = entry._isMapObj ? entry._mapInfo->weapType : entry._buidInfo->type;
  _texIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(_type)));
  // Has to come before ShowBuilding, which tests whether this label is empty.
  _lbState->SetText(entry._isMapObj ? StatusOfBuilding(entry, data) : StatusOfKind(entry, data));
  _kindObj->SetActive(!entry._isMapObj);
  entry._isMapObj ? ShowBuilding(*entry._mapInfo) : ShowKind(*entry._buidInfo);
  SetCanSelected(entry._isMapObj || CanBeChosen(*entry._buidInfo, data));
}

void AffarisBuildBuildItem::ShowBuilding(const CurrBuildInfo& building) {
  _lbName->SetText(NameToShow(building.name));
  _lbLv->SetText(Format("Lv.{0}", building.level));
  _bloodSlider->GetObject().SetActive(building.currHp != building.maxHp);
  // With a maxHp of 0 the bar is set to full instead of taking a share of nothing.
  _bloodSlider->SetValue(building.maxHp == 0 ? 1 : ShareOf(building.currHp, building.maxHp));
  _repariObj->SetActive(MapObjState::Has(building.state, MapObjState::Repairing));
  // The mark gives way to any status text, such as work under way or ruins.
  _maxLevelObj->SetActive(IsAtHighestLevel(building) && _lbState->Text().empty());
  FreshProceIcon(building);
}

// Switches off the parts that a building shown earlier on the same card may have left on.
void AffarisBuildBuildItem::ShowKind(const CreateUnitInfo& kind) {
  _lbName->SetText(ActorKinds::GetArmyTypeString(kind.type));
  _lbLv->SetText("");
  _lbHad->SetText(BuiltCount(kind));
  _lbTime->SetText(BuildingTime(kind));
  _bloodSlider->GetObject().SetActive(false);
  _product->GetObject().SetActive(false);
  _repariObj->SetActive(false);
  _maxLevelObj->SetActive(false);
}

void AffarisBuildBuildItem::FreshProceIcon(const CurrBuildInfo& building) {
  // A ruin skips the lookup and takes the mark 0.
  const int32_t mark = LiesInRuins(&building) ? 0 : CommonInfoManager::GetWeaponProductIds()[building.weapType];
  const bool makesWeapons = mark == CommonInfoManager::MAKES_WEAPONS;
  _product->GetObject().SetActive(makesWeapons || mark == CommonInfoManager::MAKES_TROOPS);
  // The suffix marks a building that is producing: a weapon maker has "affairs_weapon1" while
  // isProduce is 1 and "affairs_weapon" otherwise.
  _product->SetSprite(std::string(makesWeapons ? "affairs_weapon" : "affairs_army") +
                      (building.isProduce == 1 ? "1" : ""));
  _product->SetColor(Style::GetColor(building.isProduce == 1 ? "good" : "text-faint"));
}

// Keeps the flag for GetCanSelect in step with the look and the button, so all of them have to
// change here together.
void AffarisBuildBuildItem::SetCanSelected(bool canBuild) {
  _canSelect = canBuild;
  SetGreyed(&_texIcon->GetObject(), !canBuild);
  _texIcon->SetAlpha(canBuild ? 1 : 0.45f);
  GetObject().Get<Button>()->SetEnabled(canBuild);
}

void AffarisBuildBuildItem::OnShowDetail() {
  // `_type` comes from the last SetData; without a config entry for it, the press does nothing.
  const WeaponInfoBean* building = ActorKinds::FindWeapon(_type);
  if (building) UIManager::ShowInfo(building->explain);
}

}  // namespace kx
