#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class panel_HandMotion;

/// The frame and the hand with which guides on the battlefield point at something. It is the piece `<GuidePointer/>`,
/// and lies over all windows. Boxes are in units from the middle of the screen.
///
///     _pointer->Show(GuidePointer::Around(*button));
class GuidePointer : public Component {
  COMPONENT_CLASS(GuidePointer);

 public:
  /// Together with its name, which may stand below it.
  static Rect Around(const Object& control);
  /// Around a place of the map; `radius` is in map units.
  static Rect Around(const Vec3& logicPos, float radius);
  /// The point of the screen at which a place of the map is seen.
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
