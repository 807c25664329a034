/*
 * Sorts the map's decorations into square regions once, then lets a coroutine follow the camera
 * and fill the regions in view. Objects left behind go to a pool for their model and are taken
 * from there before new ones are copied. The camera's layer starts and stops the coroutine, which
 * needs the regions to be sorted first.
 */
#include "battlefield/map/decorations/DecorationLoader.hpp"

#include "app/scenes/Game.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/decorations/decoration_models.hpp"

namespace kx {

COMPONENT(DecorationLoader) {}

void DecorationLoader::Start() {
  InitDecoRegions();
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::HandleOnLayerChange);
  Game::OnEnterWorld.Add(this, &Self::HandleOnEnterWorld);
}

void DecorationLoader::InitDecoRegions() {
  constexpr float REGION = Common::DECOREGION_WIDTH_IN_BASICBLOCK * Common::BASICBLOCK_SIDELEN;
  _side = Common::DECOREGION_SIDECOUNT();
  _decoRegions.resize(static_cast<size_t>(_side) * _side);
  const Rect grid{0, 0, static_cast<float>(_side), static_cast<float>(_side)};
  for (const path::Decoration& decoration : TerrainDatabase::DecorationDis().decorations) {
    const Vec2 at = Vec2{decoration.pos.x, decoration.pos.y} / REGION;
    // Checked before the fractions are cut off, since -0.5 would otherwise become region 0.
    // Inside, 2.7 falls into region 2; decorations off the grid are dropped.
    if (grid.Contains(at))
      _decoRegions[static_cast<int32_t>(at.x) + static_cast<int32_t>(at.y) * _side].push_back({decoration});
  }
}

void DecorationLoader::HandleOnLayerChange(int32_t, int32_t layerNew) {
  constexpr int32_t DISABLE_LAYER = 3;
  if (layerNew < DISABLE_LAYER) {
    EnableUpdateDeco();
  } else {
    DisableUpdateDeco();
  }
}

void DecorationLoader::HandleOnEnterWorld() { HandleOnLayerChange(0, TerrainCamera::Instance()->LayerIndex()); }

void DecorationLoader::EnableUpdateDeco() {
  // The layer may change several times below the limit, and a second coroutine would do the same
  // work again.
  if (!_coroutine) _coroutine = Run(UpdateDecoration());
}

void DecorationLoader::DisableUpdateDeco() {
  if (_coroutine) std::exchange(_coroutine, {}).Stop();
  _loaded = {};  // it may have been stopped half way
}

Task DecorationLoader::UpdateDecoration() {
  constexpr int32_t UNLOAD_RANGE = 1, PER_FRAME = 5;
  constexpr float REGIONS_PER_BLOCK = 1.0f / Common::DECOREGION_WIDTH_IN_BASICBLOCK;
  while (true) {
    co_await NextFrame();
    const Regions seen = TerrainCamera::Instance()->CalculateVisibleRectInBasicBlock().Scaled(REGIONS_PER_BLOCK);
    // Goes on only when the camera sees other regions than at the last pass.
    if (std::exchange(_loaded, seen) == seen) continue;
    // One region more than is seen stays, so that a camera swaying over a border doesn't take down
    // and put up the same objects. Unloading first also fills the pools for the loop below.
    UnloadRegions(seen.Grown(UNLOAD_RANGE));
    co_await NextFrame();
    for (int32_t index = 0; index < _side * _side; ++index) {
      if (!seen.Contains(index % _side, index / _side)) continue;
      int32_t count = 0;
      for (DecorationObj& entry : _decoRegions[index]) {
        // Still standing from an earlier pass.
        if (entry._obj) continue;
        entry._obj = CreateDecoObject(entry.decoration);
        // The pause spreads the work over frames, five objects at a time within a region. `entry`
        // outlives it, because the lists aren't changed in size after Start.
        if (entry._obj && ++count % PER_FRAME == 0) co_await NextFrame();
      }
    }
  }
}

void DecorationLoader::UnloadRegions(const Regions& kept) {
  for (int32_t index = 0; index < _side * _side; ++index) {
    if (kept.Contains(index % _side, index / _side)) continue;
    for (DecorationObj& entry : _decoRegions[index]) {
      if (!entry._obj) continue;
      entry._obj->SetActive(false);
      // The exchange empties the entry, which marks it as not standing, so it is put up again when
      // the camera returns.
      GetDecoPool(entry.decoration.id).idle.push_back(std::exchange(entry._obj, {}));
    }
  }
}

DecorationLoader::Pool& DecorationLoader::GetDecoPool(int32_t id) {
  const auto [pool, isNew] = _decoPools.try_emplace(id);
  // Asked once for each id, even if there is no model, so a missing one isn't logged for each
  // decoration that uses it.
  if (isNew) pool->second.model = FindDecorationModel(id);
  return pool->second;
}

Ref<Object> DecorationLoader::CreateDecoObject(const path::Decoration& decoration) {
  Pool& pool = GetDecoPool(decoration.id);
  if (!pool.model) return {};
  if (pool.idle.empty()) pool.idle.push_back(Object::Copy(pool.model, &GetObject()));
  const Ref<Object> object = pool.idle.back();
  pool.idle.pop_back();
  // An object from the pool still has the place and scale of its former decoration and is hidden,
  // so all of that is set anew.
  PlaceDecoration(*object, *pool.model, decoration.pos, decoration.angle);
  object->SetScale({decoration.scale, decoration.scale, decoration.scale});
  object->SetActive(true);
  return object;
}

}  // namespace kx
