/*
 * Writes a time that counts up, counts down or runs as a clock into the label of its own object.
 * ResetTime sets the kind and the start, Frame works out the whole seconds passed since then and
 * writes only when they change, and StopRunTime empties the label and calls the callback.
 */
#include "ui/time/UIProcessTime.hpp"

#include "base/clock.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(UIProcessTime) {}

void UIProcessTime::Wake() { _tempColor = GetObject().Get<Label>()->GetColor(); }

// isSystem outweighs isAdd for the kind, but the colour follows isAdd alone. For a clock t is in
// milliseconds, otherwise in seconds.
void UIProcessTime::ResetTime(int64_t t, bool isAdd, bool isSystem, std::function<void()> finishCallback) {
  _kind = isSystem ? Kind::Clock : isAdd ? Kind::Up : Kind::Down;
  _time = t;
  _startTime = Clock::RealTime();
  _shown = -1;
  _finishCallback = std::move(finishCallback);
  GetObject().Get<Label>()->SetColor(isAdd ? _tempColor : Color{1, 0, 0, 1});
  Frame();
}

void UIProcessTime::StopRunTime() {
  _kind = Kind::None;
  GetObject().Get<Label>()->SetText("");
  // Taken out before the call, so it runs once and may itself call ResetTime with a new one.
  if (const auto finish = std::exchange(_finishCallback, nullptr)) finish();
}

void UIProcessTime::Frame() {
  if (_kind == Kind::None) return;
  const auto passed = static_cast<int64_t>(Clock::RealTime() - _startTime + 0.001);
  if (passed == _shown) return;
  _shown = passed;
  // A countdown from 0 ends in ResetTime's own call of Frame, so the callback can run before
  // ResetTime returns.
  if (_kind == Kind::Down && passed >= _time) return StopRunTime();
  GetObject().Get<Label>()->SetText(
      _kind == Kind::Clock ? UtilityTools::GetFormatTimeText(_time + passed * 1000, true)
                           : UtilityTools::SetTimeText(_kind == Kind::Up ? _time + passed : _time - passed));
}

}  // namespace kx
