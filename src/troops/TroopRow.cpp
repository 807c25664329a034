/*
 * Fills one row with a troop's names, size, technology, supplies and officer, and keeps whether
 * the row is selected. Show and SetSelectedState are independent: a row that gets another troop
 * keeps its selection until SetSelectedState is called.
 */
#include "troops/TroopRow.hpp"

#include "battlefield/detail/TroopSizeBar.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "officer/PanelPart_Officer.hpp"
#include "protocol/ls/supply.hpp"
#include "troops/production.hpp"

namespace kx {
namespace {

// The text is red below a fifth of the capacity: 19 of 100 is red, 21 isn't. With a capacity of 0,
// an amount of 0 isn't below the limit, so it isn't red.
std::string CarriedText(int32_t amount, int32_t capacity) {
  constexpr float MIN_SUPPLY_FAT = 0.2f;
  return InRed(UIManager::ChangeNumToFormatText(amount) + "/" + UIManager::ChangeNumToFormatText(capacity),
               static_cast<float>(amount) < static_cast<float>(capacity) * MIN_SUPPLY_FAT);
}

}  // namespace

COMPONENT(TroopRow) {
  Bind<&Self::_lbName, &Self::_lbRoleName, &Self::_numLb, &Self::_lbFoodVal, &Self::_lbAmmoVal, &Self::_lbFuelVal,
       &Self::_lbTechLevel, &Self::_texIcon, &Self::_spGangFlag, &Self::_spTechQuality, &Self::_check, &Self::_size,
       &Self::_spBackground, &Self::_officerPart>(type);
}

void TroopRow::Show(const ls::protocol::supply::ArmySupplyBean& troop) {
  _lbName->SetText(TroopTitle(troop.name, troop.num, troop.weaponType));
  _lbRoleName->SetText(NameToShow(troop.roleName));
  _numLb->SetText(ToText(troop.num));
  _size->UpdateLevelUpProgress(troop.weaponType, troop.num, troop.woundedNum);
  _texIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(troop.weaponType)));
  ShowTroopLevel(*_spGangFlag, troop.armyLevel);
  ShowTechOf(troop.id, troop.weaponType, _lbTechLevel, _spTechQuality);
  _lbFoodVal->SetText(CarriedText(troop.food, troop.maxfood));
  _lbAmmoVal->SetText(CarriedText(troop.bullet, troop.maxbullet));
  _lbFuelVal->SetText(CarriedText(troop.fuel, troop.maxfuel));
  _officerPart->SetData(troop.officerType);
}

void TroopRow::SetSelectedState(bool flag) {
  _bSelected = flag;
  _spBackground->SetActive(flag);
  _check->SetSkin(flag ? "check.on" : "check");
}

// The level becomes part of the sprite's name: 3 asks for troop_level3.
void ShowTroopLevel(SpriteWidget& stripes, int32_t level) { stripes.SetSprite(Format("troop_level{0}", level)); }

}  // namespace kx
