#pragma once

#include <cstdint>
#include <string>

namespace kx {

enum class LobbyGangBuild : int32_t { HQ = 1, PC, Store, TechCenter, WRC };

/// A building of the alliance's base.
struct GangBuildingInfo {
  LobbyGangBuild type = LobbyGangBuild::HQ;
  std::string name;       ///< the key of a text
  std::string modelName;  ///< its part of the model "alliance_base"
  int32_t level = 0;      ///< 0: not built
};

/// A button of a building's menu.
struct GangMenuEntry {
  std::string text;  ///< a key
  std::string sprite;
  std::string panel;  ///< that it opens
};

}  // namespace kx
