#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A strip of buttons that makes room for others. While it is away, the button that brings it back pulses, and has a
/// red point when any of the strip's has one.
class PanelLobbyBtnEffect : public Component {
  COMPONENT_CLASS(PanelLobbyBtnEffect);

 private:
  void Wake() override;
  void ShowBtnList();
  void OnTweenPosFinish();

  Ref<TweenScale> _btMore;
  std::vector<Ref<Object>> _pad;  ///< the red points; the last one is that of the button
  float _moveWidth = -100, _moveHeight = 0;

  Ref<TweenPosition> _tween;
  Vec3 _rest;
  bool _isAway = false;
};

}  // namespace kx
