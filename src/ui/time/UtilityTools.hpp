#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/kx.hpp"
#include "base/clock.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Small helpers for panels, and texts for times.
struct UtilityTools {
  // Rows made from a template row.
  /// Makes `container` hold `count` copies of `item`. It keeps at least one child, hidden when there is nothing to
  /// show.
  static void CreateListViewItem(const Ref<Object>& container, const Ref<Object>& item, int count);
  /// The same, but what is too many is moved out of sight and kept.
  static void CreateSubItemWithoutDestory(const Ref<Object>& container, const Ref<Object>& item, int count);
  /// A copy at the parent's place, in its layer.
  static Ref<Object> AddChild(const Ref<Object>& parent, const Ref<Object>& objectTemplate);
  static void DestroyChildren(const Ref<Object>& parent);
  /// Puts one object below another without changing its place, turn and scale there.
  static void SetSubTemplateTransform(const Ref<Object>& parent, const Ref<Object>& son);

  // Finding.
  template <class T>
  static Ref<T> MustGetComponent(const Ref<Object>& object) {
    return object->GetOrAdd<T>();
  }
  /// The first of that name at or below `root`; none without a root.
  static Ref<Object> GetChildTransform(const Ref<Object>& root, std::string_view name);
  /// An active camera of the scene by its name.
  static Ref<Camera> FindCameraForName(std::string_view cameraName);
  /// Gives the UI's camera to all anchors that have none.
  static void SetAnchorUICamera(const Ref<Object>& root);

  // Showing. None of these minds an object that isn't there.
  /// Hides by moving out of sight: what is hidden goes on working.
  static void SetUIWidgetVisible(const Ref<Object>& object, bool show);
  static void SetObjectVisible(const Ref<Object>& object, bool show);
  static void SetLabel(const Ref<Label>& label, const std::string& text);
  /// Without telling whoever listens to the slider.
  static void SetSliderValueSilence(const Ref<Slider>& slider, float value) { slider->SetSilently(value); }

  /// "1 day", "3 days": a number with the text that stands right behind it.
  static std::string CountOf(int64_t count, std::string_view unitKey);

  // Durations in seconds.
  static std::string TimeParseToHmOrMs(int64_t seconds);                   ///< "01h30m", "05m09s"
  static std::string TimeParseToDayOrHourOrMinuteBefore(int64_t seconds);  ///< "3 hours ago"
  static std::string TimeParseToDayOrHourOrMinute(int64_t seconds);        ///< "3 hours"
  static std::string TimeParseToHourOrMinute(int64_t seconds);             ///< "3h"
  /// "2d5h". Sets `waitTime` to the seconds until the text has to be made anew.
  static std::string SetTimeText(int& waitTime, int64_t seconds);
  static std::string SetTimeText(int64_t seconds);
  // In milliseconds.
  static std::string TimeParseToHms(int64_t milliseconds);      ///< "25:00:07"
  static std::string TimeParseToDHOrHM(int64_t milliseconds);   ///< "02d05h", "05h10m"
  static std::string TimeParseTod_h_m_s(int64_t milliseconds);  ///< "1d 01:01:01"

  // Moments, in milliseconds since 1970, and dates as ticks.
  /// "Dec.26  9:05" by the device's clock, with its distance from the given moment if asked: " (UTC +08:00)".
  static std::string GetFormatTimeText(int64_t milliseconds, bool isShowUtc);
  /// The date on the server's wall clock.
  static int64_t UtcToServerTime(int64_t milliseconds);
  static int64_t TimeParseUtcTime(int64_t milliseconds);
  static int64_t ClientTimeToServerTime(int64_t ticks);
};

}  // namespace kx
