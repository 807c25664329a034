/*
 * Shows a countdown over a city's shield, based on a stored end in game time. ResetTime sets that
 * end, ShowClock works out the seconds left and creates or reuses the clock, and StopRunTime
 * destroys it. The end survives hiding, so a city shown again gets a clock with the right time.
 */
#include "city/CityProtectTime.hpp"

#include "battlefield/overhead/FloatingWidget.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

/// The clock itself.
class PanelProtectTime : public FloatingWidget {
  COMPONENT_CLASS(PanelProtectTime);

 public:
  void Show(const Ref<Object>& over, double seconds, Callback<> onOver) {
    _isHiddenFromAfar = true;
    Follow(over);
    Countdown::Start(_time, seconds, std::move(onOver),
                     [](int64_t milliseconds) { return UtilityTools::SetTimeText(milliseconds / 1000); });
  }

 private:
  Ref<Label> _time;
};

COMPONENT(PanelProtectTime) { Bind<&Self::_time>(type); }

COMPONENT(CityProtectTime) {}

void CityProtectTime::ResetTime(int64_t t, float lastUpdateTime) {
  // 60 seconds left at game time 100 end at 160. No protection is stored as 0, which ShowClock
  // takes as over.
  const double endTime = t > 0 ? lastUpdateTime + static_cast<double>(t) : 0;
  if (std::exchange(_endTime, endTime) != endTime) ShowClock();
}

void CityProtectTime::ShowClock() {
  const double left = _endTime - World::Current().GameTime();
  if (left <= 0 || !GetObject().IsActive()) return StopRunTime();
  if (!_clock) _clock = UIManager::AddSceneUI("Panels", "panelProtectTime");
  _clock->Get<PanelProtectTime>()->Show(GetObject().Find("clock"), left, {this, &Self::StopRunTime});
}

void CityProtectTime::StopRunTime() {
  // Emptied before Destroy, so a second call, as from Hidden and then Gone, finds nothing to do.
  if (const auto clock = std::exchange(_clock, nullptr)) clock->Destroy();
}

}  // namespace kx
