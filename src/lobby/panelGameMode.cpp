/*
 * Holds the items of the battle menu over objects of the scenery and turns a click into entering
 * that kind of battle. The two lists are paired by index, and the shorter one sets how many items
 * are placed. Positions are worked out anew in each frame, so items follow a moving camera.
 */
#include "lobby/panelGameMode.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/LobbyBattles.hpp"
#include "base/numbers.hpp"
#include "engine/space/camera.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(panelGameMode) { Bind<&Self::_itemTrans, &Self::_places, &Self::OnItemClick, &Self::OnReturnBtnClick>(type); }

void panelGameMode::Frame() {
  const auto camera = UtilityTools::FindCameraForName("Camera");
  if (!camera) return;
  const Screen& screen = World::Current().Service<Screen>();
  for (size_t i = 0; i < std::min(_itemTrans.size(), _places.size()); ++i) {
    const auto place = camera->GetObject().Parent() ? camera->GetObject().Parent()->FindDeep(_places[i]) : nullptr;
    // An item whose place is not found stays where it was.
    if (!place) continue;
    const Vec3 pixels = camera->WorldToScreen(place->WorldPosition());
    const Vec2 at = screen.ToUnits({pixels.x, pixels.y});
    _itemTrans[i]->SetPosition({at.x, at.y, 0});
  }
}

void panelGameMode::OnItemClick(Ref<Object> item) {
  constexpr int32_t OF_ALLIANCES = 2;
  const auto kind = TryParse<int32_t>(item->name);
  // A name that is no number is ignored.
  if (!kind) return;
  // Alliance battles need a gangId above 0; without one the player is invited to join.
  if (*kind == OF_ALLIANCES && GameLobbyManager::EnterBattleData.gangId <= 0) {
    PanelJoinGangMessageBox::Open();
  } else {
    LobbyBattles::EnterSelectBattle(*kind);
  }
}

void panelGameMode::OnReturnBtnClick() { ClosePopup(this); }

}  // namespace kx
