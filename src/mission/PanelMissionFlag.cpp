/*
 * Shows one current mission with its targets, taken from the lobby's manager if there is one and
 * otherwise from the battle's. Start subscribes to the managers that exist. A changed mission
 * redraws the panel and slides the targets in, while an update rewrites only the tip and the
 * texts; Frame counts down until the targets slide out and decides whether the finger is seen. The
 * marks for submitting and news are refreshed separately, and only in a battle.
 */
#include "mission/PanelMissionFlag.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "engine/input/input.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/battle/PanelBattleMissions.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/lobby/LobbyMissionManager.hpp"
#include "mission/mission_widgets.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr Color UNDER_WAY{1, 1, 204 / 255.0f};

/// Shortens the text to this width, with "..." at its end.
std::string CutToWidth(const Label& label, std::string text, float width) {
  if (label.SizeOf(text).x <= width) return text;
  // In UTF-8 the bytes after the first of a character have the form 10xxxxxx.
  const auto isInsideCharacter = [](char byte) { return (byte & 0xC0) == 0x80; };
  // Measured with the dots, so the result fits including them; if not even the dots fit, they are
  // all that is left. Each round removes a whole character: for C3 A9 the inner loop drops A9 and
  // the last pop_back drops C3. The inner loop stops at one byte because that pop_back needs one.
  while (!text.empty() && label.SizeOf(text + "...").x > width) {
    while (text.size() > 1 && isInsideCharacter(text.back())) text.pop_back();
    text.pop_back();
  }
  return text + "...";
}

}  // namespace

COMPONENT(PanelMissionFlag) {
  Bind<&Self::_flag, &Self::_canSubmitEffect, &Self::_tishiObj, &Self::_hasNewEffect, &Self::_titleObj,
       &Self::_titleLabel, &Self::_tip, &Self::_tween, &Self::_tweenScale, &Self::_targetLabel, &Self::_finge,
       &Self::OnClick, &Self::OnTipClick>(type);
}

void PanelMissionFlag::Start() {
  if (const auto lobby = LobbyMissionManager::Instance()) lobby->onMissionChanged.Add(this, &Self::OnMissionChanged);
  if (const auto battle = BattleMissionManager::Instance()) {
    battle->onGoalMissionChanged.Add(this, &Self::OnMissionChanged);
    battle->onGoalMissionChanged.Add(this, &Self::EndGuideToReached);
    battle->onGoalMissionUpdated.Add(this, &Self::OnMissionUpdated);
    battle->OnMissionChanged.Add(this, &Self::EndGuideToReached);
  }
  // Events tell only of later changes, so the present state is drawn by hand.
  OnMissionChanged();
  RefreshState();
}

/// The finger fades in anew whenever the player has done something. It waits while a guide's hand points elsewhere, and
/// while an order waits for its target, which the tip would call off.
void PanelMissionFlag::Frame() {
  // Counts only while time is left, so hiding starts once: with 0.01 left, a frame of 0.016 goes
  // below zero and HideMissionDetail sets it to 0.
  if (_detailSeconds > 0 && (_detailSeconds -= World::Current().FrameTime()) <= 0) HideMissionDetail();
  const auto missions = BattleMissionManager::Instance();
  const bool isBusy =
      PanelGuide::IsPointing() || PanelMissionGuide::IsPointing() || (missions && missions->IsPlayerOrdering());
  _finge->SetActive(_showFinge && !isBusy);
  // Restarting in every such frame holds the fade at its beginning until the player lets go.
  if (isBusy || World::Current().Service<Input>().TouchCount() > 0) _finge->Get<Tween>()->Restart();
}

const ExtMission* PanelMissionFlag::CurMission() {
  if (const auto lobby = LobbyMissionManager::Instance()) return lobby->ProgressMission();
  return BattleMissionManager::Instance() ? BattleMissionManager::Instance()->CurGoalMission() : nullptr;
}

void PanelMissionFlag::OnMissionChanged() {
  const ExtMission* mission = CurMission();
  _titleObj->SetActive(mission != nullptr);
  // In a battle the flag stays without a goal, so the list of missions can still be opened.
  _flag->SetActive(mission || BattleMissionManager::Instance());
  if (!mission) {
    _tip->SetActive(false);
    return HideMissionDetail();
  }
  OnMissionUpdated();
  ShowMissionDetail();
}

/// A goal needs none once it is reached, also while its reward waits. One that was opened in the window of missions may
/// be for the next goal already, which is listed there before it takes its place; others are for no mission at all.
void PanelMissionFlag::EndGuideToReached() {
  const auto guide = PanelMissionGuide::Instance();
  const int32_t mission = guide ? guide->Mission() : 0;
  // 0 covers both no guide and a guide for no mission, so the guide is not null after this test.
  if (mission != 0 && !BattleMissionManager::Instance()->IsOpen(mission)) guide->GetObject().Destroy();
}

void PanelMissionFlag::OnMissionUpdated() {
  constexpr float WIDTH_BESIDE_TIP = 205, WHOLE_WIDTH = 280;
  const ExtMission* mission = CurMission();
  if (!mission) return;
  const bool hasTip = CanShowTipGuide(*mission);
  _tip->SetActive(hasTip);
  _titleLabel->SetText(CutToWidth(*_titleLabel, mission->GetDes(), hasTip ? WIDTH_BESIDE_TIP : WHOLE_WIDTH));
  ShowMissionTargets(_targetLabel, *mission, UNDER_WAY);
  // A timed mission gets its title replaced by the full description and the time left.
  if (!mission->Targets()[0].IsTimed()) return;
  _titleLabel->SetText(
      fmt::format("{} [ccffff]{}", mission->GetDes(), MissionTargets::GetTimeLeft(mission->Targets()[0])));
}

void PanelMissionFlag::ShowMissionDetail() {
  // Set anew on each call, so a change while the targets are shown prolongs them.
  _detailSeconds = 5;
  _tween->PlayForward();
}

void PanelMissionFlag::HideMissionDetail() {
  _detailSeconds = 0;
  _tween->PlayReverse();
}

void PanelMissionFlag::RefreshState() {
  const auto missions = BattleMissionManager::Instance();
  if (!missions) return;
  const bool canSubmit = missions->CanSubmit();
  _tweenScale->SetEnabled(canSubmit);
  // A disabled tween leaves the object at whatever size it had reached.
  _tweenScale->GetObject().SetScale({1, 1, 1});
  _canSubmitEffect->SetActive(canSubmit);
  _tishiObj->SetActive(canSubmit);
  // News gives way to a submittable mission, so the two marks never show together.
  _hasNewEffect->SetActive(!canSubmit && missions->HasNew());
}

void PanelMissionFlag::RefreshFinge() { _showFinge = GameLobbyManager::IsCureentShowMissionFinge(); }

void PanelMissionFlag::OnClick() {
  if (LobbyMissionManager::Instance()) {
    OpenPopup("panelMissions");
  } else {
    OpenPopup<PanelBattleMissions>({.panel = "panelBattleMissions"});
  }
}

void PanelMissionFlag::OnTipClick() {
  if (const ExtMission* mission = CurMission()) StartTipGuide(*mission);
  // Counted before RefreshFinge asks again, so that the answer can take this tap into account.
  if (_showFinge) GameLobbyManager::AddCureentUserFingeTime();
  LobbyGuideManager::EndSituationGuide();
  RefreshFinge();
}

}  // namespace kx
