/*
 * Fills one card of the forming strip and works out the first reason why its troop can't be
 * formed. PanelFormTroop passes in the row and the base's stocks; the card keeps just the weapon
 * type, which OnShowDetail needs later. NeededBuilding is static because PanelFormTroop puts the
 * same sentence into its own tip.
 */
#include "troops/forming/PanelFormTroopItem.hpp"

#include "battlefield/detail/PanelActorDetail_Single.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "troops/TroopRow.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(PanelFormTroopItem) {
  Bind<&Self::_lbCount, &Self::_lbName, &Self::_lbMoney, &Self::_lbPeople, &Self::_lbTime, &Self::_lbCondition,
       &Self::_texIcon, &Self::_spGangFlag, &Self::_lock, &Self::OnShowDetail>(type);
}

void PanelFormTroopItem::SetData(const PanelTroopMain::CreateArmyInfo& info, int32_t money, int32_t people,
                                 int32_t weapons) {
  _weaponType = info.type;
  const bool lacksMoney = money < info.money, lacksPeople = people < info.people;
  // Whole units that the stock allows: 7 pieces at 2 per unit make 3. The lower bound of 1 avoids
  // a division by zero for rows that name no amount.
  const int32_t byWeapons = weapons / std::max(1, info.goodsNum);
  _lbName->SetText(ActorKinds::GetArmyTypeString(info.type));
  _lbCount->SetText(ToText(byWeapons));
  _lbMoney->SetText(InRed(ToText(info.money), lacksMoney));
  _lbPeople->SetText(InRed(ToText(info.people), lacksPeople));
  _lbTime->SetText(CompactDuration(ToInt(info.time)));
  // Hides the label's parent, and with it whatever else it holds, when forming takes less than a
  // second.
  _lbTime->GetObject().Parent()->SetActive(info.time >= 1);
  _texIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(info.type)));
  ShowTroopLevel(*_spGangFlag, info.armyLevel);
  // Shown for a locked row even when the text below names another reason.
  _lock->SetActive(!info.unLock);

  // One reason is shown, in this order: weapons, then money or people, then the building. A locked
  // row that also lacks money asks for resources first.
  const std::string condition = byWeapons < 1               ? Localization::Get("FORM_TROOP_NEED_TROOP")
                                : lacksMoney || lacksPeople ? Localization::Get("MESSAGEBOX_NEED_RECOURCES")
                                : !info.unLock              ? NeededBuilding(info)
                                                            : "";
  _lbCondition->SetText(condition);
  _lbCondition->GetObject().Parent()->SetActive(!condition.empty());
  // The icon is greyed exactly when a reason is shown, so a new reason belongs in the chain above.
  SetGreyed(&_texIcon->GetObject(), !condition.empty());
}

std::string PanelFormTroopItem::NeededBuilding(const PanelTroopMain::CreateArmyInfo& info) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(info.type);
  const int32_t service = weapon ? weapon->serviceType : 0;
  // Whatever is neither army nor navy is sent to the airport.
  const char* building = service == ActorKinds::SERVICE_ARMY   ? "ARMYTYPE_BARRACK"
                         : service == ActorKinds::SERVICE_NAVY ? "ARMYTYPE_HARBOR"
                                                               : "ARMYTYPE_AIRPORT";
  return Format(Localization::Get("MESSAGEBOX_NEED_BUILD"), Localization::Get(building), info.unLockLevel);
}

void PanelFormTroopItem::OnShowDetail() { OpenPopup<PanelActorDetail_Single>()->Init(_weaponType, false); }

}  // namespace kx
