/*
 * Puts a second player beside the client and lets tests wait for what the lobby answers. Delay
 * makes the server hold one request back for a second and notes the answered numbers in a set that
 * this file shares; WaitForAnswerTo polls that set, so it needs the number from the latest Delay,
 * which empties it.
 */
#include "tests/mail/social.hpp"

#include <atomic>
#include <memory>
#include <set>

namespace kx {
namespace {

std::set<uint32_t> answeredQuestions;

void NoteAnswer(uint32_t question) { answeredQuestions.insert(question); }

}  // namespace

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
  // The wait ends when this planted entry is gone, which older contents of the map can't feign.
  GameLobbyManager::RemindMap.Set(NEVER_SENT, true);
  GameLobbyManager::ToggleSyncPool(true);
  Wait([] { return !GameLobbyManager::RemindMap.Find(NEVER_SENT); });
}

uint32_t SocialTest::Delay(const std::string& name, const std::function<uint32_t()>& ask) {
  answeredQuestions.clear();
  SocketWorker::OnAnswered.Add(&NoteAnswer);
  const auto isTaken = std::make_shared<std::atomic<bool>>(false);
  server->BreakByChance([name, isTaken](const std::string& request) -> server::Trouble {
    // Just the first request of that name is held back, so later ones overtake it.
    if (request != name || isTaken->exchange(true)) return {};
    return {.delay = std::chrono::seconds(1)};
  });
  const uint32_t question = ask();
  // Otherwise a later request of the same name could take the delay.
  Wait([&] { return isTaken->load(); });
  return question;
}

bool SocialTest::WaitForAnswerTo(uint32_t question) {
  const bool hasCome = Wait([&] { return answeredQuestions.contains(question); });
  WaitForAnswers();
  return hasCome;
}

}  // namespace kx
