/*
 * Fills lists with copies of a template row, finds and hides objects, and turns times into
 * localized texts. The two row builders share `AddChild`, `IsOnlyTemplate` and `Reposition`; one
 * destroys surplus rows, the other moves them away through `SetUIWidgetVisible`. The duration
 * texts split a `Duration` into units and take their words from `Localization`, through `CountOf`
 * or `TwoUnits`. Some take seconds and others milliseconds, so the caller has to match the unit.
 */
#include "ui/time/UtilityTools.hpp"

#include <algorithm>

#include "app/Duration.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "resources/Localization.hpp"
#include "ui/widgets/UIAnchor.hpp"

namespace kx {
namespace {

constexpr float OUT_OF_SIGHT = -100000;

/// Days, hours or minutes: the largest unit that there is one of, with its word.
std::string LargestUnit(int64_t seconds, const char* day, const char* hour, const char* minute) {
  // Smaller units are dropped, not rounded: 7100 seconds give 1 hour. Below a minute the result is
  // a count of 0 minutes.
  const Duration time = Duration::OfSeconds(seconds);
  if (time.Days() >= 1) return UtilityTools::CountOf(time.Days(), day);
  if (time.Hours() >= 1) return UtilityTools::CountOf(time.Hours(), hour);
  return UtilityTools::CountOf(time.Minutes(), minute);
}

// `first` and `second` fill the places 0 and 2 of the pattern, their localized words 1 and 3.
std::string TwoUnits(const char* pattern, int64_t first, const char* firstUnit, int64_t second,
                     const char* secondUnit) {
  return Format(pattern, first, Localization::Get(firstUnit), second, Localization::Get(secondUnit));
}

constexpr const char* TwoDigits = "{0:D2}{1}{2:D2}{3}";
constexpr const char* Plain = "{0}{1}{2}{3}";

void Reposition(const Ref<Object>& container) {
  if (const auto grid = container->Get<Grid>()) grid->Reposition();
}

/// Neither a row here nor one of another grid.
bool IsOnlyTemplate(const Ref<Object>& item, const Ref<Object>& container) {
  // A template that is itself a row of `container`, or of some other grid, must stay visible. Only
  // one that lies elsewhere may be hidden after copying.
  const auto above = item->Parent();
  return above != container && !(above && above->Get<Grid>());
}

}  // namespace

// Rows.

void UtilityTools::CreateListViewItem(const Ref<Object>& container, const Ref<Object>& item, int count) {
  // The template is switched on for the copying, and hidden again at the end if it is no row
  // itself.
  item->SetActive(true);
  // Goes from the last child to the first, so that the indices still to come stay valid. With 5
  // children and a count of 2, the children 4, 3 and 2 are destroyed. Child 0 is never destroyed,
  // only hidden, and so can be shown again by a later call.
  for (int left = static_cast<int>(container->ChildCount()); left > count; --left) {
    const auto last = container->Child(static_cast<size_t>(left) - 1);
    if (left == 1) {
      last->SetActive(false);
    } else {
      last->Destroy();
    }
  }
  if (count > 0 && container->ChildCount() > 0) container->Child(0)->SetActive(true);
  while (static_cast<int>(container->ChildCount()) < count) {
    const auto added = AddChild(container, item);
    // The new row is already counted, so the number is its index: the third row of a template
    // "item" is called "item2".
    added->name = item->name + std::to_string(container->ChildCount() - 1);
  }
  if (IsOnlyTemplate(item, container)) item->SetActive(false);
  Reposition(container);
}

// Brings all children back first and then moves those from index `count` on away. Rows of an
// earlier, longer list are thus used again instead of being copied anew.
void UtilityTools::CreateSubItemWithoutDestory(const Ref<Object>& container, const Ref<Object>& item, int count) {
  SetUIWidgetVisible(item, true);
  for (auto& child : container->Children()) SetUIWidgetVisible(child, true);
  while (static_cast<int>(container->ChildCount()) < count) {
    const auto added = AddChild(container, item);
    added->name = item->name + std::to_string(container->ChildCount() - 1);
  }
  // A negative count has to become 0 before the cast, or it would turn into a huge index and no
  // row would be hidden.
  for (size_t i = static_cast<size_t>(std::max(count, 0)); i < container->ChildCount(); ++i) {
    SetUIWidgetVisible(container->Child(i), false);
  }
  if (IsOnlyTemplate(item, container)) SetUIWidgetVisible(item, false);
  Reposition(container);
}

Ref<Object> UtilityTools::AddChild(const Ref<Object>& parent, const Ref<Object>& objectTemplate) {
  const auto child = Object::Copy(objectTemplate, parent);
  // The copy is moved to the parent's origin, so the template's own position has no effect on it.
  if (child) child->SetPosition({});
  return child;
}

// The count is read anew in each round, so this relies on `Destroy` taking the child out of its
// parent at once; otherwise the loop would not end.
void UtilityTools::DestroyChildren(const Ref<Object>& parent) {
  while (parent->ChildCount() > 0) parent->Child(parent->ChildCount() - 1)->Destroy();
}

void UtilityTools::SetSubTemplateTransform(const Ref<Object>& parent, const Ref<Object>& son) {
  son->SetParent(parent, Placement::KeepLocal);
}

// Finding.

Ref<Object> UtilityTools::GetChildTransform(const Ref<Object>& root, std::string_view name) {
  return root ? root->FindDeep(name) : nullptr;
}

Ref<Camera> UtilityTools::FindCameraForName(std::string_view cameraName) {
  for (auto& camera : World::Current().All<Camera>()) {
    if (camera->GetObject().name == cameraName) return camera;
  }
  return {};
}

void UtilityTools::SetAnchorUICamera(const Ref<Object>& root) {
  if (!root) return;
  for (auto& anchor : root->AllBelow<UIAnchor>(true)) {
    // An anchor that has a camera keeps it. If no camera of that name is found, the anchor stays
    // without one, and a later call can still fill it.
    if (!anchor->uiCamera) anchor->uiCamera = FindCameraForName("UI Camera");
  }
}

// Showing.

void UtilityTools::SetUIWidgetVisible(const Ref<Object>& object, bool show) {
  if (!object) return;
  // Showing also switches an inactive object on, while hiding leaves its active state alone. Only
  // z tells the two apart, and showing sets it to 0, whatever it was before.
  if (show) object->SetActive(true);
  const Vec3 place = object->Position();
  object->SetPosition({place.x, place.y, show ? 0 : OUT_OF_SIGHT});
}

void UtilityTools::SetObjectVisible(const Ref<Object>& object, bool show) {
  if (!object) return;
  // World x and z both become 0 when shown, so an object doesn't return to where it stood before.
  // Its height is kept, and its active state isn't touched.
  const float away = show ? 0 : -10000;
  object->SetWorldPosition({away, object->WorldPosition().y, away});
}

void UtilityTools::SetLabel(const Ref<Label>& label, const std::string& text) {
  if (label) label->SetText(text.empty() ? " " : text);
}

// Durations.

std::string UtilityTools::CountOf(int64_t count, std::string_view unitKey) {
  // The singular is used only for a count of exactly 1 and only if the language has a text for it:
  // 1 with "Unit_Day" looks for "Unit_Day_One" and falls back to "Unit_Day".
  const std::string singular = std::string(unitKey) + "_One";
  return std::to_string(count) + Localization::Get(count == 1 && Localization::Has(singular) ? singular : unitKey);
}

std::string UtilityTools::TimeParseToHmOrMs(int64_t seconds) {
  const Duration time = Duration::OfSeconds(seconds);
  // The total hours are taken, so days go into them: 90000 seconds give 25 hours and 00 minutes.
  // Below an hour, 309 seconds give 05 minutes and 09 seconds.
  if (time.TotalHours() >= 1) return TwoUnits(TwoDigits, time.TotalHours(), "CN_TIME_H", time.Minutes(), "CN_TIME_M");
  return TwoUnits(TwoDigits, time.TotalMinutes(), "CN_TIME_M", time.Seconds(), "CN_TIME_S");
}

std::string UtilityTools::TimeParseToDayOrHourOrMinuteBefore(int64_t seconds) {
  return LargestUnit(seconds, "Friends_Offline_Days", "Friends_Offline_Hours", "Friends_Offline_minutes");
}

std::string UtilityTools::TimeParseToDayOrHourOrMinute(int64_t seconds) {
  return LargestUnit(seconds, "Unit_Day", "Unit_Hour", "Unit_Minute");
}

std::string UtilityTools::TimeParseToHourOrMinute(int64_t seconds) {
  const Duration time = Duration::OfSeconds(seconds);
  return time.Hours() >= 1 ? CountOf(time.Hours(), "CN_TIME_H") : CountOf(time.Minutes(), "CN_TIME_M");
}

std::string UtilityTools::SetTimeText(int& waitTime, int64_t seconds) {
  const auto [d, h, m, s] = Duration::OfSeconds(seconds).Parts();
  // The wait follows the smaller unit in the text: an hour beside days, a minute beside hours,
  // otherwise a second. For 190800 seconds, which are 2 days and 5 hours, it is 3600.
  waitTime = d >= 1 ? 3600 : h >= 1 ? 60 : 1;
  if (d >= 1) return TwoUnits(Plain, d, "CN_TIME_D", h, "CN_TIME_H");
  if (h >= 1) return TwoUnits(Plain, h, "CN_TIME_H", m, "CN_TIME_M");
  if (m >= 1) return TwoUnits(Plain, m, "CN_TIME_M", s, "CN_TIME_S");
  return std::to_string(s) + Localization::Get("CN_TIME_S");
}

std::string UtilityTools::SetTimeText(int64_t seconds) {
  int waitTime = 0;
  return SetTimeText(waitTime, seconds);
}

std::string UtilityTools::TimeParseToHms(int64_t milliseconds) {
  const Duration time{milliseconds};
  return Format("{0:D2}:{1:D2}:{2:D2}", time.TotalHours(), time.Minutes(), time.Seconds());
}

std::string UtilityTools::TimeParseToDHOrHM(int64_t milliseconds) {
  const Duration time{milliseconds};
  // From a day on the minutes are left out. Below that `Hours` is the whole number of hours, as no
  // day is lost.
  if (time.Days() >= 1) return TwoUnits(TwoDigits, time.Days(), "CN_TIME_D", time.Hours(), "CN_TIME_H");
  return TwoUnits(TwoDigits, time.Hours(), "CN_TIME_H", time.Minutes(), "CN_TIME_M");
}

std::string UtilityTools::TimeParseTod_h_m_s(int64_t milliseconds) {
  const Duration time{milliseconds};
  const std::string clock = Format("{0:D2}:{1:D2}:{2:D2}", time.Hours(), time.Minutes(), time.Seconds());
  // The clock holds only what is left after whole days: 90061000 milliseconds are 1 day and
  // 01:01:01.
  return time.Days() >= 1 ? Format("{0}d {1}", time.Days(), clock) : clock;
}

// Moments.

std::string UtilityTools::GetFormatTimeText(int64_t milliseconds, bool isShowUtc) {
  const int64_t utc = FromUnixMilliseconds(milliseconds);
  const std::string text = FormatDate(Clock::ToLocal(utc), Localization::Get("DAY_AND_TIME"));
  if (!isShowUtc) return text;
  const double hours = static_cast<double>(Clock::LocalNow() - utc) / (3600.0 * TICKS_PER_SECOND);
  const auto rounded = static_cast<int64_t>(RoundHalfAway(static_cast<float>(hours)));
  return Format("{0} (UTC {1}{2:00}:00)", text, rounded < 0 ? "-" : "+", std::abs(rounded));
}

int64_t UtilityTools::UtcToServerTime(int64_t milliseconds) {
  // The offset is added in ticks, so the result reads as the server's wall clock and is no longer
  // a UTC moment.
  return TimeParseUtcTime(milliseconds) + GameLobbyManager::ServerTimeOffsetHours * 3600 * TICKS_PER_SECOND;
}

int64_t UtilityTools::TimeParseUtcTime(int64_t milliseconds) { return FromUnixMilliseconds(milliseconds); }
// Changes only the unit, from ticks to milliseconds since 1970; the server's offset plays no part
// here.
int64_t UtilityTools::ClientTimeToServerTime(int64_t ticks) { return ToUnixMilliseconds(ticks); }

}  // namespace kx
