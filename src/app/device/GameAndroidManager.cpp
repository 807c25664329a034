#include "app/device/GameAndroidManager.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "account/official/OfficialManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "engine/device/device.hpp"
#include "engine/input/input.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(GameAndroidManager) {}

void GameAndroidManager::Frame() {
  if (World::Current().Service<Input>().WasKeyPressed("Escape") && UIManager::Instance()) OnBackKey();
}

void GameAndroidManager::OnBackKey() {
  if (!UIManager::Popuping()) {
    if (ChannelManager::Instance().GetIsUcStoreOrQuickSDK()) return AccountManager::Instance()->ExitGame();
    ShowQuitBox();
  } else if (GameLobbyManager::IsTeachBattle || UIManager::IsWaiting()) {
    return;
  } else if (const auto box = UIManager::Instance()->panelMessageBox) {
    box->Get<KXMessageBox>()->OnBackKey();
  } else if (World::Current().First<panelCreatRoleName>() || OfficialManager::IsSigningIn()) {
    ShowQuitBox();  // there is nothing behind it yet
  } else if (const auto result = UIManager::TopPopup()->Get<PanelNewBattlefieldResult>()) {
    result->OnClose();  // there is no battle left behind it
  } else {
    UIManager::RemovePopupPanel();
  }
}

void GameAndroidManager::ShowQuitBox() {
  UIManager::ShowMessageBox({.title = Localization::Get("NOTE"),
                             .text = Localization::Get("QuitGame"),
                             .buttons = {Localization::Get("OK"), Localization::Get("CANCEL")},
                             .showClose = true},
                            [](int button) {
                              if (button == 0) CustomApplicationQuit();
                            });
}

void GameAndroidManager::CustomApplicationQuit() { World::Current().Service<Device>().Quit(); }

}  // namespace kx
