// What stands in the middle of the lobby: the battle cards, the battles to choose from, or the alliance's base.

#include "alliance/GangSceneManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "lobby/battle/PanelBattleList.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// Shows the cards or hides them.
void ToggleRetrunBtn(bool isShow) {
  if (const auto cards = PanelGameLobbyReturnBtn::Instance()) cards->SetActive(isShow);
}

}  // namespace

/// Knows which of them is open. Where none is, the cards are there.
class LobbyMiddle : public SceneSingleton<LobbyMiddle> {
  COMPONENT_CLASS(LobbyMiddle);

 public:
  static LobbyMiddle& Get() {
    if (!Instance()) Object::Create("LobbyMiddle")->Add<LobbyMiddle>();
    return *Instance();
  }

  void ShowList(int32_t type);
  void HideList(bool isShowCardMenu);

  bool isSelecting = false;    ///< the battles to choose from are open
  bool isInGangScene = false;  ///< the alliance's base is open, maybe behind them

 private:
  Ref<Object> _panelBattleList;
};
COMPONENT(LobbyMiddle) {}

void LobbyBattles::ShowGameMode() {
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelGameLobbyReturnBtn");
  if (LobbyMiddle::Get().isInGangScene) ToggleRetrunBtn(false);
}

void LobbyBattles::EnterSelectBattle(int32_t type) {
  LobbyMiddle& self = LobbyMiddle::Get();
  self.isSelecting = true;
  if (self.isInGangScene) OnLeaveGangScene();
  self.ShowList(type);
  OnEnterSelectBattle();
}

void LobbyMiddle::ShowList(int32_t type) {
  ToggleRetrunBtn(false);
  if (!_panelBattleList) {
    _panelBattleList = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelBattleList");
  }
  _panelBattleList->SetActive(true);
  _panelBattleList->Get<PanelBattleList>()->RequestBattleList(type);
}

void LobbyMiddle::HideList(bool isShowCardMenu) {
  if (isShowCardMenu) ToggleRetrunBtn(true);
  if (_panelBattleList) _panelBattleList->SetActive(false);
  LobbyBattles::OnLeaveSelectBattle();
}

void LobbyBattles::OnEnterGangScene() {
  LobbyMiddle& self = LobbyMiddle::Get();
  if (const auto base = GangSceneManager::Instance()) base->ShowBuildingHeads(true);
  self.isInGangScene = true;
  if (self.isSelecting) self.HideList(true);
  ToggleRetrunBtn(false);
}

void LobbyBattles::OnLeaveGangScene() {
  const auto base = GangSceneManager::Instance();
  if (base) base->ShowBuildingHeads(false);
  if (base && !base->IsEntered()) LobbyMiddle::Get().isInGangScene = false;
  ToggleRetrunBtn(true);
}

void LobbyBattles::OnReturnBtnClick() {
  OnReturn(CheckReturnBtnState());
  GameLobbyManager::RequestSynRoleInfo();
}

/// One step back. Returns whether it has led into the alliance's base.
bool LobbyBattles::CheckReturnBtnState() {
  LobbyMiddle& self = LobbyMiddle::Get();
  if (std::exchange(self.isSelecting, false)) {
    self.HideList(!self.isInGangScene);
    if (self.isInGangScene) {
      OnEnterGangScene();
      return true;
    }
  }
  const auto base = GangSceneManager::Instance();
  if (std::exchange(self.isInGangScene, false) && base) base->LeaveGangScene();
  return false;
}

}  // namespace kx
