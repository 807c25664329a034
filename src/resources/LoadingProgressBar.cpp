/*
 * Opens the loading panel and moves its bar, either straight to a fraction or in equal steps up to
 * a limit. SetPercentLimit sets the stage's end, Begin divides the way there, and Next walks it,
 * so they are called in that order.
 */
#include "resources/LoadingProgressBar.hpp"

#include "ui/depths.hpp"

namespace kx {

/// Over the panels of the scene and under all popups, so that boxes can be read.
static constexpr int DEPTH = PanelDepths::DP_POP;

void LoadingProgressBar::Show() {
  // A second call keeps the open panel and its progress.
  if (_resourceLoadingPanel) return;
  const auto camera = World::Current().FindTagged("UI Camera");
  _resourceLoadingPanel = Open("panelResourceLoading", camera->Find("Center"));
  _resourceLoadingPanel->Get<Panel>()->depth = DEPTH;
  if (World::Current().Service<Templates>().Find("PanelLoadingTip")) {
    Open("PanelLoadingTip", _resourceLoadingPanel)->Get<Panel>()->depth = DEPTH + 1;
  }
  const auto part = [&](const char* name) { return _resourceLoadingPanel->FindDeep(name); };
  _progress = part("Progress Bar")->Get<Slider>();
  _progressLable = part("Progress Lable")->Get<engine::Label>();
  SetPercent(0);
}

void LoadingProgressBar::Hide() {
  if (_resourceLoadingPanel) _resourceLoadingPanel->DestroyNow();
}

void LoadingProgressBar::Label(const std::string& message) {
  if (_progressLable) _progressLable->SetText(message);
}

void LoadingProgressBar::SetPercent(float percent) {
  SetValue(percent);
  _maxPrecent = percent;
}

void LoadingProgressBar::SetPercentLimit(float percent) {
  SetValue(_maxPrecent);
  _maxPrecent = percent;
}

void LoadingProgressBar::Begin(size_t nSteps) {
  // From 0.1 with a limit of 0.5, four steps are 0.1 each. Zero steps leave the bar still.
  _setpValue = nSteps ? (_maxPrecent - _value) / static_cast<float>(nSteps) : 0;
}

// Extra calls stop at the limit, and the bar never moves back.
void LoadingProgressBar::Next() { SetValue(std::max(_value, std::min(_value + _setpValue, _maxPrecent))); }

void LoadingProgressBar::SetValue(float value) {
  _value = value;
  if (_progress) _progress->SetValue(value);
}

}  // namespace kx
