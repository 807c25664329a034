#pragma once

#include <functional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets its label count down to an end, in red, or up from a beginning, or show the time of day. For a countdown alone
/// there is `Countdown`.
class UIProcessTime : public Component {
  COMPONENT_CLASS(UIProcessTime);

 public:
  /// `t` are seconds, to count up with `isAdd` and down without. With `isSystem` it is a moment, in milliseconds since
  /// 1970. At the end of a countdown `finishCallback` is called and the label is empty.
  void ResetTime(int64_t t, bool isAdd, bool isSystem, std::function<void()> finishCallback = {});
  /// Ends it now, as if the time were over.
  void StopRunTime();

 private:
  enum class Kind { None, Down, Up, Clock };

  void Wake() override;
  void Frame() override;

  Color _tempColor;  ///< the label's own
  Kind _kind = Kind::None;
  int64_t _time = 0;      ///< at the beginning
  double _startTime = 0;  ///< by `Clock::RealTime`
  int64_t _shown = -1;    ///< seconds
  std::function<void()> _finishCallback;
};

}  // namespace kx
