// The part of the panel manager that keeps the player waiting for servers.

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/scenes/Logo.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// Most answers come sooner, and the screen doesn't get dark for them.
constexpr float UNSEEN_SECONDS = 0.25f;

// An owner has one wait at a time. A second call for the same owner is ignored, even with another
// end type or code.
void UIManager::BeginWaiting(const Ref<Component>& owner, UIWaitingEndType endType, const std::string& code) {
  UIManager& self = *Instance();
  if (std::ranges::count(self._waits, owner, &Wait::owner) > 0) return;
  self._waits.push_back({owner, self.Run(self.ProcessWaiting(owner, endType, code))});
}

void UIManager::EndWaiting(Ref<Component> owner) {
  const auto self = Instance();
  if (!self || self->_waits.empty()) return;
  // Waits whose owner is gone are cleared along with those of the given owner. The mask stays
  // until the last one is over.
  std::erase_if(self->_waits, [&](Wait& wait) {
    const bool isOver = !wait.owner || wait.owner == owner;
    if (isOver) wait.task.Stop();
    return isOver;
  });
  if (!self->_waits.empty()) return;
  // Lets ProcessWaiting see that a new wait starts at the very moment the last one ended, so the
  // shade doesn't flicker.
  self->_waitingEnd = World::Current().GameTime();
  self->_waitingMask->SetActive(false);
}

bool UIManager::IsWaiting() {
  const auto mask = Instance()->_waitingMask;
  return mask && mask->IsActiveSelf();
}

// The mask comes up at once, its shade after UNSEEN_SECONDS. Then the task waits until the owner
// is gone or WAITING_SECONDS have passed; with Never only the first counts. The arguments are
// copies because they must outlive the caller while the task is suspended.
Task UIManager::ProcessWaiting(Ref<Component> owner, UIWaitingEndType endType, std::string code) {
  const double start = World::Current().GameTime();
  if (!_waitingMask) _waitingMask = Open("popWaitingMask", _anchorCenter);
  const auto shade = _waitingMask->Child(0);
  if (_waits.empty() && start > _waitingEnd) shade->SetActive(false);  // otherwise it goes on as it was
  _waitingMask->Get<Panel>()->depth = WAITING_DEPTH;
  _waitingMask->SetActive(true);
  const auto isPast = [start](float seconds) { return World::Current().GameTime() >= start + seconds; };
  co_await Until([&] { return !owner || isPast(UNSEEN_SECONDS); });
  if (owner) shade->SetActive(true);
  co_await Until([&] { return !owner || (endType != UIWaitingEndType::Never && isPast(WAITING_SECONDS)); });
  // Leaves without EndWaiting, so the mask stays up behind the connection error.
  if (owner && endType == UIWaitingEndType::Login) {
    ShowConnectionError(code);
    co_return;
  }
  if (owner) co_await TellOfNoAnswer(code);
  // If the owner is gone, this still removes its wait, since EndWaiting drops all that have no
  // owner.
  EndWaiting(owner);
}

Task UIManager::TellOfNoAnswer(std::string code) {
  const auto box = ShowMessageBox({.title = Localization::Get("WARNING"),
                                   .text = Localization::Get(code.empty() ? "CONNECTING_BUSY" : code),
                                   .buttons = {Localization::Get("MESSAGEBOX_YES")}});
  co_await Until([&] { return !box; });  // whatever closes all windows doesn't press its button
}

void UIManager::ShowConnectionError(const std::string& code) {
  Restart(code, Localization::Get("WARNING"), Localization::Get(code));
}

void UIManager::Restart(const std::string& cause, const std::string& title, const std::string& text) {
  // Only the first call gets through, however many requests fail together. The flag also keeps
  // ShowMessageBox from opening boxes.
  if (std::exchange(Instance()->_showingConnectionError, true)) return;
  Monitor::ConnectError(cause);
  Logo::Reload(title, text, Localization::Get("CONNECTING_AGAIN"));
}

}  // namespace kx
