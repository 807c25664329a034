#include "mission/PanelNewMissionComplete.hpp"

#include "app/device/AudioManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "engine/input/input.hpp"
#include "engine/motion/tween.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/controls.hpp"
#include "mission/mission_widgets.hpp"
#include "mission/trips/panel_HandMotion.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelNewMissionComplete) {
  Bind<&Self::_switchObj, &Self::_collect, &Self::_descLabel, &Self::_icon, &Self::_uiRewards, &Self::_hand,
       &Self::_soundClip, &Self::OnClick>(type);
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
  _shownAt = World::Current().GameTime();
  if (!GameLobbyManager::IsTeachBattle) return;
  _hand->GetObject().SetActive(true);
  _hand->play(panel_HandMotion::EGuide_Motion::BottomRight);
}

/// A battle keeps the panel for its next goal; in the lobby it is a popup, which stays until it has been seen.
void PanelNewMissionComplete::OnClick() {
  const bool isPopup = static_cast<bool>(UIManager::PopupAround(GetObject()));
  if (isPopup && World::Current().Service<Screen>().CurrentTouch() && IsUnseen()) return;
  _hasGoneUnasked = !GameLobbyManager::IsTeachBattle && !IsTapped();
  if (_mission) _onSubmitAction(*_mission);
  BattleMissionManager::IsPopMissionComplete = false;
  if (isPopup) return ClosePopup(this);
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  if (touch && _hasGoneUnasked) World::Current().Service<Input>().Repeat(touch->id);
  GetObject().SetActive(false);
}

/// Who looks around doesn't stay for it: it goes, and the map moves under his finger. But a selected troop that he
/// can't see behind it would march where he swipes.
void PanelNewMissionComplete::Frame() {
  constexpr float STILL_PIXELS = 10;
  if (GameLobbyManager::IsTeachBattle || !BattleMissionManager::IsPopMissionComplete) return;
  Input& input = World::Current().Service<Input>();
  const auto drag = std::ranges::find_if(input.Touches(), [](const Touch& touch) {
    return !touch.wasReleased && (touch.position - touch.start).Length() >= STILL_PIXELS;
  });
  const bool isDragging = drag != input.Touches().end();
  if (!isDragging && input.Wheel() == 0) return;
  if (isDragging && !HidesSelection(drag->start)) input.Repeat(drag->id);
  OnClick();
}

/// Whether both the touch and what is selected on the map lie on the window.
bool PanelNewMissionComplete::HidesSelection(Vec2 pixels) const {
  const Rect window = BoxOnScreen(*_switchObj);
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  return pick && pick->_id && window.Contains(World::Current().Service<Screen>().ToUnits(pixels)) &&
         window.Contains(GuidePointer::PlaceOf(pick->LogicPosNow()));
}

/// It has come up by itself, while the player was about to do something else. Who has seen it taps its button: all
/// other taps are meant for what lies behind.
bool PanelNewMissionComplete::IsTapped() const {
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  return touch && !IsUnseen() && BoxOnScreen(*_collect).Contains(touch->position);
}

bool PanelNewMissionComplete::IsUnseen() const {
  constexpr double REACTION_SECONDS = 0.5;
  return World::Current().GameTime() < _shownAt + REACTION_SECONDS;
}

}  // namespace kx
