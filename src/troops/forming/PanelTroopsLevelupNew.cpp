/*
 * Shows a troop as it stands and prepares adding men to it. SetTroop has to come before SetData,
 * which relies on the weapon type and number stored there to check the size limit and to find the
 * matching row.
 */
#include "troops/forming/PanelTroopsLevelupNew.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/detail/TroopSizeBar.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/ErrCodeManager.hpp"

namespace kx {

COMPONENT(PanelTroopsLevelupNew) {
  type.Extends<PanelTroopMain>();
  Bind<&Self::_txOldTroop, &Self::_lbOldTroopName, &Self::_lbOldTroopNum, &Self::_lbTechLevel2, &Self::_spTechQuality2,
       &Self::_oldSize>(type);
}

void PanelTroopsLevelupNew::SetTroop(const ls::protocol::army::StockBean& troop) {
  _curObjId = troop.id;
  _weaponType = troop.type.weapType;
  _oldNum = troop.curNum;
  _woundNum = troop.woundedNum;
  _txOldTroop->SetTexture(PortraitOf(ActorKinds::FindWeapon(_weaponType)));
  _lbOldTroopName->SetText(ActorKinds::GetArmyTypeString(_weaponType));
  _lbOldTroopNum->SetText(ToText(_oldNum));
  _oldSize->UpdateLevelUpProgress(_weaponType, _oldNum, _woundNum);
  TechAndPolicyManager::SetTechUI(_weaponType, _lbTechLevel2, _spTechQuality2);
}

void PanelTroopsLevelupNew::SetData(const BuildList& data) {
  constexpr int32_t TROOP_IS_FULL = 523;
  // A troop at its limit, say 50 of 50, closes the window before anything can be ordered. The
  // tutorial skips this check.
  if (!GameLobbyManager::IsTeachBattle && _oldNum >= GetMaxBuildTroopValue(_weaponType)) {
    OnHidePanel();
    return ErrCodeManager::ShowServerError(TROOP_IS_FULL, false);
  }
  // Matches by kind of troop, not by goods, and searches the whole list, including rows whose
  // weapons are out of stock.
  const auto row = std::ranges::find(data.buildList, _weaponType, &CreateArmyInfo::type);
  if (row == data.buildList.end()) return OnHidePanel();
  UpdateInfo(data, *row);
}

}  // namespace kx
