#pragma once

#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/server/talker.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// The whole client, and Anna, who is on the same messaging service without one.
struct ChatTest : BattleTest {
  /// The server with Anna in the world's room. The client comes with `Enter`.
  void SetUp() override {
    StartServer();
    anna = Arrive("Anna");
  }
  std::unique_ptr<server::Talker> Arrive(const std::string& name) {
    auto talker = std::make_unique<server::Talker>(*server, name);
    talker->Connect();
    talker->Join(LOBBY_CHANNEL_ID);
    return talker;
  }
  bool Enter() { return EnterLobby() && WaitForRoom(LOBBY_CHANNEL_ID); }
  bool WaitForRoom(int64_t id) {
    return Wait([id] { return Chat().FindChannel(id) && Chat().FindChannel(id)->isLoadHistory; });
  }

  static ChatManager& Chat() { return *ChatManager::Instance(); }
  static int64_t Me() { return ChatManager::RoleId(); }
  /// In the popup on top.
  static Ref<Object> Part(std::string_view name) { return UIManager::TopPopup()->FindDeep(name); }
  static Ref<Object> Strip() { return UIManager::Instance()->GetObject().FindDeep("Strip"); }
  static bool WindowShows(const std::string& text) {
    return Chat().PanelChat && std::ranges::count(ShownTexts(&Chat().PanelChat->GetObject()), text) > 0;
  }
  /// The strip behind the window may show the same words.
  void TapInWindow(const std::string& text) {
    ASSERT_TRUE(Wait([&] { return WindowShows(text); })) << text;
    for (const auto& label : Chat().PanelChat->GetObject().AllBelow<Label>()) {
      if (label->Text() == text) return Tap(PixelsOf(label->GetObject()));
    }
  }

  void Write(const std::string& text) {
    Tap(Part("Input"));
    Type(text);
    Tap("Send");
  }

  std::unique_ptr<server::Talker> anna;
};

}  // namespace kx
