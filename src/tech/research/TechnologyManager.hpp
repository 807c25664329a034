#pragma once

#include <map>
#include <string>

#include "app/kx.hpp"
#include "base/format.hpp"
#include "config/tech.hpp"

namespace kx {

using resouce::tech::TechInfo;
using resouce::tech::TechSecondType;

/// The tables of a battle's research, as its windows read them.
struct TechnologyManager {
  static const resouce::tech::Tech& TechnologyConfig();
  /// The first level of each node, by node.
  static const std::map<int32_t, TechInfo>& DefaultNodes();

  // Null where the tables have none.
  static const TechInfo* FindLevel(int32_t techId) { return TechnologyConfig().techInfos.Find(techId); }
  static const TechSecondType* FindNode(int32_t nodeId) { return TechnologyConfig().secondTechTypes.Find(nodeId); }
  static std::string IconOf(int32_t techId) { return Format("gWeapoon_{0}_b", techId % 1000); }
};

}  // namespace kx
