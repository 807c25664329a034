#pragma once

#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "mission/ExtMission.hpp"

namespace kx {

/// Names the battle's goal, or the lobby's main mission, and shows its targets for a while when it changes. A tap leads
/// to all missions; its tip, at "offset/Tip", to the guide that shows how it is done.
class PanelMissionFlag : public LatestInstance<PanelMissionFlag> {
  COMPONENT_CLASS(PanelMissionFlag);

 public:
  /// Tells whether something in the battle can be submitted, or is new.
  void RefreshState();
  void CloseFinge() { _showFinge = false; }

 private:
  void Wake() override { RefreshFinge(); }
  void Start() override;
  void Frame() override;

  static const ExtMission* CurMission();
  void OnMissionChanged();
  void OnMissionUpdated();
  void EndGuideToReached();
  void ShowMissionDetail();
  void HideMissionDetail();
  void RefreshFinge();
  void OnClick();
  void OnTipClick();

  Ref<Object> _flag;  ///< holds all its visible parts
  Ref<Object> _canSubmitEffect, _tishiObj, _hasNewEffect;
  Ref<Object> _titleObj;
  Ref<Label> _titleLabel;
  Ref<Object> _tip;
  Ref<Tween> _tween;  ///< brings the targets in
  Ref<TweenScale> _tweenScale;
  std::vector<Ref<Label>> _targetLabel;
  Ref<Object> _finge;
  bool _showFinge = false;
  float _detailSeconds = 0;  ///< for which the targets are still shown
};

}  // namespace kx
