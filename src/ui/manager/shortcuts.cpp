// The part of the panel manager that opens windows which many others lead to. Whether one opens is its own matter.

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "events/PanelEvents.hpp"
#include "store/PanelGameStore.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/boxes/PanelWebView.hpp"

namespace kx {

/// Other windows may lie over a store that is open. A new one takes its place over them.
void UIManager::ShowPayStore(StoreTab tab, bool create) {
  const auto former = PanelGameStore::Instance();
  if (create || !former) OpenPopup<PanelGameStore>();
  if (create && former) ClosePopup(former);
  if (const auto store = PanelGameStore::Instance()) store->JumpToTab(tab);
}

void UIManager::ShowGang() { PanelJoinGangMessageBox::OfferInBattle(); }

void UIManager::ShowEvents(Callback<> closeFunc) { PanelEvents::OpenOnceADay(std::move(closeFunc)); }

void UIManager::ShowWebView(const std::string& url) { OpenPopup<PanelWebView>()->Open(url); }

}  // namespace kx
