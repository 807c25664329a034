#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Copies of templates that are kept for their next use. Spare ones are inactive, and cost nothing but memory.
template <class Key>
class ModelPools {
 public:
  /// A spare one or a new copy, active and without a parent. `load` brings the template, once for each key; none when
  /// it brings none.
  template <class Load>
  Ref<Object> Take(const Key& key, const Load& load) {
    auto [entry, isNew] = _pools.try_emplace(key);
    Pool& pool = entry->second;
    if (isNew) pool.original = load();
    if (pool.spares.empty()) return pool.original ? Object::Copy(pool.original) : nullptr;
    const Ref<Object> model = pool.spares.back();
    pool.spares.pop_back();
    model->SetActive(true);
    return model;
  }

  void Give(const Key& key, const Ref<Object>& model) {
    model->SetActive(false);
    model->SetParent(nullptr);
    _pools[key].spares.push_back(model);
  }

  bool HasSpare(const Key& key) const {
    const auto found = _pools.find(key);
    return found != _pools.end() && !found->second.spares.empty();
  }

 private:
  struct Pool {
    Ref<Object> original;
    std::vector<Ref<Object>> spares;
  };
  std::unordered_map<Key, Pool> _pools;
};

}  // namespace kx
