#pragma once

#include <array>
#include <string>
#include <vector>

#include "alliance/base/GangBuildingInfo.hpp"
#include "alliance/membership.hpp"
#include "engine/space/camera.hpp"

namespace engine {
struct Gesture;
}

namespace kx {

class PanelGangBuildingMenu;

/// The alliance's base, which can take the place of the lobby's backdrop: five buildings, each with a menu. All have
/// the level of the role's alliance, as the lobby last reported it.
class GangSceneManager : public SceneSingleton<GangSceneManager> {
  COMPONENT_CLASS(GangSceneManager);

 public:
  static inline auto& OnEnter = PerWorld<Event<>>();
  static inline auto& OnLeave = PerWorld<Event<>>();
  static inline auto& OnBuildingUpgrade = PerWorld<Event<const GangBuildingInfo&>>();

  /// What is shown while the base isn't.
  void InitLobbyScene(Ref<Object> backdrop) { _lobbyScene = backdrop; }
  /// The base is built when it is first entered.
  void EnterGangScene();
  void LeaveGangScene();
  bool IsEntered() const { return _gangScene && _gangScene->IsActiveSelf(); }
  /// The names over its buildings.
  void ShowBuildingHeads(bool isShow);

  const auto& Buildings() const { return _buildings; }
  /// 0 where there is no base.
  static int32_t GetBuildingLevel(LobbyGangBuild type);
  void UpragdeBuilding(LobbyGangBuild type, int32_t lv);
  static std::vector<GangMenuEntry> GetBuildMenuParam(LobbyGangBuild type);

 private:
  void Wake() override;
  void AskForLevel();
  void OnLobbySelfGangInfoRep(const GangRecord& record);
  void OnGangLevelUpInfoRes(const lobby::protocol::gang::GangLevelUpInfoRes::Data& reply) { FollowLevel(reply.level); }
  void FollowLevel(int32_t level);
  void BuildBase();
  void ToggleCamera(bool showGang);
  void HandleOn_SimpleTap(const engine::Gesture& gesture);
  void OpenMenu(LobbyGangBuild type, Vec3 anchor);
  void CloseMenu();

  std::array<GangBuildingInfo, 5> _buildings = {{{LobbyGangBuild::HQ, "GANGBUILDNAME_HQ", "Headquarters"},
                                                 {LobbyGangBuild::WRC, "GANGBUILDNAME_WEAPON", "Weapons"},
                                                 {LobbyGangBuild::Store, "GANGBUILDNAME_STORE", "Store"},
                                                 {LobbyGangBuild::PC, "GANGBUILDNAME_WORKSHOP", "Workshop"},
                                                 {LobbyGangBuild::TechCenter, "GANGBUILDNAME_TECH", "Technology"}}};
  Ref<Object> _lobbyScene, _gangScene;
  Ref<Camera> _sceneCamera;
  Ref<PanelGangBuildingMenu> _currentMenu;
  std::vector<Ref<Object>> _buildingHeads;
};

}  // namespace kx
