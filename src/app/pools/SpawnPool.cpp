/*
 * Each template has a list of spare copies and one of those in use. Spawn moves a copy from the
 * first to the second, or makes one if none is spare, and DeSpawn moves it back.
 */
#include "app/pools/SpawnPool.hpp"

namespace kx {

void SpawnPool::Add(const Ref<Object>& original) { _copies[original->name].original = original; }

Ref<Object> SpawnPool::Spawn(const std::string& name) {
  const auto found = _copies.find(name);
  if (found == _copies.end() || !found->second.original) return {};
  auto& [original, spare, used] = found->second;
  std::erase(spare, nullptr);  // whoever had them may have ended them
  std::erase(used, nullptr);
  if (spare.empty()) {
    used.push_back(Object::Copy(original, &GetObject()));
  } else {
    used.push_back(spare.back());
    spare.pop_back();
  }
  used.back()->SetActive(true);
  return used.back();
}

void SpawnPool::DeSpawn(const Ref<Object>& object) {
  if (!object) return;
  for (auto& [name, copies] : _copies) {
    // Only a copy in use moves, so giving one back twice can't make it spare twice.
    if (std::erase(copies.used, object) == 0) continue;
    object->SetActive(false);
    copies.spare.push_back(object);
  }
}

}  // namespace kx
