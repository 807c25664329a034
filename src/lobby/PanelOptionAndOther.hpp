#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "ui/widgets/UnSelectListener.hpp"

namespace kx {

/// A menu of further things that slides in from the right, in the lobby and in battles. A press beside it sends it
/// away.
class PanelOptionAndOther : public SceneSingleton<PanelOptionAndOther> {
  COMPONENT_CLASS(PanelOptionAndOther);

 public:
  /// Slides the scene's menu in, or out again. `button` is what was pressed for it.
  static void Toggle(const Ref<Object>& button);
  /// The same for this one.
  void ShowPanel(const Ref<Object>& button = {});
  void HidePanel();
  bool IsShow() const { return _isShown; }

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;
  void Slide(bool isIn);
  void OnPressElsewhere();
  void OnFinishTween() { _isMoving = false; }

  void OnFriendClick();
  void OnBadgeClick();
  void OnDiscountCodeClick();
  void OnFAQClick();
  void OnForumClick();
  void OnCustomServiceClick();
  void OnFaceBookClick();
  void OnTwitterClick();
  void OnSettingClick();
  void OnExitClick();
  void OnAchievementClick();
  void OnRankClick();

  std::vector<Ref<Object>> btns;  ///< in the order of the actions
  Ref<Grid> _btTrans;
  Ref<Label> _sysTime;  ///< on the server's wall clock
  Ref<Label> _lbVersion, _lbBattleId;
  Ref<TweenPosition> _tween;
  Ref<Object> _spAchieveRed;

  bool _isShown = false;
  bool _isMoving = false;
};

}  // namespace kx
