/*
 * Keeps a row of yield icons over the key points in view, and once a minute pops up the output of
 * the player's working buildings. `Frame` compares the camera's visible blocks with those that the
 * rows were made for, and rebuilds the rows when they differ. `Load` and `AddRow` take widgets
 * from a pool, and `Unload` gives them back. The minute timer works apart from this, on the list
 * of actors.
 */
#include "battlefield/panels/ResourceGrowLoader.hpp"

#include "app/pools/PoolManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/overhead/PanelResGrowText.hpp"
#include "battlefield/overhead/PanelResourceGrow.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "config/kinds.hpp"
#include "ui/UIManager.hpp"

namespace kx {

namespace {

constexpr const char* YIELD_ROWS = "panelResourceGrow";  // their pool, and the object that holds them

/// The sprite of what a kind of building makes, or null.
const char* OutputOf(int32_t weaponType) {
  switch (weaponType) {
    case Kind::STEELWORKS:
    case Kind::HIGH_STEELWORKS:
      return "gSteel_s";
    case Kind::RARE_MINE:
      return "gRare_metal_s";
    case Kind::RUBBER_WORKS:
    case Kind::HIGH_RUBBER_WORKS:
      return "gRubber_s";
    case Kind::OIL_WELL:
    case Kind::HIGH_OIL_WELL:
      return "gOil_s";
    case Kind::FARM:
    case Kind::HIGH_FARM:
      return "gMoney_s";
    // Null makes `ShowOutput` pass over the actor.
    default:
      return nullptr;
  }
}

}  // namespace

COMPONENT(ResourceGrowLoader) {}

void ResourceGrowLoader::Start() {
  constexpr float MINUTE = 60;
  _panelResourceGrow = Object::Create(YIELD_ROWS, UIManager::Instance()->_panelScene);
  // The first output comes after a full minute, not at the start.
  CallEvery(&Self::ShowOutput, MINUTE, MINUTE);
}

void ResourceGrowLoader::Frame() {
  const TerrainCamera& camera = *TerrainCamera::Instance();
  FrameUpdateManager& stages = FrameUpdateManager::Instance();
  const bool isWanted = ShowResGrow() && camera.IsPlaced();
  // This also clears `_blocks`, so that the rows are made anew when they are wanted again, even if
  // the camera hasn't moved.
  if (!isWanted) Unload();
  // Rows aren't rebuilt while the camera moves or the stage before this one is busy; the old ones
  // stay until then.
  if (camera.Moving() || stages.GetLevelState(UpdaterLevel::level3)) return;
  if (isWanted && camera.CalculateVisibleRectInBasicBlock() != _blocks) {
    stages.SetState(UpdaterLevel::level4, true);
    // Must come before `_blocks` is set, since `Unload` clears it; the other way round, the rows
    // would be rebuilt on every frame.
    Unload();
    _blocks = camera.CalculateVisibleRectInBasicBlock();
    Load();
  }
  // The stage is marked busy just while rows are being made, and reads as idle on frames without a
  // change.
  stages.SetState(UpdaterLevel::level4, false);
}

void ResourceGrowLoader::Load() {
  for (const int32_t code : TerrainDatabase::Map()._keyPoints) {
    const auto point = path::KeyPoint::FromCode(code);
    // Cities get no row here, and points outside the visible blocks are left for a later rebuild.
    if (point.kind != path::KeyPoint::TYPE_CITY && _blocks.Contains(point.column, point.row)) AddRow(code);
  }
}

void ResourceGrowLoader::AddRow(int32_t keyPoint) {
  const path::ResourceGrowAttr* yields = TerrainDatabase::ResDis().info.Find(keyPoint);
  const path::Slot* slot = TerrainDatabase::Map()._slots.Find(keyPoint);
  // A point needs both a yield and a slot, as the slot gives the place of the row.
  if (!yields || !slot || yields->growattrs.IsEmpty()) return;
  Ref<Object> row = PoolManager::Instance()->Alloc(YIELD_ROWS);
  // The pool may have none to spare, and then a new row is made under the common holder.
  if (!row) row = UIManager::AddFlatPanel(_panelResourceGrow, "Panels", "panelResGrow");
  row->SetActive(true);
  const Vec3 place{static_cast<float>(slot->centerBuilding.x), 0, static_cast<float>(slot->centerBuilding.y)};
  row->Get<PanelResourceGrow>()->InitData(place, *yields, false);
  _listItems.push_back(row);
}

void ResourceGrowLoader::Unload() {
  _blocks = {};
  // The list is emptied as it is walked, so a second call finds nothing and no row can go back to
  // the pool twice.
  for (const auto& row : std::exchange(_listItems, {})) {
    row->SetActive(false);
    PoolManager::Instance()->Recycle(YIELD_ROWS, row);
  }
}

void ResourceGrowLoader::ShowOutput() {
  if (IsFarLayer()) return;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const char* sprite = OutputOf(actor->WeaponType());
    const bool isAtWork = !actor->HasState(MapObjState::Buiding) && !actor->HasState(MapObjState::Pacifying) &&
                          !actor->HasState(MapObjState::RUIN);
    // Buildings under construction, being pacified or in ruins make nothing to show, and neither
    // do those of other players.
    if (!sprite || !actor->IsMy() || !isAtWork) continue;
    UIManager::AddSceneUI("Panels", "panelResGrowText")->Get<PanelResGrowText>()->Add(sprite, actor->ActorTransform());
  }
}

}  // namespace kx
