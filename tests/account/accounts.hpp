#pragma once

#include <regex>

#include "app/CommonConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "resources/Localization.hpp"
#include "server/lobby/accounts/outbox.hpp"
#include "tests/app/client.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// A player who fills in forms, on a server with its usual settings.
struct AccountTest : ClientTest {
  void StartBuild(const std::string& store) {
    if (!server) StartServer(server::Options{}.settings);
    Start();
    CommonConfig::Instance().Set("storeChannel", store);
  }
  /// The next start is on another device.
  void LeaveDevice() {
    Quit();
    std::filesystem::remove_all(disk / "client");
  }
  /// The lobby that is open now has to go first.
  bool WaitForRestart() {
    return Wait([] { return !GameLobbyManager::IsOpen(); });
  }

  static std::string Says(std::string_view key) { return Localization::Get(key); }
  static int64_t RoleId() { return GameLobbyManager::EnterBattleData.roleId; }
  static Ref<Object> Named(const std::string& name) { return UIManager::Instance()->GetObject().FindDeep(name); }
  static Ref<Object> OnTop(const std::string& name) { return UIManager::TopPopup()->FindDeep(name); }
  void Settle() {
    Frame(3);
    Wait([] { return !UIManager::IsWaiting(); });
    Frame(3);
  }
  void OpenRoleWindow(const std::string& tab = {}) {
    Tap(Named("roleHead"));
    Settle();
    if (tab.empty()) return;
    Tap(OnTop(tab));
    Settle();
  }
  /// In place of what stood there.
  void Fill(const Ref<Object>& field, const std::string& text) {
    Tap(field);
    field->Get<TextInput>()->SetText("");
    Type(text);
  }
  /// Asks for a code, and reads it in the outbox.
  std::string GetCode() {
    Tap(OnTop("GetCode"));
    Settle();
    std::string page;
    server->Visit([&](server::World& world) { page = server::OutboxPage(world); });
    std::smatch code;
    return std::regex_search(page, code, std::regex("<code>(\\d+)")) ? code.str(1) : "";
  }
};

}  // namespace kx
