#pragma once

#include <optional>

#include "app/kx.hpp"

namespace kx {

/// Lets a finger drag the camera over the base, as if on a rubber band: freely within the inner circle around where it
/// began, ever less towards the outer one. Let go, it glides on inside, and drifts back from outside.
class GangSceneCamera : public Component {
  COMPONENT_CLASS(GangSceneCamera);

 public:
  float m_SpringFactor = 0.5f;  ///< how much a drag is resisted at least, and what a glide keeps in each frame
  float m_InnerRadius = 10, m_OuterRadius = 100;

  /// How much a drag is resisted at a distance from the centre, up to 1.
  static float Factor(float fDistance, float springFactor, float fBRadius, float fSRadius);

 private:
  void Wake() override { m_Center = GetObject().Position(); }
  void Shown() override;
  void Late() override;
  /// False from when a finger has touched a widget until all have lifted.
  bool CheckTouch();
  void TouchToMove(Vec2 finger);
  void MainCitySlide();
  void BackToCenter();
  void Move(Vec2 step);
  float Distance() const;

  Vec3 m_Center;
  Vec2 m_Speed;                 ///< the last step, in x and z
  std::optional<Vec2> _finger;  ///< where it was in the last frame
  float _returnSeconds = 0;     ///< for how long it has been drifting back
  bool m_IsMove = true;
};

}  // namespace kx
