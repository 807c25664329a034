/*
 * Presents a weapon whose unlock has finished, plays a sound, and asks the lobby to confirm it.
 * Init must come before the button is pressed, because the request sends the id stored there.
 */
#include "tech/tree/panelTechOpenConfirm.hpp"

#include "app/device/AudioManager.hpp"
#include "config/goods.hpp"
#include "protocol/lobby/gang.hpp"
#include "resources/GoodsManager.hpp"
#include "tech/tree/tech_power.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(panelTechOpenConfirm) {
  Bind<&Self::audioClip, &Self::_Icon, &Self::_lbName, &Self::_lbPower, &Self::_lbIntroduce, &Self::_spIcon,
       &Self::OnClickButton, &Self::OnClose>(type);
}

void panelTechOpenConfirm::Init(int32_t weaponid) {
  _weaponId = weaponid;
  _spIcon->SetSprite(DefenceIconOf(weaponid));
  // With 0 added, the text shows the weapon's own power beside its maximum.
  _lbPower->SetText(PowerText(weaponid, 0));
  const path::Goods* weapon = GoodsManager::GetGoods(weaponid);
  // The sprite and power are set before this, so they appear even when the weapon has no goods
  // entry.
  if (!weapon) return;
  _Icon->Show(*weapon, 1);
  _lbName->SetText(weapon->name);
  _lbIntroduce->SetText(weapon->description);
}

void panelTechOpenConfirm::Start() { AudioManager::Play(audioClip); }

void panelTechOpenConfirm::OnClickButton() {
  using namespace lobby::protocol::gang;
  Request<LobbyTechInfoUnLockConfirmReq, LobbyTechInfoUnLockConfirmRep>(this, {.techId = _weaponId})
      .Then([this](const LobbyTechInfoUnLockConfirmRep::Data&) {
        // Runs only on a good answer; after any other the window stays open.
        NoticeTechChange(_weaponId);
        OnClose();
      });
}

void panelTechOpenConfirm::OnClose() { ClosePopup(this); }

}  // namespace kx
