#include "lobby/panelGameMode.hpp"

#include "app/GameLobbyManager.hpp"
#include "app/LobbyBattles.hpp"
#include "base/numbers.hpp"
#include "engine/space/camera.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/UtilityTools.hpp"

namespace kx {

COMPONENT(panelGameMode) {
  type.Field("_itemTrans", &Self::_itemTrans);
  type.Field("_places", &Self::_places);
  type.Handler("OnItemClick", &Self::OnItemClick);
  type.Handler("OnReturnBtnClick", &Self::OnReturnBtnClick);
}

void panelGameMode::Frame() {
  const auto camera = UtilityTools::FindCameraForName("Camera");
  if (!camera) return;
  const Screen& screen = World::Current().Service<Screen>();
  for (size_t i = 0; i < std::min(_itemTrans.size(), _places.size()); ++i) {
    const auto place = camera->GetObject().Parent() ? camera->GetObject().Parent()->FindDeep(_places[i]) : nullptr;
    if (!place) continue;
    const Vec3 pixels = camera->WorldToScreen(place->WorldPosition());
    const Vec2 at = screen.ToUnits({pixels.x, pixels.y});
    _itemTrans[i]->SetPosition({at.x, at.y, 0});
  }
}

void panelGameMode::OnItemClick(Ref<Object> item) {
  constexpr int32_t OF_ALLIANCES = 2;
  const auto kind = TryParse<int32_t>(item->name);
  if (!kind) return;
  if (*kind == OF_ALLIANCES && GameLobbyManager::EnterBattleData.gangId <= 0) {
    UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelJoinGangMessageBox", false);
  } else {
    LobbyBattles::EnterSelectBattle(*kind);
  }
}

void panelGameMode::OnReturnBtnClick() { ClosePopup(this); }

}  // namespace kx
