#include "battlefield/map/TerrainLoader.hpp"

#include <algorithm>

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/ground/Landscape.hpp"
#include "battlefield/map/ground/PatchWorkshop.hpp"
#include "battlefield/map/ground/ground_kinds.hpp"
#include "battlefield/map/ground/table_frame.hpp"
#include "battlefield/panels/ResourceGrowLoader.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/texture.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/scenery.hpp"

namespace kx {
namespace {

constexpr int32_t FEWEST_PER_FRAME = 10, INSTANTIATE_PER_FRAME = 24;
constexpr size_t MOST_KEPT = 420;  // patches, of about 200 kB each

/// For each level the distance from the camera within which its quarters are shown in its place. Each zoom layer lies
/// between two of them, and so shows one level all over the screen.
constexpr float DIVIDED_WITHIN[] = {0, 590, 1340, 2500, 4700, 9400};
static_assert(std::size(DIVIDED_WITHIN) == PatchKey::TOP_LEVEL + 1);

float DistanceTo(const PatchKey& key, const Vec3& eye) {
  const Rect area = key.Area();
  const Vec3 nearest{std::clamp(eye.x, area.x, area.x + area.width), 0,
                     std::clamp(eye.z, area.y, area.y + area.height)};
  return (nearest - eye).Length();
}

bool IsDivided(const PatchKey& key, const Vec3& eye) { return DistanceTo(key, eye) < DIVIDED_WITHIN[key.level]; }

Rect Grown(const Rect& area, float margin) {
  return {area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
}

/// The ground on the screen, and that around it whose trees and mountains reach up into it.
Rect GroundInSight(const TerrainCamera& camera) {
  constexpr float OVERHANG = 12, MOUNTAIN_OVERHANG = 110;
  const Rect seen = Grown(camera.GroundOnScreen(), OVERHANG);
  return {seen.x, seen.y - MOUNTAIN_OVERHANG, seen.width, seen.height + MOUNTAIN_OVERHANG};
}

void AddSurface(const Ref<Object>& patch, Mesh mesh, MaterialPtr material) {
  if (mesh.triangles.empty()) return;
  const auto renderer = Object::Create(material->name, patch)->Add<MeshRenderer>();
  renderer->SetMesh(Share(std::move(mesh)));
  renderer->SetSharedMaterial(std::move(material));
}

}  // namespace

COMPONENT(TerrainLoader) {}

TerrainLoader::TerrainLoader() = default;
TerrainLoader::~TerrainLoader() = default;

void TerrainLoader::Start() {
  const auto camera = TerrainCamera::Instance();
  camera->RawCamera()->background = Rgb(0x14110E);  // the room around the table
  World::Current().Service<Scenery>().flatGround = Common::SEA_HEIGHT - 0.5f;
  camera->OnLayerChange.Add(this, &Self::OnLayerChange);
  OnLayerChange(0, camera->LayerIndex());

  SetEnabled(false);  // and so it stays, should the map be broken
  if (!TerrainDatabase::MapSet()) throw std::logic_error("a battle has no map");
  _land = std::make_unique<Landscape>(*TerrainDatabase::MapSet(),
                                      LooksOf(TerrainDatabase::TerrainModels(), TerrainDatabase::SeaId()));
  // Woods count as ground, so that they hide no troops; they stand over the roads and under the borders.
  _leaves = Share(Material{.name = "trees", .shader = Shader::Ground, .queue = Material::Decal + 5});
  AddTableFrame(&GetObject(), _land->Side());
  SetEnabled(true);
}

void TerrainLoader::Gone() {
  Scenery& scenery = World::Current().Service<Scenery>();
  scenery.fog = {};
  scenery.clouds = {};
  scenery.flatGround.reset();
}

void TerrainLoader::OnLayerChange(int32_t, int32_t layerNew) {
  constexpr float CLOUD_SHADES[] = {0.24f, 0.24f, 0.18f, 0};  // from afar they would look like stains on the map
  Scenery& scenery = World::Current().Service<Scenery>();
  scenery.fog = {.isOn = layerNew == 0, .color = Rgb(0xD8DCD0, 0.3f), .start = 360, .end = 1100};
  scenery.clouds.shade = CLOUD_SHADES[std::clamp<size_t>(layerNew, 0, std::size(CLOUD_SHADES) - 1)];
}

float TerrainLoader::HeightAt(float x, float z) {
  const auto self = Instance();
  return self && self->_land ? self->_land->HeightAt({x, z}) : 0;
}

/// After all that moves the camera in a frame.
void TerrainLoader::Late() {
  const TerrainCamera& camera = *TerrainCamera::Instance();
  if (!camera.IsPlaced()) return;
  FollowTreeSwitch();
  LoadTerrains();

  const Sight sight{camera.GetObject().WorldPosition(), GroundInSight(camera)};
  if (sight == _complete) return;
  const Sight ahead{sight.eye, Grown(sight.seen, sight.seen.width / 8)};
  std::vector<PatchKey> missing, chosen;
  _isIdle = _isSharp = true;
  for (const PatchKey& root : Roots()) {
    Want(root, ahead, missing);
    _isIdle &= Choose(root, sight, chosen);
  }
  // What is on the screen first, coarse before fine, and from its middle outwards.
  std::ranges::sort(missing, {}, [&](const PatchKey& key) {
    return std::tuple(!Touches(key, sight.seen), -key.level, (key.Area().Center() - sight.seen.Center()).Length());
  });
  _workshop->Order(missing);
  Show(std::move(chosen));
  TrimInvisibleTerrains();
  _complete = missing.empty() ? std::optional(sight) : std::nullopt;
  FrameUpdateManager::Instance().SetState(UpdaterLevel::level1, !_isIdle);
}

/// Trees and their shadows are part of the patches, so those are made anew.
void TerrainLoader::FollowTreeSwitch() {
  const bool hasTrees = ResourceGrowLoader::ShowMiscellaneous;
  if (_workshop && _workshop->HasTrees() == hasTrees) return;
  _workshop = std::make_unique<PatchWorkshop>(*_land, hasTrees);
  _complete.reset();
  Show({});
  std::erase_if(_patches, [](const auto& entry) {
    const bool isStale = entry.first.level < PatchKey::TOP_LEVEL;
    if (isStale) entry.second.object->Destroy();
    return isStale;
  });
}

void TerrainLoader::LoadTerrains() {
  auto made = _workshop->Collect(_smartPerFrame);
  if (made.empty()) return;
  _smartPerFrame = FrameUpdateManager::GetSmartPerFrameCount(_smartPerFrame, INSTANTIATE_PER_FRAME, FEWEST_PER_FRAME);
  for (auto& [key, patch] : made) _patches[key] = {Build(key, std::move(patch)), World::Current().FrameCount()};
}

Ref<Object> TerrainLoader::Build(const PatchKey& key, GroundPatch patch) {
  const auto object = Object::Create("Patch", &GetObject());
  object->SetActive(false);
  object->SetPosition(TerrainCamera::LogicPosToWorldPos({key.Area().x, 0, key.Area().y}));
  Material ground{
      .name = "ground", .shader = Shader::Ground, .repeats = false, .texture = Texture::Make(patch.picture)};
  AddSurface(object, std::move(patch.ground), Share(std::move(ground)));
  AddSurface(object, std::move(patch.woods), _leaves);
  if (!patch.depths.IsEmpty()) {
    // The water's own colour is painted on the ground; this only stirs it.
    Material waves{.name = "sea",
                   .shader = Shader::Sea,
                   .repeats = false,
                   .color = Rgb(0x2A5A76, 0),
                   .texture = Texture::Make(patch.depths)};
    AddSurface(object, std::move(patch.water), Share(std::move(waves)));
  }
  return object;
}

// Which patches.

std::vector<PatchKey> TerrainLoader::Roots() const {
  const auto count = static_cast<int32_t>(std::ceil(_land->Side() / PatchKey{PatchKey::TOP_LEVEL}.Side()));
  std::vector<PatchKey> roots;
  for (int32_t i = 0; i < count * count; ++i) roots.push_back({PatchKey::TOP_LEVEL, i % count, i / count});
  return roots;
}

bool TerrainLoader::Touches(const PatchKey& key, const Rect& area) const {
  const Rect own = key.Area();
  return own.x < std::min(area.x + area.width, _land->Side()) && own.x + own.width > area.x &&
         own.y < std::min(area.y + area.height, _land->Side()) && own.y + own.height > area.y;
}

/// Wants a patch, and those of its quarters that will be seen. As the largest are all wanted, the camera can jump
/// anywhere and find ground.
void TerrainLoader::Want(const PatchKey& key, const Sight& sight, std::vector<PatchKey>& missing) {
  if (const auto patch = _patches.find(key); patch != _patches.end()) {
    patch->second.lastWanted = World::Current().FrameCount();
  } else {
    missing.push_back(key);
  }
  if (!IsDivided(key, sight.eye)) return;
  for (int32_t i = 0; i < 4; ++i) {
    if (Touches(key.Child(i), sight.seen)) Want(key.Child(i), sight, missing);
  }
}

/// Adds the best patches that there are for what is seen of a square. Returns false when they don't cover it.
bool TerrainLoader::Choose(const PatchKey& key, const Sight& sight, std::vector<PatchKey>& chosen) {
  if (!Touches(key, sight.seen)) return true;
  const bool isThere = _patches.contains(key);
  if (IsDivided(key, sight.eye)) {
    const size_t before = chosen.size();
    bool isCovered = true;
    for (int32_t i = 0; i < 4; ++i) isCovered &= Choose(key.Child(i), sight, chosen);
    if (isCovered || !isThere) return isCovered;
    chosen.resize(before);
  }
  if (isThere) chosen.push_back(key);
  _isSharp &= isThere;
  return isThere;
}

void TerrainLoader::Show(std::vector<PatchKey> chosen) {
  std::ranges::sort(chosen);
  for (const PatchKey& key : _visibleTerrains) {
    if (!std::ranges::binary_search(chosen, key)) _patches.at(key).object->SetActive(false);
  }
  for (const PatchKey& key : chosen) _patches.at(key).object->SetActive(true);
  _visibleTerrains = std::move(chosen);
}

/// Drops those that haven't been wanted for the longest time.
void TerrainLoader::TrimInvisibleTerrains() {
  while (_patches.size() > MOST_KEPT) {
    const auto oldest =
        std::ranges::min_element(_patches, {}, [](const auto& entry) { return entry.second.lastWanted; });
    if (oldest->second.lastWanted == World::Current().FrameCount()) return;
    oldest->second.object->Destroy();
    _patches.erase(oldest);
  }
}

}  // namespace kx
