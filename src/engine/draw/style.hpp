#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/sprite.hpp"
#include "engine/draw/text.hpp"

namespace engine {

enum class SkinState { Normal, Hover, Pressed, Disabled };

/// How a kind of widget looks: what is drawn behind it and how its text is written, in each state. A toggle has two,
/// such as "tab" and "tab.on".
struct Skin {
  struct State {
    const Sprite* sprite = nullptr;  ///< may be none
    TextStyle text;
    Vec2 shift;  ///< how far the contents move
  };

  std::array<State, 4> states;
  Borders padding;  ///< from the border to the contents
  Vec2 size;        ///< the natural one; a side of 0 follows the contents

  const State& operator[](SkinState state) const { return states[size_t(state)]; }
};

/// The looks of the client by name, as written in assets/style/*.xml and drawn in the SVG files beside them and in
/// assets/icons. Everything asked for stays where it is until the next `Load`.
class Style {
 public:
  /// Reads the folders "style" and "icons" of `assets`. What is wrong is logged with its file; the rest is used.
  /// Gives the number of such faults.
  static int Load(const std::filesystem::path& assets);

  /// A name or "RRGGBB". An unknown one is logged and gives a loud pink.
  static Color GetColor(std::string_view name);
  /// What a text of this colour is drawn in. Records and servers name plain colours such as 00ff00; the style has tones
  /// for them that go with the rest.
  static Color Toned(const Color& color);
  /// An unknown one is logged and gives the style "text".
  static const TextStyle& GetText(std::string_view name);
  /// An unknown one is logged and gives a plain one.
  static const Skin& GetSkin(std::string_view name);
  /// A sprite of the style or an icon, or null. Large and small forms, "steel_b" and "steel_s", are one drawing.
  static const Sprite* FindSprite(std::string_view name);
  /// The same, but an unknown one is logged and gives the missing picture.
  static const Sprite& GetSprite(std::string_view name);

  enum class Kind { Color, Text, Skin, Sprite, Icon };
  static bool Has(Kind kind, std::string_view name);
  /// In the order in which they are written.
  static std::vector<std::string> Names(Kind kind);
};

}  // namespace engine
