#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets the bars at the edges of a panel slide in from outside the screen when it opens: those with a `place` at a
/// side, and those that an anchor holds there. It stands on the panel's root.
class UIEffect : public Component {
  COMPONENT_CLASS(UIEffect);

 public:
  static constexpr float EFFECT_TIME = 0.2f;

  /// What is made wider on wide screens, alone or with all right below it.
  std::vector<Ref<Object>> resetPosAndWidthList, resetPosAndWidthWithChildList;

 private:
  void Wake() override;
  void Start() override { Run(Enter()); }
  Task Enter();
  void SetVisible(bool isVisible);
  /// −1, 0 or 1 along both axes: the side at which a bar stands.
  static Vec2 SideOf(const Widget& bar);
  static void SlideIn(Object& bar, Vec2 side);
};

}  // namespace kx
