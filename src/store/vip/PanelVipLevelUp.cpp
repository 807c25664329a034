/*
 * Shows either a new VIP level or the progress towards the next, in a popup held at MENU_DEPTH.
 * Open fills it through Init and passes the same figures to an open store, and Frame restores the
 * depth whenever it has changed.
 */
#include "store/vip/PanelVipLevelUp.hpp"

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "store/PanelGameStore.hpp"
#include "store/vip/VipProgress.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelVipLevelUp) { Bind<&Self::_view1, &Self::_view2, &Self::_lbVipLevel, &Self::OnClose>(type); }

void PanelVipLevelUp::Open(int32_t level, double curExp, bool isLevelUp) {
  if (GameLobbyManager::IsHideVip()) return;
  OpenPopup<PanelVipLevelUp>({.isDimming = false})->Init(level, curExp, isLevelUp);
  if (const auto store = PanelGameStore::Instance()) store->UpdateVipLevel(level, curExp);
}

void PanelVipLevelUp::Init(int32_t level, double curExp, bool isLevelUp) {
  _view1->SetActive(isLevelUp);
  GameUtils::SetActive(_view2, !isLevelUp);
  _lbVipLevel->SetText(Format("VIP {0}", level));
  // Filled in both cases, though visible only when isLevelUp is false.
  _view2->Show(level, curExp);
}

// Popups get their depths anew whenever one comes or goes.
void PanelVipLevelUp::Frame() {
  const auto panel = GetObject().Get<Panel>();
  if (panel && panel->depth != UIManager::MENU_DEPTH) UIManager::SetDepth(&GetObject(), UIManager::MENU_DEPTH);
}

void PanelVipLevelUp::OnClose() { ClosePopup(this); }

}  // namespace kx
