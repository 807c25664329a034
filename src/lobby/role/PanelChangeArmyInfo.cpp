#include "lobby/role/PanelChangeArmyInfo.hpp"

#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::role;

COMPONENT(PanelChangeArmyInfo) { Bind<&Self::_army, &Self::OnConfirm, &Self::OnClose>(type); }

void PanelChangeArmyInfo::Init(int32_t number, int32_t armyType, int32_t armyGrade, ChangeArmyCallBack callback) {
  _army->Show(number, armyType, armyGrade);
  _callback = std::move(callback);
}

void PanelChangeArmyInfo::OnConfirm() {
  Request<LobbySaveNameReq, LobbySaveNameRep>(this, {.name = GameLobbyManager::EnterBattleData.userName,
                                                     .tNumber = _army->Number(),
                                                     .armyType = _army->ArmyType(),
                                                     .armyGrade = _army->ArmyGrade(),
                                                     .changeType = LobbySaveNameReq::ARMY})
      .Then([this](const LobbySaveNameRep::Data&) {
        _callback(_army->Number(), _army->TypeText(), _army->GradeText());
        OnClose();
      });
}

void PanelChangeArmyInfo::OnClose() { ClosePopup(this); }

}  // namespace kx
