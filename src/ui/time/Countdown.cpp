#include "ui/time/Countdown.hpp"

#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"

namespace kx {

COMPONENT(Countdown) {}

void Countdown::Start(const Ref<Label>& label, double seconds, Callback<> onOver, Text text) {
  const double end = Clock::RealTime() + seconds;  // while the machine sleeps, game time stands still
  const auto left = [end] { return std::llround((end - Clock::RealTime()) * 1000); };
  label->GetObject().GetOrAdd<Countdown>()->Begin(left, std::move(onOver), std::move(text));
}

void Countdown::Until(const Ref<Label>& label, int64_t serverTime, Callback<> onOver, Text text) {
  const auto left = [serverTime] { return serverTime - GameLobbyManager::ServerTime(); };
  label->GetObject().GetOrAdd<Countdown>()->Begin(left, std::move(onOver), std::move(text));
}

void Countdown::Stop(const Ref<Label>& label) {
  if (const auto countdown = label->GetObject().Get<Countdown>()) countdown->Destroy();
}

void Countdown::Begin(std::function<int64_t()> left, Callback<> onOver, Text text) {
  _left = std::move(left);
  _onOver = std::move(onOver);
  _text = text ? std::move(text)
               : [](int64_t time) { return Utility::SecondsToTimeLeftString(static_cast<double>(time / 1000)); };
  _shown = -1;  // the label may have another text by now
  SetEnabled(true);
  Tick();
}

// Time has gone on while nobody saw it.
void Countdown::Shown() { Tick(); }

void Countdown::Frame() { Tick(); }

void Countdown::Tick() {
  if (!_left) return;  // a copy of a running one
  // The last second is shown as such until it is over.
  const int64_t left = std::max<int64_t>(_left(), 0), seconds = (left + 999) / 1000;
  if (seconds != _shown) GetObject().Get<Label>()->SetText(_text(seconds * 1000));
  _shown = seconds;
  if (left > 0) return;
  _shown = -1;
  SetEnabled(false);
  std::exchange(_onOver, {})();
}

}  // namespace kx
