#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The loading screen with its bar and status line. Fractions go from 0 to 1.
///
/// A stage may say how far it goes at most and in how many steps: then each `Next` brings the bar a step closer.
class LoadingProgressBar {
 public:
  void Show();
  void Hide();
  bool IsShown() const { return static_cast<bool>(_resourceLoadingPanel); }

  void Label(const std::string& message);
  /// Also the limit of the steps.
  void SetPercent(float percent);

  /// The bar goes to the limit so far, which then becomes `percent`.
  void SetPercentLimit(float percent);
  void Begin(size_t nSteps);
  void Next();

 private:
  void SetValue(float value);

  Ref<Object> _resourceLoadingPanel;
  Ref<Slider> _progress;
  Ref<engine::Label> _progressLable;
  float _value = 0;
  float _setpValue = 0;
  float _maxPrecent = 0;
};

}  // namespace kx
