#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class panel_HandMotion;

/// The frame and the hand of the battlefield's guides, over all windows and boxes: the piece `<GuidePointer/>`. Boxes
/// are units from the middle of the screen.
///
///     _pointer->Show(GuidePointer::Around(*button));
class GuidePointer : public Component {
  COMPONENT_CLASS(GuidePointer);

 public:
  static Rect Around(const Object& control);
  /// Around a place of the map, as far as `radius` reaches there.
  static Rect Around(const Vec3& logicPos, float radius);
  /// Where the screen shows a place of the map.
  static Vec2 PlaceOf(const Vec3& logicPos);

  /// None hides it.
  void Show(const std::optional<Rect>& box);
  bool IsShown() const { return m_BackTransform->IsActiveSelf(); }

 private:
  Ref<Object> m_BackTransform;  ///< stands on the target, and holds the rest
  Ref<Widget> _focus;
  Ref<panel_HandMotion> m_panel_HandMotion;
};

}  // namespace kx
