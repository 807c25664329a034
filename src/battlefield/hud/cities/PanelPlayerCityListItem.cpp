/*
 * Shows one city in a line of the list, with its name, level, owner and kind. It keeps the whole
 * record, from which the list learns what was tapped.
 */
#include "battlefield/hud/cities/PanelPlayerCityListItem.hpp"

#include "base/format.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"

namespace kx {

COMPONENT(PanelPlayerCityListItem) {
  Bind<&Self::_lbName, &Self::_lbRoleName, &Self::_spSelected, &Self::_spCapital, &Self::_objIcon, &Self::_objIconGang,
       &Self::_objIconMiracle>(type);
}

void PanelPlayerCityListItem::SetData(const PlayerCityListItem& city) {
  constexpr int32_t WONDER = 306, GANG_CITY = 307;
  _item = city;
  _lbName->SetText(Format("{0}  (Lv.{1})", NameToShow(city.name), city.cityLevel));
  _lbRoleName->SetText(city.roleNname.Verbatim());
  _spCapital->SetActive(city.capital);
  const int32_t armyType = listed::ArmyTypeOf(city.type.weapType);
  // Exactly one of the three icons is on: 306 and 307 have their own, and any other type gets the
  // plain one.
  _objIconMiracle->SetActive(armyType == WONDER);
  _objIconGang->SetActive(armyType == GANG_CITY);
  _objIcon->SetActive(armyType != WONDER && armyType != GANG_CITY);
}

}  // namespace kx
