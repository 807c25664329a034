/*
 * Writes the owner lines of a building from its common and centre records, then decides which of
 * the parts are seen. Labels are written even when hidden, and a missing record reads as an empty
 * one.
 */
#include "battlefield/detail/PanelActorDetail_LeftMiddleInfo.hpp"

#include "app/Utility.hpp"
#include "base/format.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(PanelActorDetail_LeftMiddleInfo) {
  Bind<&Self::_attributionNameLabel, &Self::_centerLabel, &Self::_oldAttributionNameLabel, &Self::_protectTimeLabel,
       &Self::_oldAttributionObj, &Self::_protectObj>(type);
}

void PanelActorDetail_LeftMiddleInfo::SetData(const ObjectDetail& data) {
  const auto building = FirstOf(data.commonBuildingInfo);
  const auto centre = FirstOf(data.centerBuildingInfo);
  const bool isCentre = data.type == ls::protocol::view::LCMapObjInfoRes::CenterBuilding;
  const bool isProducing = !isCentre && !data.resBuildingInfo.IsEmpty();
  // A producing building never tells its former owner.
  const bool tellsFormer = !isProducing && !building.attributionNamePrev.IsEmpty();

  _attributionNameLabel->SetText(NameToShow(building.attributionName));
  _oldAttributionObj->SetActive(tellsFormer);
  _oldAttributionNameLabel->SetText(NameToShow(building.attributionNamePrev));
  // This label and the former owner are never shown together: producing rules out tellsFormer, and
  // a centre shows its leadership cost only without a former owner.
  _centerLabel->GetObject().SetActive(isProducing || (isCentre && !tellsFormer));
  _centerLabel->SetText(isProducing ? Localization::Get("ACTOR_DETAIL_MANUAL_COLLECT")
                                    : Format(Localization::Get("ACTOR_DETAIL_COST_LEADER"), centre.leadershipCost));
  // Of the centres only a city shows its protection; with no time remaining the label says that it
  // is unprotected.
  _protectObj->SetActive(isCentre && data.weaponId == Kind::CITY);
  _protectTimeLabel->SetText(centre.remainProtectTime > 0
                                 ? Utility::SecondsToTimeLeftString(static_cast<double>(centre.remainProtectTime))
                                 : Localization::Get("CityProtect_UnProtect"));
}

}  // namespace kx
