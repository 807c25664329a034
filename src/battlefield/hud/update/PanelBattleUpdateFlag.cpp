/*
 * Keeps a flag and its red dot in step: a message from the server raises both, and a click opens
 * the options popup and then lowers them. While the flag is down, a click does nothing.
 */
#include "battlefield/hud/update/PanelBattleUpdateFlag.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/hud/update/PanelBattleUpdateOptions.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelBattleUpdateFlag) { Bind<&Self::_redPoint, &Self::OnClick>(type); }

void PanelBattleUpdateFlag::Wake() {
  SocketWorker::AddProtListener<LCNewBattleUpdateInfo>(this, &Self::OnNewBattleUpdateRes);
  SetHasUpdated(false);
}

void PanelBattleUpdateFlag::SetHasUpdated(bool hasUpdated) {
  _hasUpdated = hasUpdated;
  _redPoint->SetActive(hasUpdated);
}

void PanelBattleUpdateFlag::OnClick() {
  if (!_hasUpdated) return;
  OpenPopup<PanelBattleUpdateOptions>({.panel = "panelBattleUpdate"});
  SetHasUpdated(false);
}

}  // namespace kx
