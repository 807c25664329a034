#pragma once

#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "tech/casting/PolicyCaster.hpp"

namespace kx {

/// The player's policies in one row that slides out beside the battle's buttons, and stays there while he casts.
class PanelPolicesBar : public PolicyCaster {
  COMPONENT_CLASS(PanelPolicesBar);

 public:
  /// True from the moment at which it has come to rest on the screen.
  bool BShow() const { return _bShow; }
  /// Builds the row anew when the player has a policy that it lacks.
  void InitData();
  void ToogleShow();
  void HideView();

 private:
  void Start() override;
  void ShowCast(const path::Policy& policy) override;
  void OnNotifyCurrPolicyPoint(const ls::protocol::policy::NotifyCurrPolicyPoint::Data& news);
  void ShowPoints(int32_t points);
  float HiddenX() const;
  void MoveTo(float x);
  void OnMoved();

  Ref<TweenPosition> _rootObj;
  Ref<Label> _lbPolicyPoint;
  bool _bShow = false;
};

}  // namespace kx
