/*
 * Keeps the finished guide steps as bits and attaches the guides to the panels that ask for them.
 * RequestSaveStep puts a step into the member, the lobby and the device, and SetGuideStep joins
 * the lobby's and the device's bits again, so a step known to either counts as done. The guide to
 * the situation map runs in four stages over a shared counter: each of its functions first passes
 * ReachSituationStage, which refuses a stage out of order and otherwise moves the counter on.
 */
#include "mission/guide/LobbyGuideManager.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/guide/UIGuide.hpp"
#include "mission/guide/guide_paths.hpp"
#include "protocol/lobby/login.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// Values of the enum must not be tested against the mask directly: Step4 has the value 8, but 8 in
// the mask is the bit of Step3, and Step4 has 16.
int32_t BitOf(GuideStepEnum step) { return static_cast<int32_t>(step) << 1; }

Preference<int32_t> OfUser(const char* key) {
  // Made anew with each call, so that it follows the user who is signed in now; users of one
  // device keep separate progress.
  return Preference<int32_t>(key).For(GameLobbyManager::EnterBattleData.userId);
}
Preference<int32_t> StoredSteps() { return OfUser("{0}GuideStepValue"); }
Preference<int32_t> IsSituationGuideOff() { return OfUser("CanSituationGuide_{0}"); }
/// The guide's last hint may come many minutes after the window, perhaps in another run of the program.
Preference<int32_t> IsSituationExplained() { return OfUser("IsSituationExplained_{0}"); }

using HandSide = panel_HandMotion::EGuide_Motion;

}  // namespace

COMPONENT(LobbyGuideManager) {}

bool LobbyGuideManager::IsBeginner() {
  constexpr int32_t FEWEST_STEPS = 5;
  // The mask itself is compared: with no step, Step1 alone (2) or Step2 alone (4) the player is a
  // beginner; with both (6) or any later step he isn't.
  return GameLobbyManager::IsTeachBattle || Instance()->GuideStep() < FEWEST_STEPS;
}

bool LobbyGuideManager::CanSituationGuide() {
  // Either mark is enough to keep the guide away: the step in the mask or the switch stored on the
  // device.
  return !Instance()->IsDone(GuideStepEnum::Step13) && IsSituationGuideOff() == 0 &&
         GameLobbyManager::IsNewbieBattlefield2();
}

// A lobby value of 6 and a device value of 8 give 14. The member is replaced and not added to, so
// the bits of an earlier user don't carry over.
void LobbyGuideManager::SetGuideStep(int32_t steps) { _guideStep = steps | StoredSteps(); }

bool LobbyGuideManager::IsDone(GuideStepEnum step) const { return (_guideStep & BitOf(step)) != 0; }

void LobbyGuideManager::RequestSaveStep(GuideStepEnum step) {
  // The bit is set before sending, because the message and the device each get the whole mask.
  // Saving a step twice changes nothing.
  _guideStep |= BitOf(step);
  Tell<lobby::protocol::login::LobbyGuideStepSaveReq>({.step = _guideStep});
  StoredSteps() = _guideStep;
}

// Guides.

void LobbyGuideManager::LeaderShipGuide(const Ref<Object>& obj) {
  const auto hud = PanelCharacterHead::Instance();
  // The frame around the figure depends on the head panel; without it the area is null, and the
  // guide is attached all the same.
  UIGuide::Attach(obj, UIGuide::LEADERSHIP, GuideStepEnum::Step8,
                  {{.description = "Lobby_Guide_Tip13",
                    .faqLabel = "Lobby_Guide_FAQ3",
                    .faqID = 352,
                    .area = hud ? hud->GetObject().Find(guide_paths::LEADERSHIP_FIGURE.inside) : nullptr,
                    .areaWidth = 108,
                    .areaHeight = 44,
                    .arrowPos = ArrowPostion::Down}});
}

void LobbyGuideManager::CaptureGuide(const Ref<Object>& obj) {
  const auto& player = PlayerManager::Instance()->MainPlayer();
  // Equal values mean that no leadership is left. The player then gets the guide of Step8, and
  // Step9 stays open for a later capture.
  if (player._maxLeaderPower == player._curLeaderPower) return LeaderShipGuide(obj);
  UIGuide::Attach(obj, UIGuide::CAPTURE, GuideStepEnum::Step9, {{.description = "Lobby_Guide_Tip11"}});
}

void LobbyGuideManager::CombineGuide(const Ref<Object>& obj) {
  // The guide found above the object goes first, so that two don't lie over each other.
  if (const auto former = obj->Above<UIGuide>(true)) former->Destroy();
  // Outside a popup the object itself serves as the window in which the buttons are looked up.
  const auto around = UIManager::PopupAround(*obj), window = around ? around : obj;
  const auto combine = window->Find(guide_paths::COMBINE.inside);
  // Three hints in a row. The second, which asks to select all, is needless once the combine
  // button shows. That button may not be found, so the test checks it for null before asking.
  UIGuide::Attach(obj, UIGuide::COMBINE, GuideStepEnum::Step12,
                  {{.pos = GuidePostion::Bottom, .description = "Lobby_Guide_Tip18"},  // below the troops
                   {.hand = window->Find(guide_paths::SELECT_ALL_IN_BASE.inside),
                    .handType = HandSide::TopRight,
                    .isNeedless = [combine] { return combine && combine->IsActiveSelf(); }},
                   {.hand = combine, .handType = HandSide::TopLeft}});
}

void LobbyGuideManager::ResultGuide(const Ref<Object>& panel, const Ref<Object>& receiveBtn,
                                    const Ref<Object>& closeBtn) {
  // Both guides are attached at once and belong to the same step: one to the panel, pointing at
  // the reward, the other to the close button.
  UIGuide::AttachForced(
      panel, UIGuide::RESULT_REWARD, GuideStepEnum::Step10,
      {.description = "Lobby_Guide_Tip14", .hand = receiveBtn, .handType = HandSide::TopLeft, .shade = 0});
  UIGuide::AttachForced(closeBtn, UIGuide::RESULT_CLOSE, GuideStepEnum::Step10,
                        {.description = "Lobby_Guide_Tip15", .hand = closeBtn, .shade = 0});
}

bool LobbyGuideManager::ReachSituationStage(int32_t stage) {
  // Stage 1 may start at any time; the others need the counter exactly one lower. At 2, stage 3
  // passes, while stages 2 and 4 are refused.
  if (!CanSituationGuide() || (stage > 1 && _situationGuideStep != stage - 1)) return false;
  _situationGuideStep = stage;
  return true;
}

void LobbyGuideManager::AddSituationGuide1(const Ref<Object>& obj) {
  if (!ReachSituationStage(1)) return;
  if (IsSituationExplained() != 0) {
    // The window was explained before, so only the last hint is due. Setting 3 lets stage 4 pass;
    // if that hint can't be shown now, the counter stays at 3 for a later call.
    _situationGuideStep = 3;
    return AddSituationGuide4();
  }
  UIGuide::AttachForced(obj, UIGuide::SITUATION_STRIP, GuideStepEnum::Step13,
                        {.pos = GuidePostion::Bottom,
                         .description = "Lobby_Guide_Tip19",
                         .hand = obj->Find(guide_paths::SITUATION_BUTTON.inside),
                         .handType = HandSide::BottomRight});
}

void LobbyGuideManager::AddSituationGuide2(const Ref<Object>& obj, int32_t length) {
  constexpr float MARGINS = 20;
  if (!ReachSituationStage(2)) return;
  const auto overlay = UIManager::AddFlatPanel(obj, "Panels", "panelSituationGuide");
  for (const char* frame : {"Area", "Area2"})
    overlay->FindDeep(frame)->Get<Widget>()->SetWidth(static_cast<float>(length) + MARGINS);
  // The overlay goes before the next stage begins, so that the close button it points at isn't
  // covered.
  overlay->Get<Button>()->onClick.Set(Instance(), [overlay, obj] {
    UIManager::RemoveFlatPanel(overlay);
    AddSituationGuide3(obj);
  });
}

void LobbyGuideManager::AddSituationGuide3(const Ref<Object>& obj) {
  if (!ReachSituationStage(3)) return;
  // Stored before the last hint is shown: if the program ends in between, the next run goes
  // straight to stage 4.
  IsSituationExplained() = 1;
  UIGuide::AttachForced(obj, UIGuide::SITUATION_CLOSE, GuideStepEnum::Step13,
                        {.pos = GuidePostion::Bottom, .hand = obj->Find(guide_paths::SITUATION_CLOSE.inside)});
}

void LobbyGuideManager::AddSituationGuide4() {
  const auto flag = PanelMissionFlag::Instance();
  // ReachSituationStage must be asked last, because it moves the counter. Asked first, it would
  // use up the stage even when a popup or a missing flag keeps the hint from showing.
  if (!flag || UIManager::Popuping() || !ReachSituationStage(4)) return;
  UIGuide::AttachForced(&PanelCharacterHead::Instance()->GetObject(), UIGuide::MISSION_TIP, GuideStepEnum::Step13,
                        {.pos = GuidePostion::Bottom,
                         .description = "Lobby_Guide_Tip22",
                         .hand = flag->GetObject().Find(guide_paths::MISSION_TIP.inside),
                         .handType = HandSide::BottomRight});
}

void LobbyGuideManager::EndSituationGuide() {
  // The switch on the device works at once and by itself; the saved step also tells the lobby.
  IsSituationGuideOff() = 1;
  Instance()->RequestSaveStep(GuideStepEnum::Step13);
}

}  // namespace kx
