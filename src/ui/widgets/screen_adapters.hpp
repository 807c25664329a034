#pragma once

#include <array>

#include "app/kx.hpp"
#include "engine/ui.hpp"

// Components that fit things of a fixed size to wide screens, once, as they wake. What rows, columns, shares and places
// of a template arrange needs none of them.

namespace kx {

/// Makes all widgets and soft windows below it wider by what the screen has beyond the narrowest one.
class AutoAdaptVexoWidget : public Component {
  COMPONENT_CLASS(AutoAdaptVexoWidget);

 public:
  void AdaptVexoWidget(float width);

 private:
  void Wake() override;
};

/// Moves its object by half of that room, towards its side.
class AutoAdaptPosition : public Component {
  COMPONENT_CLASS(AutoAdaptPosition);

 public:
  enum class Anchor { Up, Down, Left, Right };

 private:
  void Wake() override;

  Anchor anchor = Anchor::Left;
};

/// Stretches its object as much as the screen is wider than 4:3, or than the object itself where that is wider.
class AutoAdaptScale : public Component {
  COMPONENT_CLASS(AutoAdaptScale);

 public:
  enum class StretchType { All, Height, Width };

 protected:
  virtual float Aspect() const;

 private:
  void Wake() override;
  void Start() override { GetObject().SetScale(_scale); }

  StretchType type = StretchType::All;
  Ref<Widget> widget;  ///< whose shape counts; its own unless given
  Vec3 _scale;
};

/// The same, whatever shape the object has.
class AutoAdaptScaleEx : public AutoAdaptScale {
  COMPONENT_CLASS(AutoAdaptScaleEx);

 protected:
  float Aspect() const override;
};

/// Spreads a place that was chosen on a screen of 1,366 units.
class AdaptItem : public Component {
  COMPONENT_CLASS(AdaptItem);

 private:
  void Wake() override;
};

inline auto NamesOf(AutoAdaptPosition::Anchor) {
  using Anchor = AutoAdaptPosition::Anchor;
  return std::array{std::pair{std::string_view("up"), Anchor::Up}, std::pair{std::string_view("down"), Anchor::Down},
                    std::pair{std::string_view("left"), Anchor::Left},
                    std::pair{std::string_view("right"), Anchor::Right}};
}

inline auto NamesOf(AutoAdaptScale::StretchType) {
  using Type = AutoAdaptScale::StretchType;
  return std::array{std::pair{std::string_view("all"), Type::All}, std::pair{std::string_view("height"), Type::Height},
                    std::pair{std::string_view("width"), Type::Width}};
}

}  // namespace kx
