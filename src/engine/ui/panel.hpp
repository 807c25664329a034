#pragma once

#include "engine/core.hpp"
#include "engine/core/tinted.hpp"

namespace engine {

enum class Clipping {
  None = 0,
  Alpha = 2,  ///< a hard edge
  Soft = 3    ///< fades out over `softness`
};

inline auto NamesOf(Clipping) {
  return std::array{std::pair{std::string_view("none"), Clipping::None},
                    std::pair{std::string_view("alpha"), Clipping::Alpha},
                    std::pair{std::string_view("soft"), Clipping::Soft}};
}

/// A sheet of widgets: all below it, up to the next panel, are drawn together. Panels lie over each other by depth.
class Panel : public Component, public Tinted {
  COMPONENT_CLASS(Panel);

 public:
  int depth = 0;
  float alpha = 1;  ///< of all on it, and of the panels below it in the tree; at 0 it takes no touches
  Clipping clipping = Clipping::None;
  Vec2 clipCenter, clipSize;  ///< the window through which it is seen, around its object's place
  Vec2 softness{0, 12};

  Rect ClipBox() const {
    return {clipCenter.x - clipSize.x / 2, clipCenter.y - clipSize.y / 2, clipSize.x, clipSize.y};
  }

  Color GetColor() const override { return {1, 1, 1, alpha}; }
  void SetColor(const Color& color) override { alpha = color.a; }

 private:
  void Wake() override;
};

}  // namespace engine
