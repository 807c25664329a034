/*
 * Draws the borders of nations and territories as ribbons on the ground. Messages and switches
 * only change the data and mark it stale; the next Frame then works out the whole set of frontiers
 * once, however many changes there were. BuildList makes their objects a few at a time while the
 * camera rests. A frontier is known by its relation and course, so one that comes out the same
 * again keeps its object.
 */
#include "battlefield/map/frontiers/FrontierLoader.hpp"

#include "app/Preference.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/noise.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/texture.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/ribbon.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// One past the real relations, so that the lines between territories fit into the same ids and the
// same array of materials.
constexpr DiplomacyType KEY_POINT = DiplomacyType::COUNT;
const Preference<int32_t> NationSwitch{"ShowNation", 1}, KeyPointSwitch{"ShowKeyPoint", 0};

/// A painted line with dark edges, and a wash of its colour on the holder's side.
TexturePtr Band() {
  using base::noise::Rise;
  constexpr int WIDTH = 64;
  Image image(1, WIDTH);
  for (int y = 0; y < WIDTH; ++y) {
    const float in = (static_cast<float>(y) + 0.5f) / WIDTH, line = Rise(0.23f, 0.19f, in);
    const float alpha = Rise(0, 0.04f, in) * std::max(0.95f * line, 0.42f * Rise(1, 0.05f, in));
    // Only greys, as one band serves all relations and the colour is set in their materials.
    const auto grey = static_cast<uint8_t>(70 + 185 * Rise(0.04f, 0.08f, in));
    image.At(0, y) = {grey, grey, grey, static_cast<uint8_t>(255 * alpha)};
  }
  return Texture::Make(image);
}

TexturePtr Dashes() {
  constexpr int LENGTH = 16, WIDTH = 8, DASH = 10;
  Image image(LENGTH, WIDTH, {255, 255, 255, 0});
  // Fills columns 0 to 9 of rows 2 to 5; i = 25 is column 5 in row 4. Six clear columns make the
  // gap when the texture repeats. Clear pixels are white as well, so that filtering doesn't darken
  // the edges.
  for (int i = 0; i < DASH * (WIDTH - 4); ++i) image.At(i % DASH, 2 + i / DASH).a = 255;
  return Texture::Make(image);
}

/// For each cell of the map what `holderOf` says of its territory's code.
std::vector<Outline> TraceTerritories(const auto& holderOf) {
  const path::MapDefine& map = TerrainDatabase::Map();
  // A map whose cells don't make a square of its width has no outlines. The product is taken in 64
  // bits, so a large width can't overflow it.
  if (map._width < 0 || std::ssize(map._cells) != int64_t{map._width} * map._width) return {};
  std::vector<int64_t> byTerritory, holders(map._cells.Size());
  // Asks for each territory once instead of for each cell. The list keeps the order of the key
  // points, which is what the cells' numbers refer to.
  for (const int32_t keyPoint : map._keyPoints) byTerritory.push_back(holderOf(keyPoint));
  for (size_t i = 0; i < std::min(holders.size(), map._ters.Size()); ++i) {
    // A cell whose number is past the list keeps the holder 0.
    if (const auto index = static_cast<uint16_t>(map._ters[i]); index < byTerritory.size())
      holders[i] = byTerritory[index];
  }
  return TraceOutlines(holders, map._width);
}

}  // namespace

COMPONENT(FrontierLoader) {}

std::vector<std::vector<Vec3>> FrontierLoader::DrawnCourses(DiplomacyType relation) const {
  std::vector<std::vector<Vec3>> courses;
  for (const auto& [id, frontier] : _frontierObjs) {
    // The course is filled in along with the object, so frontiers still waiting to be built have
    // none to give.
    if (id.relation == relation && frontier.object) courses.push_back(frontier.course);
  }
  return courses;
}

void FrontierLoader::Start() {
  SocketWorker::AddProtListener<SynTerritoryInfo>(this, &Self::OnSynTerritoryInfo);
  SocketWorker::AddProtListener<TerritoryChanged>(this, &Self::OnTerritoryChanged);
  SocketWorker::AddProtListener<NotifyRoleGangChange>(this, &Self::OnNotifyRoleGangChange);
  DiplomacyManager::Instance()->OnDiplomacyChange.Add(this, &Self::OnDiplomacyChange);
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);

  constexpr const char* NAMES[] = {"my", "en", "al", "ne", "en", "in"};
  const TexturePtr band = Band();
  for (size_t i = 0; i < _materials.size(); ++i) {
    const auto relation = static_cast<DiplomacyType>(i);
    const bool isInner = relation == KEY_POINT;
    // Frontiers of one relation share a material. Nations are queued after the lines between
    // territories and so are drawn over them.
    _materials[i] = Share(Material{.name = NAMES[i],
                                   .shader = Shader::Unlit,
                                   .repeats = isInner,
                                   .queue = Material::Decal + (isInner ? 10 : 20),
                                   .color = isInner ? Rgb(0xFFF8E4, 0.55f) : UIManager::GetDiplomacyTypeColor(relation),
                                   .texture = isInner ? Dashes() : band});
  }
}

std::string FrontierLoader::FreeStartAt(const Vec3& logicPos) const {
  constexpr float HALF_A_TOWN = 110;
  // Until the first list has come, nobody can tell which towns are free.
  if (!_lords) return {};
  const path::Subarea& areas = TerrainDatabase::SubAreaDis();
  for (const auto& [territory, start] : areas.terCampInfo) {
    const path::Slot* town = TerrainDatabase::Map()._slots.Find(territory);
    const auto* about = areas.terDepictInfo.Find(territory);
    if (!town || !about || _lords->Contains(territory)) continue;
    const auto& [x, z] = town->centerBuilding;
    // The larger of the two distances counts, which makes the area a square: 100 aside and 60
    // along is within it, 120 aside is not.
    if (std::max(std::abs(logicPos.x - x), std::abs(logicPos.z - z)) < HALF_A_TOWN) return about->name.Get();
  }
  return {};
}

// What makes them change.

bool FrontierLoader::ShowNation() { return NationSwitch == 1; }
bool FrontierLoader::ShowKeyPoint() { return KeyPointSwitch == 1; }

void FrontierLoader::ShowNation(bool isShown) {
  if (isShown == ShowNation()) return;
  NationSwitch = isShown;
  // Without a loader only the preference is kept, and the next one reads it.
  if (Instance()) Instance()->_isStale = true;
}

void FrontierLoader::ShowKeyPoint(bool isShown) {
  if (isShown == ShowKeyPoint()) return;
  KeyPointSwitch = isShown;
  if (Instance()) Instance()->_isStale = true;
}

void FrontierLoader::OnSynTerritoryInfo(const SynTerritoryInfo::Data& territories) {
  _lords = territories.ters;
  // The message holds the full state, so players that it doesn't name must not linger.
  _gangs.clear();
  for (const auto& [player, gang] : territories.gangs) {
    if (const int32_t* camp = territories.camps.Find(player)) {
      _gangs[player] = {gang, *camp};
    } else {
      // Such a player stays out of `_gangs`, and AddNationsToBuild draws no border for the land.
      Log::Error("Gang {} hasn't camp", player);
    }
  }
  _isStale = true;
}

void FrontierLoader::OnTerritoryChanged(const TerritoryChanged::Data& change) {
  if (!_lords) return;  // the first list will have it
  _lords->Set(change.id, change.newOwnerId);
  // The new owner may hold no other land and be unknown so far, so gang and camp are taken from
  // the message.
  _gangs[change.newOwnerId] = {change.newOwnerGangId, change.newOwnerCampId};
  _isStale = true;
}

void FrontierLoader::OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change) {
  const auto player = _gangs.find(change.roleId);
  if (player == _gangs.end()) return;
  player->second._gang = change.gangId;
  _isStale = true;
}

// Which there are.

void FrontierLoader::Frame() {
  // The mark is cleared even while there are no lords; the first list sets it again.
  if (std::exchange(_isStale, false) && _lords) UpdateFrontier();
  BuildList();
}

/// For the whole map, so that they are there wherever the player looks. Those that stay as they are keep their objects.
void FrontierLoader::UpdateFrontier() {
  Frontiers frontiers;
  if (ShowKeyPoint()) AddKeyPointsToBuild(frontiers);
  if (ShowNation()) AddNationsToBuild(frontiers);
  for (auto& [id, old] : _frontierObjs) {
    if (const auto same = frontiers.find(id); same != frontiers.end()) {
      // Takes over the object, course and layer under the new key. What is left in the old map has
      // no counterpart and is destroyed.
      same->second = std::move(old);
    } else if (old.object) {
      old.object->Destroy();
    }
  }
  _frontierObjs = std::move(frontiers);
  _working = true;
}

void FrontierLoader::AddKeyPointsToBuild(Frontiers& frontiers) const {
  for (Outline& outline : TraceTerritories([](int32_t keyPoint) { return keyPoint; })) {
    // Two neighbours share one line.
    if (outline.corners.back() < outline.corners.front()) std::ranges::reverse(outline.corners);
    // Naming the key is enough to make an empty entry. The same line traced from the other side
    // has the same key once it is turned round, and adds nothing.
    frontiers[{KEY_POINT, outline.isClosed, std::move(outline.corners)}];
  }
}

void FrontierLoader::AddNationsToBuild(Frontiers& frontiers) const {
  const auto lordOf = [this](int32_t keyPoint) { return _lords->Contains(keyPoint) ? _lords->At(keyPoint) : 0; };
  for (Outline& outline : TraceTerritories(lordOf)) {
    const auto player = _gangs.find(outline.holder);
    // Without gang and camp there is no relation to ask for. This leaves out land without a lord
    // too, whose holder is 0, unless a player has that number.
    if (player == _gangs.end()) continue;
    const auto relation =
        DiplomacyManager::Instance()->GetDiplomacy(outline.holder, player->second._gang, player->second._camp);
    // The relation is part of the key, so when it changes, the old frontier goes and a new one is
    // built in the other colour.
    frontiers[{relation, outline.isClosed, std::move(outline.corners)}];
  }
}

// Building them.

void FrontierLoader::BuildList() {
  constexpr int32_t BUILD_PER_FRAME = 5;
  FrameUpdateManager& stages = FrameUpdateManager::Instance();
  const TerrainCamera& camera = *TerrainCamera::Instance();
  // Returns with `_working` still set, so the work is taken up once the camera rests and the
  // earlier stage is through.
  if (_working && (camera.Moving() || stages.GetLevelState(UpdaterLevel::level4))) return;
  if (std::exchange(_working, false)) {
    // Those in view first.
    const auto seen = camera.CalculateVisibleRectInBasicBlock(1);
    const auto isSeen = [&](const Outline::Corner& corner) { return seen.Contains(corner.x, corner.y); };
    int32_t built = 0;
    for (const bool inView : {true, false}) {
      for (auto& [id, frontier] : _frontierObjs) {
        // A frontier whose width already fits the layer needs nothing. The others are taken in two
        // rounds, first those with a corner in view.
        if (frontier.layer == camera.LayerIndex() || std::ranges::any_of(id.corners, isSeen) != inView) continue;
        // The count goes on past the limit: with 8 missing, 5 are built, `built` ends at 8, and
        // the next frame continues. With exactly 5 it is done. Those that have an object only get
        // a new width and aren't counted.
        if (!frontier.object && built++ < BUILD_PER_FRAME) CreateOneBoundary(id, frontier);
        if (frontier.object) FitWidth(id.relation, frontier);
      }
    }
    _working = built > BUILD_PER_FRAME;
  }
  stages.SetState(UpdaterLevel::level5, _working);
}

void FrontierLoader::CreateOneBoundary(const FrontierID& id, Frontier& frontier) {
  const MaterialPtr& material = _materials[static_cast<size_t>(id.relation)];
  // Smoothed first and raised to the ground afterwards, so that the added points get heights of
  // their own.
  frontier.course = SmoothCourse({.corners = id.corners, .isClosed = id.isClosed});
  for (Vec3& point : frontier.course) {
    point = TerrainCamera::LogicPosToWorldPos({point.x, TerrainLoader::HeightAt(point.x, point.z), point.z});
  }
  // It has no mesh yet; FitWidth, which BuildList calls next, gives it one.
  frontier.object = Object::Create(material->name, &GetObject());
  frontier.object->Add<MeshRenderer>()->SetSharedMaterial(material);
}

/// Borders get wider as the camera draws back, though not as fast.
void FrontierLoader::FitWidth(DiplomacyType relation, Frontier& frontier) {
  constexpr float WIDTHS[] = {8, 16, 30, 46};
  // Remembered so that BuildList passes over this frontier until the layer changes.
  frontier.layer = TerrainCamera::Instance()->LayerIndex();
  // Layers past the fourth keep the last width.
  const float width = WIDTHS[std::min<size_t>(frontier.layer, std::size(WIDTHS) - 1)];
  // On layer 1 the width is 16: a nation's band is 16 wide and shifted by 8, a line between
  // territories 4 wide with its dashes repeating after 16.
  const RibbonStyle style = relation == KEY_POINT ? RibbonStyle{.width = width / 4, .repeatLength = width}
                                                  : RibbonStyle{.width = width, .shift = width / 2};
  frontier.object->Get<MeshRenderer>()->SetMesh(Share(Ribbon(frontier.course, style)));
}

}  // namespace kx
