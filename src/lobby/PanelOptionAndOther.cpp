/*
 * Runs a menu that slides in at the right edge and whose entries open windows, pages or the way
 * back to the lobby. Toggle creates the panel if the scene has none and hands over to ShowPanel;
 * Slide then flips `_isShown` at once and holds `_isMoving` until the tween reports its end. Start
 * ties the buttons to their handlers by name, through their places in ACTIONS, so that table,
 * `btns` and the bound methods have to agree.
 */
#include "lobby/PanelOptionAndOther.hpp"

#include "analytics/HelpManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "engine/device/device.hpp"
#include "events/ranks/PanelLobbyRank.hpp"
#include "friends/PanelFriends.hpp"
#include "lobby/LobbyLinks.hpp"
#include "lobby/PanelOptionNew.hpp"
#include "lobby/achievements/PanelAchievements.hpp"
#include "protocol/lobby/common.hpp"
#include "resources/Localization.hpp"
#include "store/PanelGiftCode.hpp"
#include "store/baggage/PanelBaggageWindow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/RedPoint.hpp"

namespace kx {
namespace {

using lobby::protocol::common::RemindKey;

/// Where it stands beside the edge of the screen, and on it. It is 400 wide.
constexpr float OUT = 270, IN = -200;

/// What the buttons do: "On" and this and "Click".
constexpr const char* ACTIONS[] = {"Friend",   "Badge",   "DiscountCode", "FAQ",  "Forum",       "CustomService",
                                   "FaceBook", "Twitter", "Setting",      "Exit", "Achievement", "Rank"};

// The place of "FaceBook" in ACTIONS, counted from 0. It has to move with that entry, as Frame
// uses it to pick the button that shows the reward.
constexpr size_t SOCIAL_PAGE = 6;

/// A page that the operators name, or else the game's own help.
void OpenPage(const char* setting, void (*otherwise)()) {
  const auto url = GameUtils::TryGetValueInGameJson<std::string>(setting);
  if (!url) return otherwise();
  World::Current().Service<Device>().OpenUrl(*url);
}

}  // namespace

COMPONENT(PanelOptionAndOther) {
  Bind<&Self::btns, &Self::_btTrans, &Self::_sysTime, &Self::_lbVersion, &Self::_lbBattleId, &Self::_spAchieveRed,
       &Self::OnPressElsewhere, &Self::OnFriendClick, &Self::OnBadgeClick, &Self::OnDiscountCodeClick,
       &Self::OnFAQClick, &Self::OnForumClick, &Self::OnCustomServiceClick, &Self::OnFaceBookClick,
       &Self::OnTwitterClick, &Self::OnSettingClick, &Self::OnExitClick, &Self::OnAchievementClick, &Self::OnRankClick>(
      type);
}

void PanelOptionAndOther::Toggle(const Ref<Object>& button) {
  // The next line uses the instance at once, so the new panel has to be registered by the time
  // AddFlatPanel returns.
  if (!Instance()) UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelOptionAndOther");
  Instance()->ShowPanel(button);
}

void PanelOptionAndOther::Wake() {
  _tween = GetObject().Get<TweenPosition>();
  _tween->onFinished.Add(this, &Self::OnFinishTween);
}

void PanelOptionAndOther::Start() {
  UIManager::SetDepth(&GetObject(), PanelDepths::DP_BAR_MENU);
  for (size_t i = 0; i < btns.size() && i < std::size(ACTIONS); ++i) {
    const std::string action = ACTIONS[i];
    // An entry is hidden for any of three reasons: gift codes on a check server, the exit outside
    // battles, or a setting such as "showForum" that is false. A setting that is absent hides
    // nothing.
    const bool isHidden = (action == "DiscountCode" && GameLobbyManager::IsCheckServer) ||
                          (action == "Exit" && !GameUtils::IsInBattle()) ||
                          !GameUtils::TryGetValueInGameJson<bool>("show" + action).value_or(true);
    btns[i]->SetActive(!isHidden);
    // "Friend" becomes "OnFriendClick", which has to be among the methods bound above.
    btns[i]->Get<Button>()->onClick.Add("On" + action + "Click");
  }
  _btTrans->Reposition();
  _lbBattleId->GetObject().SetActive(GameUtils::IsInBattle());
  _lbBattleId->SetText(Format("{0} {1}", Localization::Get("BATTLE_ID"), GameLobbyManager::EnterBattleData.id));
  _lbVersion->SetText(Format("{0} {1}", Localization::Get("SETTING_VERSION"), Utility::GetDisplayVersion()));
}

void PanelOptionAndOther::Frame() {
  if (!_isShown) return;
  _sysTime->SetText(FormatDate(GameLobbyManager::ServerDateTimeNow(), "HH:mm"));
  LobbyLinks::ShowFaceBookLike(btns[SOCIAL_PAGE], LobbyLinks::HasReward());
  _spAchieveRed->SetActive(RedPoint::IsOn(RemindKey::Achievement));
}

// The slide.

void PanelOptionAndOther::ShowPanel(const Ref<Object>& button) {
  // Replaced even if the slide below is refused. The button is exempt from presses elsewhere;
  // otherwise one press could hide the menu and then toggle it in again.
  GetObject().Get<UnSelectListener>()->_whiteList = {button};
  if (!_isMoving) Slide(!_isShown);
}

void PanelOptionAndOther::HidePanel() {
  // Unlike ShowPanel, this doesn't wait for a slide to end: a menu still coming in is sent out,
  // starting from its full inner position.
  if (_isShown) Slide(false);
}

void PanelOptionAndOther::Slide(bool isIn) {
  const float notch = SystemInfoConfig::GetiPhoneXBangsSize().x;
  _isShown = isIn;
  _isMoving = true;
  // With a notch 30 wide the menu comes in from 300 to -230, and goes out from -230 to 300.
  _tween->from = {isIn ? OUT + notch : IN - notch, 0, 0};
  _tween->to = {isIn ? IN - notch : OUT + notch, 0, 0};
  _tween->Restart();
}

void PanelOptionAndOther::OnPressElsewhere() {
  // Achievements and ranks open over the menu without hiding it, and presses meant for them
  // mustn't send it away.
  if (!UIManager::Popuping()) HidePanel();
}

// The entries.

void PanelOptionAndOther::OnFriendClick() {
  PanelFriends::Toggle({});
  HidePanel();
}

void PanelOptionAndOther::OnBadgeClick() {
  PanelBaggageWindow::Open();
  HidePanel();
}

void PanelOptionAndOther::OnDiscountCodeClick() {
  OpenPopup<PanelGiftCode>({.isDimming = false});
  HidePanel();
}

void PanelOptionAndOther::OnFAQClick() {
  OpenPage("showFAQUrl", &HelpManager::ShowFAQs);
  Monitor::ClickFAQ();
  HidePanel();
}

void PanelOptionAndOther::OnForumClick() {
  HidePanel();
  LobbyLinks::OpenForum();
}

void PanelOptionAndOther::OnCustomServiceClick() {
  OpenPage("showContactUsUrl", &HelpManager::ShowContactUs);
  Monitor::ClickContact();
  HidePanel();
}

void PanelOptionAndOther::OnFaceBookClick() {
  HidePanel();
  LobbyLinks::OpenSocialPage(*this);
}

void PanelOptionAndOther::OnTwitterClick() {
  LobbyLinks::OpenTwitter();
  HidePanel();
}

void PanelOptionAndOther::OnSettingClick() {
  OpenPopup<PanelOptionNew>({.panel = "panelOptionNew"});
  HidePanel();
}

void PanelOptionAndOther::OnExitClick() {
  HidePanel();
  Game::ReturnLobby();
}

void PanelOptionAndOther::OnAchievementClick() { OpenPopup<PanelAchievements>(); }
void PanelOptionAndOther::OnRankClick() { OpenPopup<PanelLobbyRank>(); }

}  // namespace kx
