#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

/// The alliance's base, which can take the lobby's place on the screen. So far no scene holds it.
class GangSceneManager : public SceneSingleton<GangSceneManager> {
  COMPONENT_CLASS(GangSceneManager);

 public:
  static inline auto& OnEnter = PerWorld<Event<>>();
  static inline auto& OnLeave = PerWorld<Event<>>();

  /// The names over its buildings.
  void ShowBuildingHeads(bool isShow);
  void LeaveGangScene();

 private:
  std::vector<Ref<Object>> _buildingHeads;
};

}  // namespace kx
