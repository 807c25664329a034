/*
 * Builds the alliance's base on the first entry and swaps it with the lobby's backdrop after that.
 * While the player is inside, the alliance's record is asked for every 20 seconds; its level and
 * that of level-up messages both run through FollowLevel, which updates the buildings and raises
 * OnBuildingUpgrade. A tap casts a ray into the scene and opens or closes the menu of the building
 * it hits.
 */
#include "alliance/GangSceneManager.hpp"

#include "alliance/base/GangSceneCamera.hpp"
#include "alliance/base/building_widgets.hpp"
#include "app/device/AudioManager.hpp"
#include "app/session/LobbyBattles.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/input/gestures.hpp"
#include "engine/models/models.hpp"
#include "engine/space/collider.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(GangSceneManager) {}

// The listeners work from the start, so the levels follow the lobby's reports even before the base
// is built.
void GangSceneManager::Wake() {
  using namespace lobby::protocol::gang;
  SocketWorker::AddProtListener<LobbySelfGangInfoRep>(this, &Self::OnLobbySelfGangInfoRep);
  SocketWorker::AddProtListener<GangLevelUpInfoRes>(this, &Self::OnGangLevelUpInfoRes);
  World::Current().Service<Gestures>().OnSimpleTap.Add(this, &Self::HandleOn_SimpleTap);
}

// In and out.

void GangSceneManager::EnterGangScene() {
  // Has to come before ToggleCamera, which uses the camera that BuildBase makes.
  if (!_gangScene) BuildBase();
  ToggleCamera(true);
  LobbyBattles::OnEnterGangScene();
  OnEnter();
  AskForLevel();
}

void GangSceneManager::LeaveGangScene() {
  // Otherwise AskForLevel would go on renewing itself outside the base.
  CancelCalls(&Self::AskForLevel);
  ToggleCamera(false);
  LobbyBattles::OnLeaveGangScene();
  OnLeave();
}

void GangSceneManager::BuildBase() {
  constexpr Color ROOFS{0.27f, 0.5f, 0.72f, 1};
  _gangScene = Object::Copy(World::Current().Service<Models>().Find("alliance_base"), &GetObject());
  for (const auto& renderer : _gangScene->AllBelow<MeshRenderer>(true)) renderer->OwnMaterial().tintColor = ROOFS;
  _sceneCamera = _gangScene->FindDeep("Camera")->Add<Camera>();
  _sceneCamera->fieldOfView = 32;
  _sceneCamera->nearest = 20;
  _sceneCamera->farthest = 2000;
  // Each modelName must exist in the model, as its position is read at once. HandleOn_SimpleTap
  // compares the same name with the object that was hit.
  for (const GangBuildingInfo& building : _buildings) {
    const auto head = UIManager::AddSceneUI("Panels", "panelGangBuildingHead");
    head->Get<PanelGangBuildingHead>()->Initialize(_sceneCamera,
                                                   _gangScene->FindDeep(building.modelName)->WorldPosition(), building);
    _buildingHeads.push_back(head);
  }
}

void GangSceneManager::ToggleCamera(bool showGang) {
  // Both scenes may be unset: leaving before any entry finds no base, and a backdrop may not have
  // been given.
  if (_gangScene) _gangScene->SetActive(showGang);
  if (_lobbyScene) _lobbyScene->SetActive(!showGang);
  if (showGang) _sceneCamera->SetEnabled(true);
  UIManager::Instance()->_sceneCameraObj = showGang ? _gangScene : nullptr;
}

void GangSceneManager::ShowBuildingHeads(bool isShow) {
  // Hidden heads also switch off taps on the buildings, as HandleOn_SimpleTap looks at the first
  // one.
  for (const auto& head : _buildingHeads) head->SetActive(isShow);
  if (!isShow) CloseMenu();
}

// Levels.

int32_t GangSceneManager::GetBuildingLevel(LobbyGangBuild type) {
  // The type has to be one of those in _buildings, because the result of the search is used
  // without comparing it with the end.
  return Instance() ? std::ranges::find(Instance()->_buildings, type, &GangBuildingInfo::type)->level : 0;
}

/// Other members bring the alliance up, too.
void GangSceneManager::AskForLevel() {
  constexpr float PERIOD = 20;  // seconds
  // Drops the call that is still pending, so that entering twice doesn't start a second chain of
  // requests.
  CancelCalls(&Self::AskForLevel);
  Tell<lobby::protocol::gang::LobbySelfGangInfoReq>({});
  CallLater(&Self::AskForLevel, PERIOD);
}

void GangSceneManager::OnLobbySelfGangInfoRep(const GangRecord& record) {
  // Records of other alliances arrive by the same message; myGang tells them apart.
  if (record.retCode == 0 && record.myGang) FollowLevel(record.level);
}

void GangSceneManager::FollowLevel(int32_t level) {
  for (const GangBuildingInfo& building : _buildings) {
    // Only a change counts. With all buildings at 3, a report of 4 raises five events, and the
    // next report of 4 raises none.
    if (building.level != level) UpragdeBuilding(building.type, level);
  }
}

void GangSceneManager::UpragdeBuilding(LobbyGangBuild type, int32_t lv) {
  GangBuildingInfo& building = *std::ranges::find(_buildings, type, &GangBuildingInfo::type);
  building.level = lv;
  // An open menu is built anew, because its entries depend on the level. The anchor is passed by
  // value and so outlasts the old menu, which OpenMenu closes first.
  if (_currentMenu && lv >= 1 && _currentMenu->BuildType() == type) OpenMenu(type, _currentMenu->Anchor());
  OnBuildingUpgrade(building);
}

// Menus.

std::vector<GangMenuEntry> GangSceneManager::GetBuildMenuParam(LobbyGangBuild type) {
  // Answered ahead of the level check, so the headquarters can be managed even at level 0, where
  // the other buildings have no entries.
  if (type == LobbyGangBuild::HQ) return {{"GANGBUILDINGMENU_MANAGE", "alliance", "PanelLobbyManageGang"}};
  if (GetBuildingLevel(type) < 1) return {};
  switch (type) {
    case LobbyGangBuild::WRC:
      return {{"GANGBUILDINGMENU_REFIT", "repair", "panelWeaponList"}};
    case LobbyGangBuild::PC:
      return {{"GANGBUILDINGMENU_ORDER", "build", "panelGangWorkshop"}};
    case LobbyGangBuild::Store:
      return {{"GANGBUILDINGMENU_SPOILS", "gifts", "panelBootyDistributionBooties"}};
    default:
      return {{"GANGBUILDINGMENU_TECUP", "technology", "panelGangTechTree"},
              {"GANGBUILDINGMENU_TECUSE", "policy", "PanelGangTechStore"}};
  }
}

void GangSceneManager::HandleOn_SimpleTap(const Gesture& gesture) {
  // IsEntered must be asked first: until the base is built _buildingHeads is empty and has no
  // front.
  if (!IsEntered() || !_buildingHeads.front()->IsActive() || UIManager::Popuping()) return;
  const auto hit = RayCast(_sceneCamera->ScreenRay(gesture.position), "Default");
  if (!hit) return CloseMenu();
  const auto building = std::ranges::find(_buildings, hit->object->name, &GangBuildingInfo::modelName);
  // Hitting something that is no building leaves an open menu alone, while hitting nothing closes
  // it.
  if (building == _buildings.end()) return;
  // A second tap on the same building closes its menu again.
  if (_currentMenu && _currentMenu->BuildType() == building->type) return CloseMenu();
  OpenMenu(building->type, hit->object->WorldPosition());
  AudioManager::Play("menu_click");
}

void GangSceneManager::OpenMenu(LobbyGangBuild type, Vec3 anchor) {
  CloseMenu();
  _currentMenu = UIManager::AddSceneUI("Panels", "panelGangBuildingMenu")->Get<PanelGangBuildingMenu>();
  _currentMenu->Initialize(_sceneCamera, type, anchor, GetBuildMenuParam(type));
}

void GangSceneManager::CloseMenu() {
  if (_currentMenu) UIManager::RemoveSceneUI(&_currentMenu->GetObject());
}

}  // namespace kx
