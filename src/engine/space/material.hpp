#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/math.hpp"

namespace engine {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

/// How a surface is drawn. Unless it says otherwise, each starts from vertex colour × texture × `color`.
/// Their sources are in assets/shaders.
enum class Shader : uint8_t {
  Lit,               ///< solid, in the light of the sun: trees, rocks, wrecks
  Building,          ///< as Lit, with `tintColor` on the owned vertices and a glow of `highlight` on them
  BuildingOutline,   ///< the same with a bright rim around it
  Troop,             ///< as Lit, with `tintColor` on the owned vertices; a dark one is brightened
  TroopOutline,      ///< the same with a bright rim around it
  TroopCovert,       ///< a ghost in `color`
  TroopTransparent,  ///< steeped in `tintColor`, as clear as its alpha, and brighter by `light`
  Glass,             ///< as Lit, but as clear as its alpha: shields, propellers, fading wrecks
  Unlit,             ///< as it is, and as clear as its alpha: circles, markers, masks
  Additive,          ///< adds its light to what is behind: flashes, tracers
  Icon,              ///< unlit and cut out by its alpha, times `tintColor`; hides what is behind it: chips, flags
  Decal,             ///< lit, lying on the ground without flicker, and as clear as its alpha: roads, borders, craters
  Arrow,             ///< unlit; the left half of the texture is a body that repeats and scrolls, the right its head
  Ground,            ///< as Lit, times twice the `detail`
  /// Living water over the ground. Its depth is the red of vertex colour × texture: 0 on the coast, where it is clear,
  /// and 1 in the open sea. It goes from `highlight` in the shallows to `color`; surf runs up to the coast.
  Sea,
};

/// "Torvelid/Troop", "VQ/TroopTransparent" and their kin; the others go by their own names, as "Lit".
std::optional<Shader> ShaderNamed(std::string_view name);
std::string_view NameOf(Shader shader);

/// How a surface looks.
///
///     auto paint = Share(Material{.name = "tank", .shader = Shader::Troop});
///     renderer->OwnMaterial().tintColor = red;  // or SetColor("_TintColor", red)
///
/// Renderers of one mesh are drawn in one go even when each has a material of its own, as long as those differ only in
/// name, `color`, `tintColor`, `highlight` and `light`.
struct Material {
  /// Places in the order of drawing; any number between will do. From Transparent on, the farther comes first within
  /// each, and from Overlay on nothing hides a surface. Shadows fall on all that comes before Solid.
  enum Queue {
    OfShader = 0,
    Ground = 1000,
    Sea = 1300,
    Decal = 1600,
    Solid = 2000,
    Transparent = 3000,
    Overlay = 4000
  };

  std::string name;
  Shader shader = Shader::Lit;
  bool isTwoSided = false;
  bool repeats = true;  ///< the texture, beyond its edges; otherwise their colours go on
  int queue = OfShader;

  Color color;                  ///< "_Color"
  Color tintColor;              ///< "_TintColor"
  Color highlight{0, 0, 0, 1};  ///< "_Highlight"
  float light = 0;              ///< "_Light", 0 to 1

  TexturePtr texture;
  TexturePtr detail;  ///< of Ground: grey around one half, repeated over x and z of the world; none is a fine grain
  Vec2 textureOffset;
  Vec2 textureScale{1, 1};
  Vec2 textureFlow;        ///< what the offset grows by in a second
  float startTime = 0;     ///< "_StartTime": the game time at which the flow began
  float detailSize = 100;  ///< world units after which the detail of Ground and the waves of Sea repeat

  // An Arrow grows to its length in `playTime`, stays for `stayTime` and fades. Without a `playTime` it just stands.
  float bodyLength = 0;  ///< "_BodyLength": the body repeats every 30 units of it
  float currTime = 0;    ///< "_CurrTime"
  float playTime = 0;    ///< "_PlayTime"
  float stayTime = 0;    ///< "_StayTime"

  /// Whether its shader takes a property of that name.
  bool HasProperty(std::string_view property) const;
  /// By name. These throw for a name that no shader has.
  Color GetColor(std::string_view property = "_Color") const;
  void SetColor(std::string_view property, const Color& value);
  float GetFloat(std::string_view property) const;
  void SetFloat(std::string_view property, float value);
};
using MaterialPtr = std::shared_ptr<Material>;

inline MaterialPtr Share(Material material) { return std::make_shared<Material>(std::move(material)); }

}  // namespace engine
