#pragma once

#include "app/kx.hpp"

namespace kx {

/// The pointing hand of all guides: the piece `<Hand/>`. It stands beside its parent's place, points there, and moves
/// away and back once a second. Nothing is seen of it before the first `play`.
class panel_HandMotion : public Component {
  COMPONENT_CLASS(panel_HandMotion);

 public:
  /// Where it stands, seen from its target.
  enum class EGuide_Motion { BottomLeft, BottomRight, TopLeft, TopRight };

  /// The side that keeps it on the screen, for a target at these fractions from the bottom left corner.
  static EGuide_Motion SideFor(Vec2 viewport);
  /// A change of side doesn't restart the motion.
  void play(EGuide_Motion side);
  void SetPosition(const Vec3& vfrom, const Vec3& vto);

 private:
  void Wake() override;
};

}  // namespace kx
