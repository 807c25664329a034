#pragma once

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

/// Shows over the map what places yield, and once a minute what the player's works have made. It also keeps what the
/// player wants to see on the map.
class ResourceGrowLoader : public SceneSingleton<ResourceGrowLoader> {
  COMPONENT_CLASS(ResourceGrowLoader);

 public:
  static inline const Preference<bool> ResGrow{"TOLVEN_SHOW_RESGROW", true};
  static inline const Preference<bool> ShowHudPanel{"TOLVEN_SHOW_HUDPANEL", true};                ///< names over units
  static inline const Preference<bool> ShowMiscellaneous{"TOLVEN_SHOW_SHOWMISCELLANEOUS", true};  ///< trees

  /// Never in the tutorial's battle.
  static bool ShowResGrow() { return ResGrow && !GameLobbyManager::IsTeachBattle; }

 private:
  void Start() override;
  void Frame() override;
  void Load();
  void Unload();
  void AddRow(int32_t keyPoint);
  void ShowOutput();

  TerrainCamera::Blocks _blocks;  ///< what the rows were made for
  Ref<Object> _panelResourceGrow;
  std::vector<Ref<Object>> _listItems;
};

}  // namespace kx
