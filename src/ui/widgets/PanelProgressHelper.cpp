/*
 * Runs a level bar towards a target in a coroutine. `SetDesLevelAndExp` turns the target into a
 * signed way in levels, `PlayProgressBarAni` covers it bar by bar, and `Step` glides the bar
 * through `OnProgressUpdate`. The `_src` fields follow what is shown, so a new run can begin
 * midway. `Init` has to come first, as it supplies `_getLevelExp`.
 */
#include "ui/widgets/PanelProgressHelper.hpp"

#include <cmath>

#include "base/format.hpp"
#include "engine/motion/motions.hpp"

namespace kx {
namespace {

float PartOfLevel(int exp, int needed) {
  // A level that needs 0 counts as full with 0 experience, which avoids dividing 0 by 0.
  return exp < needed ? static_cast<float>(exp) / static_cast<float>(needed) : 1;
}

}  // namespace

COMPONENT(PanelProgressHelper) { Bind<&Self::_lbl_level, &Self::_lbl_exp, &Self::_pgb_exp, &Self::OnClick>(type); }

void PanelProgressHelper::Init(int curLevel, int curExp, int maxLevel, GetLevelExpHandler GetLevelExp,
                               const std::string& levelColor) {
  StopAni();
  _levelColor = levelColor;
  _getLevelExp = std::move(GetLevelExp);
  _rawLevel = _srcLevel = _desLevel = curLevel;
  _srcExp = _desExp = curExp;
  _maxLevel = maxLevel;
  _levelExp = _getLevelExp(curLevel);
  _lbl_level->GetObject().SetActive(false);
  _pgb_exp->SetValue(IsAtTop() ? 1 : PartOfLevel(curExp, _levelExp));
  ShowExp(curExp);
}

void PanelProgressHelper::StopAni() {
  StopMotions(&GetObject());
  StopTasks();
}

void PanelProgressHelper::SetDesLevelAndExp(int desLevel, int desExp) {
  _desLevel = desLevel;
  _desExp = desExp;
  if (_srcLevel == desLevel && _srcExp == desExp) return;
  StopAni();
  const float part = desLevel < _maxLevel ? PartOfLevel(desExp, _getLevelExp(desLevel)) : 0;
  const auto levels = static_cast<float>(desLevel - _srcLevel);
  // From level 3 to level 5 with 40 of 100, the way is 2.4: two level changes, then a stop at 0.4.
  // From 5 down to 3 it is -2.4.
  Run(PlayProgressBarAni(levels + (levels >= 0 ? part : -part)));
}

Task PanelProgressHelper::PlayProgressBarAni(float progress) {
  const bool isUp = progress >= 0;
  const float way = std::fabs(progress);
  const int levels = static_cast<int>(way);
  const float full = isUp ? 1 : 0, empty = 1 - full;
  _levelExp = _getLevelExp(_srcLevel);
  for (int i = 0; i < levels; ++i) {
    // The full bar of the top level stands for no amount, so the way down from there starts at 0
    // and goes straight to the level below.
    const float from = i > 0 ? empty : !isUp && IsAtTop() ? 0 : _pgb_exp->Value();
    // Waits a little longer than the glide, so that it is over before the bar jumps to the next
    // level.
    co_await Seconds{Step(from, full) + 0.1f};
    _srcLevel += isUp ? 1 : -1;
    _levelExp = _getLevelExp(_srcLevel);
    ShowLevel(isUp);
    _pgb_exp->SetValue(isUp && !IsAtTop() ? 0 : 1);
    _srcExp = IsAtTop() ? _desExp : isUp ? 0 : _levelExp;
  }
  // Once level changes have led to the top, the bar is already full and needs no last glide.
  if (levels == 0 || !IsAtTop()) {
    const float end = isUp && IsAtTop() ? 1 : way - static_cast<float>(levels);
    co_await Seconds{Step(_pgb_exp->Value(), end)};
    co_await NextFrame();
    _srcExp = _desExp;
  }
  ShowExp(_desExp);
}

float PanelProgressHelper::Step(float from, float to) {
  const float seconds = std::fabs(to - from) * DURATION;
  Glide(&GetObject(), from, to, [this](float value) { OnProgressUpdate(value); }, {.seconds = seconds});
  return seconds;
}

void PanelProgressHelper::OnProgressUpdate(float value) {
  _pgb_exp->SetValue(value);
  _srcExp = static_cast<int>(static_cast<float>(_levelExp) * value);
  ShowExp(IsAtTop() ? _desExp : _srcExp);
}

void PanelProgressHelper::ShowExp(int exp) {
  _lbl_exp->SetText(Format("{0}/{1}", exp, IsAtTop() ? "∞" : std::to_string(_levelExp)));
}

void PanelProgressHelper::ShowLevel(bool isUp) {
  // On the way down the label disappears when the level from `Init` is reached again.
  _lbl_level->GetObject().SetActive(isUp || _srcLevel != _rawLevel);
  _lbl_level->SetText(Format("{0}+{1}{2}", _levelColor, _srcLevel, isUp && IsAtTop() ? "(Max)" : ""));
}

}  // namespace kx
