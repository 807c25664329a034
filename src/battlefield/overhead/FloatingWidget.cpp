/*
 * Keeps a panel over a point of the world and drives the animations that run on its age. StandAt
 * or Follow sets the place and restarts the age; from then on Late adds the frame time, places the
 * panel and calls Animate, in that order.
 */
#include "battlefield/overhead/FloatingWidget.hpp"

#include "battlefield/actors/zoom.hpp"
#include "engine/motion/curve.hpp"
#include "ui/UIManager.hpp"

namespace kx {

void FloatingWidget::Wake() { _panel = GetObject().GetOrAdd<Panel>(); }

void FloatingWidget::StandAt(const Vec3& worldPos) {
  _target = nullptr;
  _lastPos = worldPos;
  _age = 0;
  _isPlaced = true;
  Place();
  Animate(0);
}

void FloatingWidget::Follow(const Ref<Object>& target) {
  // StandAt clears the target, so the new one can be set only afterwards.
  StandAt(target->WorldPosition());
  _target = target;
}

void FloatingWidget::Late() {
  if (!_isPlaced) return;
  _age += World::Current().FrameTime();
  Place();
  Animate(_age);
}

void FloatingWidget::Place() {
  constexpr float OUT_OF_SIGHT = -100'000;
  const auto camera = TerrainCamera::Instance();
  if (!camera) return;
  if (_target) _lastPos = _target->WorldPosition();
  const Vec3 pixels = camera->WorldPosToScreen(_lastPos);
  const float scale = UIManager::VexoScale();
  const bool isSeen = pixels.z > 0 && !(_isHiddenFromAfar && IsFarLayer());
  // Hiding only moves the panel away in depth; its age runs on meanwhile.
  GetObject().SetPosition({pixels.x * scale + _aside, pixels.y * scale + _lift, isSeen ? 0 : OUT_OF_SIGHT});
}

void PoppingWidget::Pop(Object& shown, float age, float fromScale, float toScale, float rise) {
  constexpr float GROWN = 0.5f, RISEN = 1, FADING = 1.5f, GONE = 2.5f;
  if (age >= GONE) return GetObject().Destroy();
  const auto part = [age](float from, float to) { return std::clamp((age - from) / (to - from), 0.f, 1.f); };
  const float scale = Lerp(fromScale, toScale, Ease(Curve::BackOut, part(0, GROWN)));
  shown.SetScale({scale, scale, 1});
  shown.SetPosition({0, rise * part(0, RISEN), 0});
  // A negative age is a delay before the pop, spent invisible. At 2 seconds alpha is 0.5.
  SetAlpha(age < 0 ? 0 : 1 - part(FADING, GONE));
}

void RisingLines::Wake() {
  FloatingWidget::Wake();
  _isHiddenFromAfar = true;
}

void RisingLines::Rise(std::vector<Ref<Object>> lines, const Vec3& worldPos) {
  // The lines have to be there first, because StandAt already animates them once.
  _lines = std::move(lines);
  StandAt(worldPos);
}

void RisingLines::Animate(float age) {
  constexpr float FADING = 0.25f;  // the last part of a line's time
  if (age >= duration + interval * (static_cast<float>(_lines.size()) - 1)) return OnRisen();
  for (size_t i = 0; i < _lines.size(); ++i) {
    Object& line = *_lines[i];
    const auto index = static_cast<float>(i);
    const float part = (age - index * interval) / duration;
    line.SetPosition({0, index * line.Get<Widget>()->Height() * hightFactor + hight * part, 0});
    // A line that hasn't begun needs its own case, since the formula would show it fully. At a
    // part of 0.9 alpha is 0.4.
    const float alpha = part < 0 ? 0 : std::clamp((1 - part) / FADING, 0.f, 1.f);
    line.EachChild([alpha](Object& child) { child.Get<Widget>()->SetAlpha(alpha); });
  }
}

}  // namespace kx
