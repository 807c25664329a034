/*
 * Keeps one SpawnPool per PoolName and passes spawning and returning on to it. InitPools or
 * AddPools must have made a pool first; until then TrySpawn yields none and DeSpawn does nothing.
 */
#include "app/pools/PLGPoolManager.hpp"

#include "base/enum_name.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

void PLGPoolManager::InitPools() {
  // A second pool would take the first one's place in the map, and copies from the first could no
  // longer be given back.
  if (GetPoolByName(TerrainStaticObj)) return;
  const Ref<Object> slot = ResourceLoader::LoadFromKernelBundle("Troops_Share", "buildSlot");
  AddPools(TerrainStaticObj, {slot});
}

Ref<SpawnPool> PLGPoolManager::AddPools(PoolName poolName, const std::vector<Ref<Object>>& originals,
                                        const Ref<Object>& parent) {
  const auto pool = Object::Create(base::EnumName(poolName), parent)->Add<SpawnPool>();
  for (const auto& original : originals) {
    if (original) pool->Add(original);
  }
  return _pools[poolName] = pool;
}

Ref<SpawnPool> PLGPoolManager::GetPoolByName(PoolName poolName) { return _pools[poolName]; }

Ref<Object> PLGPoolManager::TrySpawn(PoolName poolName, const std::string& name, const LoadResource& load) {
  const auto pool = GetPoolByName(poolName);
  if (!pool) return {};
  if (const auto object = pool->Spawn(name)) return object;
  const Ref<Object> original = load ? load() : nullptr;
  if (!original) return {};
  pool->Add(original);
  // Add files a template under its own name, which may differ from the one that was asked for.
  return pool->Spawn(original->name);
}

void PLGPoolManager::DeSpawn(PoolName poolName, const Ref<Object>& object) {
  if (const auto pool = GetPoolByName(poolName)) pool->DeSpawn(object);
}

}  // namespace kx
