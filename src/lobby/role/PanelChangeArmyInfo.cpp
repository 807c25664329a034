/*
 * Lets the player pick an army number, branch and grade, and has `RoleNaming` save the three as
 * one change of type `ARMY`. The opener hears of them only after the save has succeeded.
 */
#include "lobby/role/PanelChangeArmyInfo.hpp"

#include "lobby/role/RoleNaming.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelChangeArmyInfo) { Bind<&Self::_army, &Self::OnConfirm, &Self::OnClose>(type); }

void PanelChangeArmyInfo::Init(int32_t number, int32_t armyType, int32_t armyGrade, ChangeArmyCallBack callback) {
  _army->Show(number, armyType, armyGrade);
  _callback = std::move(callback);
}

void PanelChangeArmyInfo::OnConfirm() {
  const auto onSaved = [this](const std::string&) {
    // The values are read from `_army` once more here, so the panel may close only after the
    // callback has run.
    _callback(_army->Number(), _army->ArmyType(), _army->ArmyGrade());
    OnClose();
  };
  RoleNaming::Instance()->Save({.tNumber = _army->Number(),
                                .armyType = _army->ArmyType(),
                                .armyGrade = _army->ArmyGrade(),
                                .changeType = lobby::protocol::role::LobbySaveNameReq::ARMY},
                               {this, onSaved});
}

void PanelChangeArmyInfo::OnClose() { ClosePopup(this); }

}  // namespace kx
