/*
 * Keeps panels over places of the base: Follow takes a camera and a place, and Late turns that
 * place into screen coordinates again in each frame, so the panel stays over it as the camera
 * moves. The head adds a building's name and level and renews them on upgrades. The menu fills its
 * buttons from entries and opens the panel of the one tapped.
 */
#include "alliance/base/building_widgets.hpp"

#include "alliance/GangSceneManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

void OverGangBuilding::Follow(Ref<Camera> camera, Vec3 anchorPos) {
  _mainCamera = camera;
  _anchorPos = anchorPos;
  Late();
}

void OverGangBuilding::Late() {
  if (!_mainCamera) return;
  const Vec3 pixels = _mainCamera->WorldToScreen(_anchorPos);
  // A place behind the camera has no point on the screen, so the panel then keeps its last
  // position.
  if (pixels.z > 0) GetObject().SetPosition(Vec3{pixels.x, pixels.y, 0} * UIManager::VexoScale());
}

COMPONENT(PanelGangBuildingHead) { Bind<&Self::_name, &Self::_level>(type); }

void PanelGangBuildingHead::Initialize(Ref<Camera> camera, Vec3 anchorPos, const GangBuildingInfo& building) {
  constexpr Vec3 OVER_ROOF{0, 30, 0};
  _buildingType = building.type;
  Follow(camera, anchorPos + OVER_ROOF);
  // The handler passes over a building of another type, so _buildingType has to be set before.
  HandleOnBuildingUpgrade(building);
  GangSceneManager::OnBuildingUpgrade.Add(this, &Self::HandleOnBuildingUpgrade);
}

void PanelGangBuildingHead::HandleOnBuildingUpgrade(const GangBuildingInfo& info) {
  if (info.type != _buildingType) return;
  _name->SetText(Localization::Get(info.name));
  _level->SetText(fmt::format("Lv.{}", info.level));
}

COMPONENT(PanelGangBuildingMenu) { Bind<&Self::_row, &Self::_button, &Self::_none, &Self::OnTapMenuItem>(type); }

void PanelGangBuildingMenu::Initialize(Ref<Camera> camera, LobbyGangBuild type, Vec3 anchorPos,
                                       std::vector<GangMenuEntry> items) {
  _type = type;
  _items = std::move(items);
  FillRows(_row, _button, _items, [](const Ref<Object>& button, const GangMenuEntry& entry) {
    button->FindDeep("Label")->Get<Label>()->SetText(Localization::Get(entry.text));
    button->FindDeep("Icon")->Get<SpriteWidget>()->SetSprite(entry.sprite);
  });
  _none->SetActive(_items.empty());
  Follow(camera, anchorPos);
}

void PanelGangBuildingMenu::OnTapMenuItem(Ref<Object> button) { OpenPopup(_items.at(RowOf(button).value()).panel); }

}  // namespace kx
