#pragma once

#include <array>
#include <optional>

#include "app/kx.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Keeps its object at a side, a corner or the middle of the screen, or of another object.
///
/// Panels rarely need it: what `place` and `grow` say in a template fits every screen. It is for objects that follow
/// others, and for what code moves to another side.
class UIAnchor : public Component {
  COMPONENT_CLASS(UIAnchor);

 public:
  enum class Side { BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center };

  Ref<Camera> uiCamera;  ///< the UI's own unless given; without a container the area is what it shows
  Ref<Object> container;
  Ref<Widget> widgetContainer;  ///< the same, as older panels name it
  Side side = Side::Center;
  bool runOnlyOnce = false;
  Vec2 relativeOffset;             ///< in parts of the area
  Vec2 pixelOffset;                ///< pixels of the screen, or units of the container
  bool isAutoModifyOffset = true;  ///< keeps clear of the screen's notch

  /// −1, 0 or 1 along both axes.
  Vec2 Direction() const;

 private:
  /// The area that it is held to, in the space of an object; in pixels of the screen without one.
  struct Area {
    Rect box;
    Ref<Object> space;
  };

  void Start() override;
  void Frame() override { Place(); }
  void Place();
  std::optional<Area> FindArea() const;
};

inline auto NamesOf(UIAnchor::Side) {
  using Side = UIAnchor::Side;
  return std::array{std::pair{std::string_view("bottomLeft"), Side::BottomLeft},
                    std::pair{std::string_view("left"), Side::Left},
                    std::pair{std::string_view("topLeft"), Side::TopLeft},
                    std::pair{std::string_view("top"), Side::Top},
                    std::pair{std::string_view("topRight"), Side::TopRight},
                    std::pair{std::string_view("right"), Side::Right},
                    std::pair{std::string_view("bottomRight"), Side::BottomRight},
                    std::pair{std::string_view("bottom"), Side::Bottom},
                    std::pair{std::string_view("center"), Side::Center}};
}

}  // namespace kx
