#pragma once

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "ui/depths.hpp"

namespace kx {

/// Of the drawers at the left: over the frame of the screen and its menu, under all popups.
constexpr int DRAWER_DEPTH = PanelDepths::DP_BAR_MENU + 1;

/// Plays a tween from its beginning, between new ends.
inline void SetTween(TweenPosition& tween, const Vec3& from, const Vec3& to) {
  tween.from = from;
  tween.to = to;
  tween.Restart();
}

/// Lets the arrow of a column point back while the column is put away.
inline void PointArrow(Object& arrow, bool isAway) { arrow.SetEulerAngles({0, 0, isAway ? 180.0f : 0}); }

}  // namespace kx
