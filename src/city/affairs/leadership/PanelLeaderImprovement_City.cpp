/*
 * Fills one city card from the server's record, both when the strip is built and after a study has
 * used up some of the city's resources.
 */
#include "city/affairs/leadership/PanelLeaderImprovement_City.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "protocol/ls/globallist.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelLeaderImprovement_City) {
  Bind<&Self::_icon, &Self::_nameLabel, &Self::_levelLabel, &Self::_capitalSprite, &Self::_resSlider>(type);
}

void PanelLeaderImprovement_City::SetData(const ls::protocol::login::StudyCityInfo& city) {
  // The portrait is that of the player's own city kind, the same on each card.
  _icon->SetTexture(PortraitOf(ActorKinds::FindWeapon(ls::protocol::globallist::CityBean::MyCity)));
  _nameLabel->SetText(NameToShow(city.name));
  _levelLabel->SetText(Format("Lv.{0}", city.level));
  _capitalSprite->SetActive(city.isCapital);
  // The bar shows what is left of the city's total.
  _resSlider->SetValue(ShareOf(ToInt(city.currentResource), ToInt(city.totalResource)));
}

}  // namespace kx
