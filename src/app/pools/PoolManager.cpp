#include "app/pools/PoolManager.hpp"

#include <algorithm>

namespace kx {

Ref<PoolManager> PoolManager::Instance() {
  if (!Current()) Object::Create("_PoolManager")->Add<PoolManager>();
  return Current();
}

Ref<Object> PoolManager::Alloc(const std::string& poolName) {
  auto& pool = _poolMap[poolName];
  std::erase(pool, nullptr);  // whose parents are gone
  if (pool.empty()) return {};
  const Ref<Object> object = pool.back();
  pool.pop_back();
  return object;
}

void PoolManager::Recycle(const std::string& poolName, const Ref<Object>& object) {
  auto& pool = _poolMap[poolName];
  const bool isThere = std::ranges::find(pool, object) != pool.end();
  if (!isThere) pool.push_back(object);  // twice, and two would use it at once
}

}  // namespace kx
