#pragma once

#include <functional>
#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A bar for level and experience that runs from one state to the next, level by level. A click during a run begins it
/// anew from what is shown.
///
///     _bar->Init(role.level, role.curXp, MAX_LEVEL, [](int level) { return NeededFor(level); });
///     _bar->SetDesLevelAndExp(reply.level, reply.curXp);
class PanelProgressHelper : public Component {
  COMPONENT_CLASS(PanelProgressHelper);

 public:
  static constexpr float DURATION = 1;  ///< seconds for a whole bar

  /// The experience that a level needs.
  using GetLevelExpHandler = std::function<int(int level)>;

  /// `levelColor` is a mark for the gained level, such as "[22da0a]".
  void Init(int curLevel, int curExp, int maxLevel, GetLevelExpHandler GetLevelExp, const std::string& levelColor = {});
  void SetDesLevelAndExp(int desLevel, int desExp);
  void StopAni();
  void OnClick() { SetDesLevelAndExp(_desLevel, _desExp); }

 private:
  bool IsAtTop() const { return _srcLevel >= _maxLevel; }
  void ShowExp(int exp);
  void ShowLevel(bool isUp);
  void OnProgressUpdate(float value);
  /// Gives the seconds that it takes.
  float Step(float from, float to);
  /// `progress` is the way in levels, negative on the way down. Its fraction is where the bar stops.
  Task PlayProgressBarAni(float progress);

  Ref<Label> _lbl_level, _lbl_exp;
  Ref<Slider> _pgb_exp;

  GetLevelExpHandler _getLevelExp;
  std::string _levelColor;
  int _rawLevel = 0;               ///< at the beginning
  int _srcLevel = 0, _srcExp = 0;  ///< shown now
  int _desLevel = 0, _desExp = 0;  ///< to be reached
  int _maxLevel = 0;
  int _levelExp = 0;  ///< what the shown level needs
};

}  // namespace kx
