/*
 * Announces a finished mission with its rewards, and on a tap hands it to the callback that came
 * with it. SetData can be called again on the same panel: it replaces mission and callback and
 * replays animation and sound.
 */
#include "mission/PanelNewMissionComplete.hpp"

#include "app/device/AudioManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/motion/tween.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/mission_widgets.hpp"
#include "mission/trips/panel_HandMotion.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelNewMissionComplete) {
  Bind<&Self::_switchObj, &Self::_descLabel, &Self::_icon, &Self::_uiRewards, &Self::_hand, &Self::_soundClip,
       &Self::OnClick>(type);
}

void PanelNewMissionComplete::Wake() { UIManager::SetDepth(&GetObject(), UIManager::MENU_DEPTH); }

void PanelNewMissionComplete::SetData(const ExtMission& mission, Callback<const ExtMission&> onSubmitAction) {
  _mission = mission;
  _onSubmitAction = std::move(onSubmitAction);
  _descLabel->SetText(mission.GetDes());
  ShowMissionIcon(*_icon, mission);
  ShowMissionRewards(_uiRewards, mission, false);
  _switchObj->SetActive(true);
  _switchObj->Get<TweenScale>()->Restart();
  AudioManager::Play(_soundClip);
  if (!GameLobbyManager::IsTeachBattle) return;
  _hand->GetObject().SetActive(true);
  _hand->play(panel_HandMotion::EGuide_Motion::BottomRight);
}

/// A battle keeps the panel for its next goal; in the lobby it is a popup.
void PanelNewMissionComplete::OnClick() {
  // Without a mission there is nothing to submit, but the panel still closes. The callback gets a
  // reference to the panel's own copy, so it runs before the closing.
  if (_mission) _onSubmitAction(*_mission);
  BattleMissionManager::IsPopMissionComplete = false;
  if (UIManager::PopupAround(GetObject())) return ClosePopup(this);
  GetObject().SetActive(false);
}

}  // namespace kx
