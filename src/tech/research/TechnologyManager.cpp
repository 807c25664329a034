/*
 * Gives access to the loaded technology tables and gathers the first level of each node.
 */
#include "tech/research/TechnologyManager.hpp"

#include "resources/ResourceLoader.hpp"

namespace kx {

const resouce::tech::Tech& TechnologyManager::TechnologyConfig() { return ResourceLoader::ConfigSets()._configTech; }

const std::map<int32_t, TechInfo>& TechnologyManager::DefaultNodes() {
  static auto& defaultNodes = PerWorld<std::map<int32_t, TechInfo>>();
  // Built on first use and kept. If a node had two rows of level 1, emplace would keep the
  // earlier.
  if (!defaultNodes.empty()) return defaultNodes;
  for (const auto& [id, row] : TechnologyConfig().techInfos) {
    if (row.level == 1) defaultNodes.emplace(row.secondType, row);
  }
  return defaultNodes;
}

}  // namespace kx
