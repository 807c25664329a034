#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/math.hpp"
#include "engine/draw/texture.hpp"

namespace engine {

/// How a surface looks. What is drawn looks at "_Color" (a tint) and at "_Outline" with "_OutlineColor" (a rim of that
/// width in world units); whatever else is set is kept for those who ask.
struct Material {
  /// The places of a surface in the order of drawing. Within one, the farther comes first.
  enum Queue { Ground = 1000, Solid = 2000, Transparent = 3000, Overlay = 4000 };

  std::string name;
  std::string shader;
  std::map<std::string, Color, std::less<>> colors;
  std::map<std::string, float, std::less<>> floats;
  TexturePtr texture;
  Vec2 textureOffset;
  Vec2 textureScale{1, 1};
  int queue = Solid;
  bool isTwoSided = false;

  bool HasProperty(std::string_view property) const { return colors.contains(property) || floats.contains(property); }
  Color GetColor(std::string_view property = "_Color") const {
    const auto found = colors.find(property);
    return found == colors.end() ? Color() : found->second;
  }
  float GetFloat(std::string_view property) const {
    const auto found = floats.find(property);
    return found == floats.end() ? 0 : found->second;
  }
};
using MaterialPtr = std::shared_ptr<Material>;

}  // namespace engine
