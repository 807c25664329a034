// The part of the panel manager that opens windows which many others lead to. Whether one opens is its own matter.

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "events/PanelEvents.hpp"
#include "store/PanelGameStore.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/boxes/PanelWebView.hpp"

namespace kx {

void UIManager::ShowPayStore(StoreTab tab, bool create) {
  if (create || !PanelGameStore::Instance()) OpenPopup<PanelGameStore>();
  if (const auto store = PanelGameStore::Instance()) store->JumpToTab(tab);
}

void UIManager::ShowGang() { PanelJoinGangMessageBox::OfferInBattle(); }

void UIManager::ShowEvents(Callback<> closeFunc) { PanelEvents::OpenOnceADay(std::move(closeFunc)); }

void UIManager::ShowWebView(const std::string& url) { OpenPopup<PanelWebView>()->Open(url); }

}  // namespace kx
