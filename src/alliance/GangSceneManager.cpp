#include "alliance/GangSceneManager.hpp"

namespace kx {

COMPONENT(GangSceneManager) {}

void GangSceneManager::ShowBuildingHeads(bool isShow) {
  for (const auto& head : _buildingHeads) head->SetActive(isShow);
}

void GangSceneManager::LeaveGangScene() {
  ShowBuildingHeads(false);
  OnLeave();
}

}  // namespace kx
