/*
 * Switches the store's pages with its tabs and keeps what stands around them up to date. JumpToTab
 * only selects a tab; the pages change in OnToggleCheck, which the tab strip calls. The balances
 * are read anew in each frame, while the VIP level and the red dot follow the lobby's messages.
 */
#include "store/PanelGameStore.hpp"

#include "app/GameUtils.hpp"
#include "city/CommonInfoManager.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "resources/client_settings.hpp"
#include "store/vip/VipProgress.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

// Every value but "0" counts as open.
bool IsRandomShopOpen() { return ClientSetting("eRandomShopisOpen") != "0"; }

}  // namespace

COMPONENT(PanelGameStore) {
  Bind<&Self::_tabs, &Self::_pages, &Self::_lbl_gemNum, &Self::_lbl_coinNum, &Self::_coinObj, &Self::_payNote,
       &Self::_randomShopRedObj, &Self::_vipObj, &Self::OpenVipPanel, &Self::OnBtnClose>(type);
}

void PanelGameStore::Wake() {
  _tabs->Tab(static_cast<int>(StoreTab::panelLobbyRandomStore))->GetObject().SetActive(IsRandomShopOpen());
  _tabs->onSelect.Add(this, &Self::OnToggleCheck);
  UpdateVipLevel(GameLobbyManager::RoleData.vipLevel, GameLobbyManager::costPrice);
  UpdateGem();

  SocketWorker::AddProtListener<lobby::protocol::login::LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
  // Listens before it asks, so that no change is missed in between. The last call of Wake shows
  // the state known until then.
  CommonInfoManager::RandomShopRedFresh.Add(this, &Self::FreshRandomShopRed);
  CommonInfoManager::SendGetRandomShopRedState();
  FreshRandomShopRed();
}

void PanelGameStore::JumpToTab(TabName tab) {
  // Wake has hidden this tab, so a jump to its page is ignored and the present page stays.
  if (tab == StoreTab::panelLobbyRandomStore && !IsRandomShopOpen()) return;
  _tabs->Select(static_cast<int>(tab));
}

void PanelGameStore::OnToggleCheck(int tab) {
  // The number of a tab is both its index in `_pages` and its value in StoreTab, so the three
  // orders have to agree: tab 2 shows `_pages[2]` and is panelLobbyRandomStore.
  for (size_t page = 0; page < _pages.size(); ++page) _pages[page]->SetActive(static_cast<int>(page) == tab);
  const auto chosen = static_cast<StoreTab>(tab);
  const bool takesMoney = chosen == StoreTab::panelPayStore || chosen == StoreTab::panelGiftStore;
  _coinObj->SetActive(chosen == StoreTab::panelLobbyRandomStore);
  _payNote->SetActive(takesMoney);
  GameUtils::SetActive(_vipObj, takesMoney && !GameLobbyManager::IsHideVip());
}

void PanelGameStore::OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& reply) {
  // A reply with another code leaves the level and the price as they were.
  if (reply.retCode == 0) UpdateVipLevel(reply.vip, reply.costPrice);
}

void PanelGameStore::UpdateVipLevel(int32_t vipLevl, double price) { _vipObj->Show(vipLevl, price); }

void PanelGameStore::UpdateGem() {
  _lbl_gemNum->SetText(std::to_string(GameUtils::GemNum()));
  _lbl_coinNum->SetText(std::to_string(GameUtils::MonyNum()));
}

void PanelGameStore::FreshRandomShopRed() { _randomShopRedObj->SetActive(CommonInfoManager::GetRandomShopRedState()); }

void PanelGameStore::OpenVipPanel() {
  if (CharacterInfoManger::panel) return OnBtnClose();  // it lies below
  CharacterInfoManger::ShowOwnRole("Vip");
}

void PanelGameStore::OnBtnClose() {
  if (GameUtils::IsInLobby()) PanelGameLobby::UpdateRoleInfo();
  ClosePopup(this);
}

}  // namespace kx
