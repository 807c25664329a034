#include "tests/mail/social.hpp"

namespace kx {

void SocialTest::SetUp() {
  ASSERT_TRUE(EnterLobby());
  monty.emplace(*server);
  monty->SignIn("D@monty");
  server->Visit([&](server::World& world) { world.GetRole(monty->roleId).name = "Monty"; });
}

Ref<Object> SocialTest::Named(const std::string& name) {
  const auto popup = UIManager::TopPopup();
  for (const auto& widget : (popup ? *popup : UIManager::Instance()->GetObject()).AllBelow<Widget>()) {
    if (widget->GetObject().name == name) return &widget->GetObject();
  }
  return {};
}

void SocialTest::WaitForNews() {
  static constexpr int32_t NEVER_SENT = -1;
  GameLobbyManager::RemindMap.Set(NEVER_SENT, true);
  GameLobbyManager::ToggleSyncPool(true);
  Wait([] { return !GameLobbyManager::RemindMap.Find(NEVER_SENT); });
}

}  // namespace kx
