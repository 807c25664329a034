/*
 * Darkens the ground in view with a mesh whose vertices carry the shade, thinned out around the
 * lamps. Lamps enter and leave the mask's list as they are shown and hidden. `Late` rebuilds the
 * mesh in a fixed order: `LayOut` places the grid and resets its shades to 1, `ShineLamps` lowers
 * them around each lamp, and `Weave` makes the mesh from them. A change of camera layer only
 * recolours the veil.
 */
#include "battlefield/map/WarFogMask.hpp"

#include <algorithm>
#include <bit>
#include <unordered_map>

#include "base/noise.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/Common.hpp"
#include "engine/motion/motions.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

COMPONENT(FogLamp) {}

void FogLamp::Shown() {
  if (const auto mask = WarFogMask::Instance()) mask->Add(GetObject());
}

void FogLamp::Hidden() {
  // The mask holds plain pointers, so a lamp must leave the list before its object is destroyed.
  if (const auto mask = WarFogMask::Instance()) mask->Remove(GetObject());
}

COMPONENT(WarFogMask) {}

void WarFogMask::Start() {
  _veil = GetObject().Add<MeshRenderer>();
  _veil->SetSharedMaterial(
      Share(Material{.name = "fog", .shader = Shader::Unlit, .queue = Material::Overlay, .color = {0, 0, 0, 0}}));
  const auto camera = TerrainCamera::Instance();
  camera->OnLayerChange.Add(this, &Self::OnLayerChange);
  OnLayerChange(0, camera->LayerIndex());
}

void WarFogMask::OnLayerChange(int32_t, int32_t layerNew) {
  constexpr Color DUSK{0.02f, 0.04f, 0.08f, 0.14f}, HAZE{0.08f, 0.11f, 0.17f, 0.19f};
  // Starting from the present colour lets a glide that is cut short go on without a jump.
  const Color from = _veil->GetColor(), to = layerNew == 1 || layerNew == 2 ? HAZE : DUSK;
  // Otherwise an unfinished glide would keep setting its own colour against the new one.
  StopMotions(&GetObject());
  Glide(&GetObject(), 0.0f, 1.0f, [=, this](float part) { _veil->SetColor(Lerp(from, to, part)); }, {.seconds = 0.2f});
}

void WarFogMask::Late() {
  constexpr double PERIOD = 0.2;
  const TerrainCamera& camera = *TerrainCamera::Instance();
  if (!camera.IsPlaced()) return;
  const Rect seen = camera.GroundOnScreen();
  const double now = World::Current().GameTime();
  const bool isCovered =
      _area.Contains({seen.x, seen.y}) && _area.Contains({seen.x + seen.width, seen.y + seen.height});
  // Lamps that move show up after 0.2 s at the latest, but a view that leaves the woven area can't
  // wait.
  if (isCovered && now < _wovenAt + PERIOD) return;
  _wovenAt = now;
  LayOut(seen);
  ShineLamps();
  _veil->SetMesh(Share(Weave()));
}

void WarFogMask::LayOut(const Rect& seen) {
  // The knots stay where they are on the map, or the edges of the holes would creep as the camera moves.
  constexpr int32_t KNOTS_ACROSS = 56, MARGIN = 3;
  // Always a power of two, so small zooms keep the same knots. A view 1000 wide gives 1000 / 56 +
  // 1 = 18, hence a step of 32.
  _step =
      static_cast<float>(std::bit_ceil(static_cast<uint32_t>(std::max(seen.width, seen.height)) / KNOTS_ACROSS + 1));
  // The 2 make up for rounding down and for the knot that closes the last step: 1000 / 32 gives 31
  // + 6 + 2 = 39 knots.
  _columns = static_cast<int32_t>(seen.width / _step) + 2 * MARGIN + 2;
  _rows = static_cast<int32_t>(seen.height / _step) + 2 * MARGIN + 2;
  _area = {(std::floor(seen.x / _step) - MARGIN) * _step, (std::floor(seen.y / _step) - MARGIN) * _step,
           static_cast<float>(_columns - 1) * _step, static_cast<float>(_rows - 1) * _step};
  _shade.assign(static_cast<size_t>(_columns) * _rows, 1);
}

void WarFogMask::ShineLamps() {
  // Of a crowd between the same knots only those count that see farther than the ones before.
  std::unordered_map<int64_t, float> widest;
  for (const Object* lamp : _lamps) {
    const Vec3& place = lamp->WorldPosition();
    const Vec2 middle = Vec2{place.x - _area.x, place.z - _area.y} / _step;
    const float radius = lamp->WorldScale().x / 2 / _step;
    // Row in the upper half, column in the lower. Adding keeps the keys distinct even for the
    // negative columns of lamps outside the area.
    float& before = widest[(int64_t{ToInt(middle.y)} << 32) + ToInt(middle.x)];
    // A new entry starts at 0, so lamps without a radius do nothing. Of radii 3, 2 and 4 in one
    // place, 3 and 4 are drawn.
    if (radius > before) Shine(middle, before = radius);
  }
}

Mesh WarFogMask::Weave() const {
  const float side = static_cast<float>(Common::BASICBLOCK_SIDECOUNT()) * Common::BASICBLOCK_SIDELEN;
  const auto columns = static_cast<uint32_t>(_columns);
  Mesh veil;
  for (uint32_t i = 0; i < _shade.size(); ++i) {
    const Vec2 place =
        Vec2{_area.x, _area.y} + Vec2{static_cast<float>(i % columns), static_cast<float>(i / columns)} * _step;
    // Knots beyond the map are pulled onto its edge, so the veil ends there.
    veil.vertices.push_back({std::clamp(place.x, 0.0f, side), 0, std::clamp(place.y, 0.0f, side)});
    veil.colors.push_back({1, 1, 1, _shade[i]});
    const uint32_t above = i + columns;
    if (above >= _shade.size() || (i + 1) % columns == 0) continue;
    // Squares without any shade get no triangles, but their vertices stay, as the indices count on
    // one for each knot.
    if (_shade[i] + _shade[i + 1] + _shade[above] + _shade[above + 1] == 0) continue;
    veil.triangles.insert(veil.triangles.end(), {i, above, above + 1, i, above + 1, i + 1});
  }
  return veil;
}

/// Both count knots.
void WarFogMask::Shine(Vec2 middle, float radius) {
  constexpr float SOFTNESS = 1.2f;
  const float reach = radius + SOFTNESS;
  // Keeps the loops within `_shade` for lamps that stand partly or wholly outside the area.
  const auto knot = [](float at, int32_t count) { return std::clamp(ToInt(at), 0, count - 1); };
  for (int32_t row = knot(middle.y - reach, _rows); row <= knot(middle.y + reach, _rows); ++row) {
    for (int32_t column = knot(middle.x - reach, _columns); column <= knot(middle.x + reach, _columns); ++column) {
      float& shade = _shade[row * _columns + column];
      if (shade == 0) continue;
      const float distance = (Vec2{static_cast<float>(column), static_cast<float>(row)} - middle).Length();
      // The soft edge runs from 3.8 to 6.2 knots for a radius of 5. Taking the minimum joins
      // overlapping holes, whatever the order of the lamps.
      shade = std::min(shade, base::noise::Rise(radius - SOFTNESS, reach, distance));
    }
  }
}

}  // namespace kx
