/*
 * Fills one row of the stock from a troop and the player's means, coloring the prices that can't
 * be paid. One call to the virtual `Validate` then decides the warning, the greyed icon and the
 * button together, so the three agree. Subclasses add reasons by overriding it.
 */
#include "troops/training/PanelTroopsQueue_StockItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "resources/Localization.hpp"
#include "troops/TroopRow.hpp"
#include "troops/production.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(PanelTroopsQueue_StockItem) {
  Bind<&Self::_nameLabel, &Self::_numLb, &Self::_timeLabel, &Self::_moneyLabel, &Self::_peopleLabel, &Self::_equipLabel,
       &Self::_warnLabel, &Self::_levelSprite, &Self::_troopIcon, &Self::_officerPart>(type);
  // A row may lack this label, hence the check before it is used in `SetData`.
  BindOptional<&Self::_unitsValueLabel>(type);
}

void PanelTroopsQueue_StockItem::SetData(const SupplyBean& data, const TrainingMeans& means) {
  _nameLabel->SetText(NameToShow(data.unit));
  _numLb->SetText(ToText(data.armyNum));
  _troopIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(data.weaponId)));
  ShowTroopLevel(*_levelSprite, data.armyLevel);
  _officerPart->SetData(data.officerId);
  if (_unitsValueLabel) _unitsValueLabel->SetText(Format("{0}/{1}", data.currHp, data.maxHp));

  // Rounds milliseconds up, so that 1 and 1000 both give 1 second and 1001 gives 2.
  const int64_t seconds = (data.costTime + 999) / 1000;
  // Whole minutes get "0s" added: 120 seconds do, while 90 and 0 don't.
  _timeLabel->SetText(CompactDuration(seconds) + (seconds > 0 && seconds % 60 == 0 ? "0s" : ""));
  _moneyLabel->SetText(InRed(ToText(data.costMoney), means.money < data.costMoney));
  _peopleLabel->SetText(InRed(ToText(data.costPeople), means.people < data.costPeople));
  _equipLabel->SetText(InRed(Format("x{0}", data.costMaterials), data.materials < data.costMaterials));

  const std::string_view warning = Validate(data, means);
  _warnLabel->SetText(warning.empty() ? "" : Localization::Get(warning));
  SetGreyed(&_troopIcon->GetObject(), !warning.empty());
  GetObject().Get<Button>()->SetEnabled(warning.empty());
}

std::string_view PanelTroopsQueue_StockItem::Validate(const SupplyBean& data, const TrainingMeans& means) const {
  // One reason is returned even if several apply: weapons first, then people, then money.
  if (data.materials < data.costMaterials) return "TROOP_FILL_UP_NOT_ENOUGH_EQUIPS";
  if (means.people < data.costPeople) return "TROOP_FILL_UP_NOT_ENOUGH_PEOPLE";
  return means.money < data.costMoney ? "TROOP_FILL_UP_NOT_ENOUGH_MONEY" : "";
}

}  // namespace kx
