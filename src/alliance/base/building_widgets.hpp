#pragma once

#include <vector>

#include "alliance/base/GangBuildingInfo.hpp"
#include "app/kx.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A panel that stays over a place of the base.
class OverGangBuilding : public Component {
 public:
  Vec3 Anchor() const { return _anchorPos; }

 protected:
  void Follow(Ref<Camera> camera, Vec3 anchorPos);

 private:
  void Late() override;

  Ref<Camera> _mainCamera;
  Vec3 _anchorPos;
};

/// Name and level over a building.
class PanelGangBuildingHead : public OverGangBuilding {
  COMPONENT_CLASS(PanelGangBuildingHead);

 public:
  void Initialize(Ref<Camera> camera, Vec3 anchorPos, const GangBuildingInfo& building);

 private:
  void HandleOnBuildingUpgrade(const GangBuildingInfo& info);

  Ref<Label> _name, _level;
  LobbyGangBuild _buildingType = LobbyGangBuild::HQ;
};

/// The buttons of the building that was tapped.
class PanelGangBuildingMenu : public OverGangBuilding {
  COMPONENT_CLASS(PanelGangBuildingMenu);

 public:
  void Initialize(Ref<Camera> camera, LobbyGangBuild type, Vec3 anchorPos, std::vector<GangMenuEntry> items);
  LobbyGangBuild BuildType() const { return _type; }

 private:
  void OnTapMenuItem(Ref<Object> button);

  Ref<Object> _row, _button, _none;
  LobbyGangBuild _type = LobbyGangBuild::HQ;
  std::vector<GangMenuEntry> _items;
};

}  // namespace kx
