/*
 * Moves the camera in Late: one finger drags it, and without a drag it moves by itself, unless a
 * touch began on a widget. A drag leaves its last step in m_Speed, from which the glide within the
 * inner radius starts. Beyond that radius the camera is drawn back towards the place it had in
 * Wake.
 */
#include "alliance/base/GangSceneCamera.hpp"

#include <cmath>

#include "engine/input/input.hpp"

namespace kx {

COMPONENT(GangSceneCamera) { Bind<&Self::m_SpringFactor, &Self::m_InnerRadius, &Self::m_OuterRadius>(type); }

float GangSceneCamera::Factor(float fDistance, float springFactor, float fBRadius, float fSRadius) {
  // With radii 10 and 100, a distance of 77.5 gives a share of 0.75 and a resistance of 0.5625. At
  // 100 it is 1, and the finger no longer moves the camera.
  const float share = std::clamp((fDistance - fSRadius) / (fBRadius - fSRadius), springFactor, 1.0f);
  return share * share;
}

void GangSceneCamera::Shown() {
  GetObject().SetPosition(m_Center);
  m_Speed = {};
  _finger.reset();
}

float GangSceneCamera::Distance() const {
  const Vec3 away = GetObject().Position() - m_Center;
  return std::hypot(away.x, away.z);
}

void GangSceneCamera::Move(Vec2 step) { GetObject().SetPosition(GetObject().Position() + Vec3{step.x, 0, step.y}); }

bool GangSceneCamera::CheckTouch() {
  const auto& touches = World::Current().Service<Input>().Touches();
  m_IsMove = touches.empty() || (m_IsMove && std::ranges::none_of(touches, &Touch::isOnWidget));
  return m_IsMove;
}

void GangSceneCamera::Late() {
  if (!CheckTouch()) return _finger.reset();
  Input& input = World::Current().Service<Input>();
  if (input.TouchCount() == 1) return TouchToMove(input.Pointer());
  // Forgotten, so that the next single finger starts a new drag instead of jumping from the old
  // place.
  _finger.reset();
  Distance() > m_InnerRadius ? BackToCenter() : MainCitySlide();
}

void GangSceneCamera::TouchToMove(Vec2 finger) {
  const float distance = Distance();
  const float resistance =
      distance < m_InnerRadius ? m_SpringFactor : Factor(distance, m_SpringFactor, m_OuterRadius, m_InnerRadius);
  _returnSeconds = 0;
  m_Speed = (finger - _finger.value_or(finger)) * ((1 - resistance) / 2);
  _finger = finger;
  Move(m_Speed);
}

void GangSceneCamera::MainCitySlide() {
  constexpr float STILL = 0.01f;
  _returnSeconds = 0;
  m_Speed = m_Speed * m_SpringFactor;
  if (std::abs(m_Speed.x) < STILL && std::abs(m_Speed.y) < STILL) return;
  Move(m_Speed);
}

/// Slowly at first and then ever faster, by the time that has passed and not by frames.
void GangSceneCamera::BackToCenter() {
  constexpr float PULL = 18;  // what is left of the way shrinks by e to the power of this times the seconds squared
  const float before = std::exchange(_returnSeconds, _returnSeconds + World::Current().FrameTime());
  // The steps multiply to e^(-18t²) however the frames fall: after 0.2 seconds about 49% of the
  // way is left.
  const float share = 1 - std::exp(PULL * (before * before - _returnSeconds * _returnSeconds));
  const Vec3 way = m_Center - GetObject().Position();
  // Without speed the camera stops once it is back inside the inner radius.
  m_Speed = {};
  Move(Vec2{way.x, way.z} * share);
}

}  // namespace kx
