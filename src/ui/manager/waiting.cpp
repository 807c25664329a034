// The part of the panel manager that keeps the player waiting for servers.

#include "analytics/Monitor.hpp"
#include "app/scenes/Logo.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// Most answers come sooner, and the screen doesn't get dark for them.
constexpr float UNSEEN_SECONDS = 0.25f;

void UIManager::BeginWaiting(UIWaitingEndType endType, const std::string& code) {
  UIManager& self = *Instance();
  if (self._waiting) return;
  self._isWaitInVain = false;
  self._waiting = self.Run(self.ProcessWaiting(endType, code));
}

void UIManager::GiveUpWaiting() {
  BeginWaiting();  // it may have been ended for another answer
  Instance()->_isWaitInVain = true;
}

void UIManager::EndWaiting() {
  if (!Requests::AreAwaited()) Instance()->LiftMask();
}

void UIManager::LiftMask() {
  if (!_waiting) return;
  _waiting.Stop();
  _waiting = {};
  _waitingEnd = World::Current().GameTime();
  _waitingMask->SetActive(false);
}

bool UIManager::IsWaiting() {
  const auto mask = Instance()->_waitingMask;
  return mask && mask->IsActiveSelf();
}

Task UIManager::ProcessWaiting(UIWaitingEndType endType, std::string code) {
  if (!_waitingMask) _waitingMask = Open("popWaitingMask", _anchorCenter);
  _waitingMask->Get<Panel>()->depth = WAITING_DEPTH;
  _waitingMask->SetActive(true);
  const auto shade = _waitingMask->Child(0);
  if (World::Current().GameTime() > _waitingEnd) shade->SetActive(false);  // otherwise it goes on as it was
  co_await Seconds(UNSEEN_SECONDS);
  shade->SetActive(true);
  const double end = World::Current().GameTime() + WAITING_SECONDS - UNSEEN_SECONDS;
  const bool isEndless = endType == UIWaitingEndType::Never;
  co_await Until([&] { return _isWaitInVain || (!isEndless && World::Current().GameTime() >= end); });

  if (endType == UIWaitingEndType::Login) {
    ShowConnectionError(code);
    co_return;
  }
  Requests::GiveUp();
  const std::string text = Localization::Get(code.empty() ? "CONNECTING_BUSY" : code);
  const auto onRead = [](int) {
    Instance()->LiftMask();
    OnWaitedInVain();
  };
  const auto box = ShowMessageBox(
      {.title = Localization::Get("WARNING"), .text = text, .buttons = {Localization::Get("MESSAGEBOX_YES")}}, onRead);
  if (!box) co_return;                   // the client starts anew
  co_await Until([&] { return !box; });  // whatever closes all windows doesn't press its button
  onRead(0);
}

void UIManager::ShowConnectionError(const std::string& code) {
  Restart(code, Localization::Get("WARNING"), Localization::Get(code));
}

void UIManager::Restart(const std::string& cause, const std::string& title, const std::string& text) {
  if (std::exchange(Instance()->_showingConnectionError, true)) return;
  Monitor::ConnectError(cause);
  Logo::Reload(title, text, Localization::Get("CONNECTING_AGAIN"));
}

}  // namespace kx
