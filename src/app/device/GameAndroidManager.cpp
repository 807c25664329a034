#include "app/device/GameAndroidManager.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "account/official/OfficialManager.hpp"
#include "alliance/GangSceneManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/testers/PanelCheater.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "battlefield/hud/marks/PanelMarkPoints.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "engine/device/device.hpp"
#include "engine/input/input.hpp"
#include "friends/PanelFriends.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "lobby/battle/PanelBattleList.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "mission/PanelNewMissionComplete.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelGuideNew.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "tech/casting/PanelPolicesBar.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/KXClickMenu.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"
#include "ui/boxes/PanelDialogBox.hpp"

namespace kx {
namespace {

int DepthOf(const Object& panel) { return panel.Get<Panel>()->depth; }

/// What is no popup, but lies over all of them. None where it isn't there.
template <class T>
Ref<T> FindOverPopups() {
  const auto found = World::Current().First<T>();
  const auto popup = UIManager::TopPopup();
  return found && (!popup || DepthOf(found->GetObject()) > DepthOf(*popup)) ? found : nullptr;
}

/// The popup that keys are meant for. None while the waiting mask lies over all of them.
Ref<Object> FindReachablePopup() {
  const auto popup = UIManager::TopPopup();
  return popup && (!UIManager::IsWaiting() || DepthOf(*popup) > UIManager::WAITING_DEPTH) ? popup : nullptr;
}

/// Some windows do more than close when it is pressed, such as bring back a window that they have hidden.
Ref<Button> FindCloseButton(const Object& popup) {
  constexpr std::string_view NAMES[] = {"Close", "btClose", "btnClose"};
  for (const auto& button : popup.AllBelow<Button>()) {
    if (button->IsRunning() && std::ranges::find(NAMES, button->GetObject().name) != std::end(NAMES)) return button;
  }
  return {};
}

/// False when no trip over the map plays.
bool SkipTrip() {
  if (!CameraTripManage::IsAnyPlaying()) return false;
  CameraTripManage::Instance()->SkipCameraTrip();
  return true;
}

/// False when no tip waits to be read on the topmost popup, or without one on the screen.
bool DismissTip() {
  const auto guide = PanelGuideNew::Instance();
  return guide && UIManager::PopupAround(guide->GetObject()) == UIManager::TopPopup() && guide->DismissTip();
}

/// For who doesn't want to be led. False when no hand shows, and in the tutorial.
bool EndHand() {
  if (GameLobbyManager::IsTeachBattle) return false;
  const bool wasShown = PanelGuide::IsPointing() || PanelMissionGuide::IsLeading();
  PanelGuide::FinshGuideByTask();
  if (const auto guide = PanelMissionGuide::Instance()) guide->GetObject().Destroy();
  return wasShown;
}

/// False when nothing is asked inside this window or drawer. A tap on the shade around such a question calls it off.
bool CallOffQuestion(const Object& panel) {
  for (const auto& shade : panel.AllBelow<Button>()) {
    if (!shade->IsRunning() || shade->GetObject().name != "shade") continue;
    shade->OnClick();
    return true;
  }
  return false;
}

/// False when neither a command nor a policy waits for its target.
bool CancelChoiceOnTheMap() {
  const auto commands = CommandManager::Instance();
  if (!commands || !commands->isShowCancel) return PolicyCaster::CancelChoice();
  commands->StopCurrentCommand();
  return true;
}

/// False when neither a drawer of a battle's screen nor the adviser's box is open.
bool CloseDrawer() {
  const World& world = World::Current();
  const auto lists = world.First<PanelCityAndTroopList>();
  const auto marks = PanelMarkPoints::Instance();
  const auto policies = world.First<panelpolicy>();
  const auto quickPolicies = world.First<PanelPolicesBar>();
  if (const auto adviser = PanelDialogBox::Instance()) {
    adviser->OnClose();
  } else if (marks && marks->IsShown()) {
    marks->Hide();
  } else if (lists && lists->IsShown()) {
    if (!CallOffQuestion(lists->GetObject())) lists->Show();  // turns it
  } else if (policies && panelpolicy::_bShow) {
    policies->HidePanel();
  } else if (quickPolicies && quickPolicies->BShow()) {
    quickPolicies->HideView();
  } else {
    return false;
  }
  return true;
}

/// False when nothing on the map is selected, as far as the player knows.
bool Deselect() {
  const auto selector = Selector::Instance();
  const auto isGround = [](const PickInfo& pick) { return !pick._id; };
  if (!selector) return false;
  if (std::ranges::all_of(selector->Selections(), isGround)) return selector->ForgetLostSelection();
  selector->ClearSelection();
  return true;
}

/// Leaves what is no popup, but has taken the place of the home screen or a part of it. False where there is none.
bool StepBack() {
  const World& world = World::Current();
  if (const auto options = PanelOptionAndOther::Instance(); options && options->IsShow()) {
    options->HidePanel();
  } else if (const auto friends = PanelFriends::Instance(); friends && friends->IsRunning()) {
    if (const auto button = FindCloseButton(friends->GetObject())) button->OnClick();
  } else if (const auto battles = world.First<PanelBattleList>(); battles && battles->IsRunning()) {
    GameLobbyManager::OnReturnBtnClick();
  } else if (const auto base = GangSceneManager::Instance(); base && base->IsEntered()) {
    base->LeaveGangScene();
  } else {
    return false;
  }
  return true;
}

}  // namespace

COMPONENT(GameAndroidManager) {}

void GameAndroidManager::Frame() {
  if (!UIManager::Instance()) return;
  const Input& input = World::Current().Service<Input>();
  if (const auto top = UIManager::TopPopup(); top && !World::Current().Service<Screen>().IsKnown(*top)) return;
  if (input.WasKeyPressed("Escape")) return OnBackKey();
  if (!input.WasKeyPressed("Return") && !input.WasKeyPressed("Keypad Enter")) return;
  if (IsSecondOfTwo()) return;
  const auto popup = FindReachablePopup();
  if (const auto box = popup ? popup->Get<BoxWithButtons>() : nullptr) box->OnEnterKey();
}

/// Enter, pressed twice, wasn't meant for the box that the first one has opened, or that has just come up before it.
bool GameAndroidManager::IsSecondOfTwo() {
  constexpr double SECONDS_BETWEEN_PRESSES = 0.5;
  const double now = World::Current().GameTime();
  if (now - _lastEnter < SECONDS_BETWEEN_PRESSES) return true;
  _lastEnter = now;
  return false;
}

void GameAndroidManager::OnBackKey() {
  constexpr double SECONDS_BETWEEN_PRESSES = 1;
  const bool isRepeated =
      World::Current().GameTime() - std::exchange(_lastPress, World::Current().GameTime()) < SECONDS_BETWEEN_PRESSES;
  if (const auto menu = FindOverPopups<PanelCommonPopupMenu>()) return menu->OnHideMenu();
  if (const auto menu = FindOverPopups<KXClickMenu>()) return menu->Close();
  if (const auto console = FindOverPopups<PanelCheater>()) return FindCloseButton(console->GetObject())->OnClick();
  const auto popup = FindReachablePopup();
  if (!UIManager::Popuping()) {
    if (SkipTrip() || DismissTip()) return;
    // It goes together with the order or the selection that it was about.
    const bool wasLed = EndHand();
    if (StepBack()) return;
    // Who is led through the tutorial needs what he has selected and chosen.
    const bool isGuided = GameLobbyManager::IsTeachBattle && PanelGuide::Instance();
    if (!isGuided && (CancelChoiceOnTheMap() || CloseDrawer() || Deselect())) return;
    if (wasLed) return;
    if (isRepeated) return;  // who closes one thing after the other wants to play on
    if (ChannelManager::Instance().GetIsUcStoreOrQuickSDK()) return AccountManager::Instance()->ExitGame();
    ShowQuitBox();
  } else if (GameLobbyManager::IsTeachBattle) {
    return;
  } else if (const auto goal = FindOverPopups<PanelNewMissionComplete>()) {
    goal->OnClick();
  } else if (!popup) {
    return;
  } else if (const auto box = popup->Get<BoxWithButtons>()) {
    box->OnBackKey();
  } else if (DismissTip() || CallOffQuestion(*popup)) {
    return;
  } else if (World::Current().First<panelCreatRoleName>() || OfficialManager::IsSigningIn()) {
    ShowQuitBox();  // there is nothing behind it yet
  } else if (const auto result = popup->Get<PanelNewBattlefieldResult>()) {
    result->OnClose();  // there is no battle left behind it
  } else if (const auto received = popup->Get<PanelGoodsResultShow>()) {
    received->OnOk();  // who opened it shows what is left to buy
  } else if (const auto mission = popup->Get<PanelNewMissionComplete>()) {
    mission->OnClick();  // its reward is offered only once
  } else if (const auto button = FindCloseButton(*popup)) {
    button->OnClick();
  } else {
    UIManager::RemovePopupPanel();
  }
}

void GameAndroidManager::ShowQuitBox() {
  UIManager::Confirm({.title = Localization::Get("NOTE"),
                      .text = Localization::Get("QuitGame"),
                      .buttons = {Localization::Get("OK"), Localization::Get("CANCEL")},
                      .showClose = true},
                     &CustomApplicationQuit);
}

void GameAndroidManager::CustomApplicationQuit() { World::Current().Service<Device>().Quit(); }

}  // namespace kx
