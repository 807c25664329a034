/*
 * Keeps the table that ties each value of `Shader` to its name, source, queue and flags, and finds
 * values by name. A row's place in the table is the number of its shader, which TraitsOf uses as
 * an index and ShaderNamed turns back into the enum.
 */
#include "engine/space/painter/shaders.hpp"

namespace engine {

std::span<const ShaderTraits> AllShaders() {
  using enum ShaderTraits::Flags;
  using M = Material;
  // A new row must stand where its value stands in the enum. Being static, the table outlives the
  // call, so the span and the views in it stay valid.
  static constexpr ShaderTraits all[] = {
      {"Lit", "model", "LIT", "", M::Solid, Hides},
      {"Torvelid/Building", "model", "BUILDING", "_TintColor _Highlight ", M::Solid, Hides},
      {"Torvelid/BuildingOutline", "model", "BUILDING", "_TintColor _Highlight ", M::Solid, Hides | HasRim},
      {"Torvelid/Troop", "model", "TROOP", "_TintColor ", M::Solid, Hides},
      {"Torvelid/TroopOutline", "model", "TROOP", "_TintColor ", M::Solid, Hides | HasRim},
      {"Torvelid/TroopCovert", "model", "COVERT", "_TintColor ", M::Transparent, Blends | Hides},
      {"VQ/TroopTransparent", "model", "STEEPED", "_TintColor _Light ", M::Transparent, Blends | Hides},
      {"Glass", "model", "CLEAR", "", M::Transparent, Blends},
      {"Unlit", "flat", "UNLIT", "_StartTime ", M::Transparent, Blends | Lies},
      {"Additive", "flat", "ADDITIVE", "_StartTime ", M::Transparent, Blends | Lies | TwoSided},
      {"Icon", "flat", "ICON", "_TintColor _Highlight ", M::Solid + 500, Blends | Hides},
      {"Decal", "model", "CLEAR", "", M::Decal, Blends | Lies},
      {"Arrow", "arrow", "ARROW", "_StartTime _CurrTime _BodyLength _StayTime _PlayTime ", M::Transparent,
       Blends | Lies | TwoSided},
      {"Ground", "ground", "GROUND", "", M::Ground, Hides},
      {"Sea", "sea", "SEA", "_Highlight ", M::Sea, Blends | Lies},
  };
  // This catches a missing or surplus row as long as Sea is the last value, but not two rows that
  // are swapped.
  static_assert(std::size(all) == static_cast<size_t>(Shader::Sea) + 1);
  return all;
}

// The name must match exactly, capitals and path included; an unknown one gives an empty result.
std::optional<Shader> ShaderNamed(std::string_view name) {
  const auto all = AllShaders();
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i].name == name) return static_cast<Shader>(i);
  }
  return {};
}

std::string_view NameOf(Shader shader) { return TraitsOf(shader).name; }

}  // namespace engine
