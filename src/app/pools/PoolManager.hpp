#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Keeps objects that a scene needs again and again, such as the numbers over a battlefield, for their next use. Who
/// finds none spare makes one, and who gives one back has hidden it:
///
///     auto label = PoolManager::Instance()->Alloc("panelResourceGrow");
///     if (!label) label = Object::Copy(original, parent);
///     …
///     label->SetActive(false);
///     PoolManager::Instance()->Recycle("panelResourceGrow", label);
class PoolManager : public Singleton<PoolManager> {
 public:
  /// The scene's own, made when first asked for.
  static Ref<PoolManager> Instance();

  /// The one that was given back last, or none.
  Ref<Object> Alloc(const std::string& poolName);
  void Recycle(const std::string& poolName, const Ref<Object>& object);

 private:
  std::map<std::string, std::vector<Ref<Object>>> _poolMap;
};

}  // namespace kx
