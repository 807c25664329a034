/*
 * Shows road surfaces near the resting camera and removes those farther off. Start makes the
 * shared material and the list of roads before it runs UpdateRoad, which needs both. That loop
 * compares the regions in view with `_loaded`, and on a change first unloads, then builds what is
 * missing, a few roads a frame. While it does so, its level in the FrameUpdateManager is set.
 */
#include "battlefield/map/RoadLoader.hpp"

#include <algorithm>

#include "base/noise.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/ground/Landscape.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "engine/draw/texture.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/ribbon.hpp"

namespace kx {
namespace {

/// Two worn tracks, and the dust between and beside them, on the road's bed.
TexturePtr Ruts() {
  using namespace base::noise;
  constexpr int LENGTH = 64, WIDTH = 32;
  Image image(LENGTH, WIDTH);
  for (int y = 0; y < WIDTH; ++y) {
    for (int x = 0; x < LENGTH; ++x) {
      // 0 along the middle of the road and 1 at its edges. Rows 8 and 23 both give about 0.47,
      // next to the 0.46 where the ruts are centred.
      const float across = std::abs((static_cast<float>(y) + 0.5f) / WIDTH * 2 - 1);
      // Taking the distance from the middle column mirrors the pattern along the road, so its ends
      // fit together when the texture repeats.
      const float wear = Waves(static_cast<float>(std::abs(x - LENGTH / 2)) / 5, static_cast<float>(y) / 3, 1);
      const float rut = Rise(0.24f, 0.04f, std::abs(across - 0.46f)) * (0.45f + 0.55f * wear);
      image.At(x, y) = {128, 104, 70, static_cast<uint8_t>(130 * rut + 22 * Chance(x, y, 2) * Rise(1, 0.8f, across))};
    }
  }
  return Texture::Make(image);
}

TerrainCamera::Blocks ToPathRegions(const TerrainCamera::Blocks& blocks) {
  return blocks.Scaled(Common::PATHREGION_BASICSCALE());
}

}  // namespace

COMPONENT(RoadLoader) {}

void RoadLoader::Start() {
  _surface = Share(Material{.name = "road", .shader = Shader::Decal, .texture = Ruts()});
  InitPathRegions();
  Run(UpdateRoad());
}

// The loop clears this level only at the end of a pass, so going in the middle of one would leave
// it set.
void RoadLoader::Gone() { FrameUpdateManager::Instance().SetState(UpdaterLevel::level3, false); }

void RoadLoader::InitPathRegions() {
  const auto block = [](float length) { return static_cast<int32_t>(length * Common::BASICBLOCK_SIDELEN_RECIPROCAL); };
  Set<path::Vec2Int> known;
  for (const auto& [ends, road] : TerrainDatabase::MapSet()->_road.pathMap) {
    auto course = Landscape::CourseOf(road);
    // The smaller end comes first in the key, so {7, 3} and {3, 7} count as one road. An empty
    // course is skipped before its key is added and can't shut out the opposite direction.
    if (course.empty() || !known.Add({std::min(ends.x, ends.y), std::max(ends.x, ends.y)})) continue;
    // For a range, `minmax` returns copies, so these points stay valid when the course is moved
    // below.
    const auto [west, east] = std::ranges::minmax(course, {}, &Vec3::x);
    const auto [south, north] = std::ranges::minmax(course, {}, &Vec3::z);
    _paths.push_back(
        {std::move(course), ToPathRegions({block(west.x), block(east.x), block(south.z), block(north.z)})});
  }
}

Task RoadLoader::UpdateRoad() {
  constexpr int32_t DISABLE_LAYER = 3, PER_FRAME = 5;
  FrameUpdateManager& stages = FrameUpdateManager::Instance();
  const auto camera = TerrainCamera::Instance();
  while (true) {
    co_await NextFrame();
    if (!camera->IsPlaced() || camera->Moving() || stages.GetLevelState(UpdaterLevel::level2)) continue;
    const Regions seen = ToPathRegions(camera->CalculateVisibleRectInBasicBlock());
    // From layer 3 up nothing is loaded or unloaded, and `_loaded` keeps the last regions for the
    // way back.
    if (camera->LayerIndex() < DISABLE_LAYER && seen != _loaded) {
      stages.SetState(UpdaterLevel::level3, true);
      _loaded = seen;
      UnloadRegions();
      int32_t count = 0;
      for (Road& road : _paths) {
        if (road.object || !road.regions.Touches(_loaded)) continue;
        // Waits before the 1st, 6th, 11th road and so on, which spreads the meshes over frames.
        if (count++ % PER_FRAME == 0) co_await NextFrame();
        road.object = CreatePathObject(road.course);
      }
    }
    stages.SetState(UpdaterLevel::level3, false);
  }
}

/// A ring around the view stays, for a camera that goes back and forth.
void RoadLoader::UnloadRegions() {
  constexpr int32_t UNLOAD_RANGE = 1;
  for (const Road& road : _paths) {
    // With regions 4 to 6 loaded, a road that reaches only region 3 stays and one that ends at 2
    // goes.
    if (road.object && !road.regions.Touches(_loaded.Grown(UNLOAD_RANGE))) road.object->Destroy();
  }
}

Ref<Object> RoadLoader::CreatePathObject(const std::vector<Vec3>& course) {
  const auto object = Object::Create("road", &GetObject());
  const auto renderer = object->Add<MeshRenderer>();
  renderer->SetMesh(Share(Ribbon(course, {.width = 9, .repeatLength = 56})));
  renderer->SetSharedMaterial(_surface);
  return object;
}

}  // namespace kx
