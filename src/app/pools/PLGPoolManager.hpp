#pragma once

#include <functional>
#include <vector>

#include "app/pools/SpawnPool.hpp"
#include "base/per_world.hpp"

namespace kx {

/// The pools of what stands on a battlefield. They go with its scene.
///
///     if (const auto slot = PLGPoolManager::TrySpawn(PLGPoolManager::TerrainStaticObj, "buildSlot")) …
///     PLGPoolManager::DeSpawn(PLGPoolManager::TerrainStaticObj, slot);
class PLGPoolManager {
 public:
  enum PoolName { TerrainStaticObj, AttackEffect };
  /// Brings a template that the pool doesn't hold yet.
  using LoadResource = std::function<Ref<Object>()>;

  /// At the beginning of a battle: the marks of places to build on.
  static void InitPools();
  static Ref<SpawnPool> AddPools(PoolName poolName, const std::vector<Ref<Object>>& originals,
                                 const Ref<Object>& parent = {});
  static Ref<SpawnPool> GetPoolByName(PoolName poolName);

  /// None without such a pool or template.
  static Ref<Object> TrySpawn(PoolName poolName, const std::string& name, const LoadResource& load = {});
  static void DeSpawn(PoolName poolName, const Ref<Object>& object);

 private:
  static inline auto& _pools = base::PerWorld<std::map<PoolName, Ref<SpawnPool>>>();
};

}  // namespace kx
