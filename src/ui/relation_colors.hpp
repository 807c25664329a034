#pragma once

#include "app/kx.hpp"
#include "engine/draw/color.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

/// What something looks like by how its owner stands to the player. Who has surrendered still has an enemy's colour.
struct RelationColors {
  Color own, enemy, ally, neutral;

  constexpr const Color& operator[](DiplomacyType relation) const {
    if (IsHostile(relation)) return enemy;
    return relation == DiplomacyType::Owner ? own : relation == DiplomacyType::Friend ? ally : neutral;
  }
};

/// Each place has shades of its own, for the ground that it stands on.
namespace relation_colors {

// On the map.
inline constexpr RelationColors BORDER{{0.2f, 0.8f, 1}, {1, 0.2f, 0.2f}, {0.2f, 1, 0.4f}, {1, 1, 0.443f}};
inline constexpr RelationColors MODEL{Rgb(0x1a55ff), Rgb(0xbd2b2b), Rgb(0x0eb224), Rgb(0xf1ff00)};
inline constexpr RelationColors MODEL_HIGHLIGHT{Rgb(0x000f7c), Rgb(0x6f0000), Rgb(0x02420c), Rgb(0x261209)};
inline constexpr RelationColors MODEL_ICON{Rgb(0x0035ce), Rgb(0x940000), Rgb(0x00942c), Rgb(0xe7c400)};
inline constexpr RelationColors PLATE{Rgb(0x1a55ff), Rgb(0xdb2828), Rgb(0x13d42c), Rgb(0xf1ff00)};
/// Of models, their circles and plates.
inline constexpr RelationColors SELECTED{Rgb(0xbad4ff), Rgb(0xffb5b5), Rgb(0xc0ffb3), Rgb(0xffefab)};

// In the bar that tells what is selected, and in the lists of relations.
inline constexpr RelationColors GROUP{
    {0.2f, 0.4f, 0.8f}, {0.6f, 0.2f, 0.2f}, {0.4f, 0.6039216f, 0.2f}, {1, 0.8f, 0.4f}};
inline constexpr RelationColors TEXT{{0, 0, 1}, {1, 0, 0}, {0, 1, 0}, {1, 0.9215686f, 0.0156863f}};

}  // namespace relation_colors

}  // namespace kx
