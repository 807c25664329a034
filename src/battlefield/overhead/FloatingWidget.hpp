#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A panel of the scene that stays over a place of the world while the camera moves, below all of the HUD.
class FloatingWidget : public Component {
 protected:
  /// It also starts to count its age.
  void StandAt(const Vec3& worldPos);
  /// It stays at the object's last place when that is gone.
  void Follow(const Ref<Object>& target);
  /// In each frame, with the seconds since it got its place.
  virtual void Animate(float) {}
  void SetAlpha(float alpha) { _panel->alpha = alpha; }

  float _lift = 0, _aside = 0;  ///< units above the place and to its right
  bool _isHiddenFromAfar = false;

  void Wake() override;

 private:
  void Late() override;
  void Place();

  Ref<Panel> _panel;
  Ref<Object> _target;
  Vec3 _lastPos;
  float _age = 0;
  bool _isPlaced = false;
};

/// One that is there for two and a half seconds: something pops up, rises for a second, stays, and fades.
class PoppingWidget : public FloatingWidget {
 protected:
  /// `age` counts from the pop. It ends the widget when its time is over.
  void Pop(Object& shown, float age, float fromScale, float toScale, float rise);
};

/// One whose lines rise one after the other, each above the one before.
class RisingLines : public FloatingWidget {
 public:
  float duration = 1;     ///< seconds that a line rises
  float interval = 0.3f;  ///< from one line to the next
  float hight = 60;       ///< how far each one rises
  float hightFactor = 1.1f;

 protected:
  void Rise(std::vector<Ref<Object>> lines, const Vec3& worldPos);
  virtual void OnRisen() = 0;

  void Wake() override;

 private:
  void Animate(float age) override;

  std::vector<Ref<Object>> _lines;
};

}  // namespace kx
