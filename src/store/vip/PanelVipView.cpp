/*
 * Shows the player's VIP progress and a row of cards, one for each level. UpdateView keeps the
 * latest profile even while the view is inactive, and Shown draws it later. The arrow buttons and
 * OnDragFinished share _index, the card that is turned to.
 */
#include "store/vip/PanelVipView.hpp"

#include "config/store.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/PanelGameStore.hpp"
#include "store/vip/VipProgress.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

COMPONENT(PanelVipView) {
  Bind<&Self::_progress, &Self::_container, &Self::_left, &Self::_right, &Self::OnLeftBtnClick, &Self::OnRightBtnClick,
       &Self::OnOpenStore>(type);
}

void PanelVipView::Shown() {
  if (_data) UpdateView(*_data, false);
}

void PanelVipView::UpdateView(const Profile& data, bool needLock) {
  _data = data;
  if (!GetObject().IsActive()) return;
  _progress->Show(data.curVipLevel, data.curVipPoint);
  if (_levels.empty()) {
    _container->onDragFinished.Add(this, &Self::OnDragFinished);
    for (const auto& row : ResourceLoader::ConfigSets().GetConfig<path::TVipLevel>()) {
      // Level 0 gets no card, so with rows in order from 1, level n lies at index n - 1.
      if (row.level != 0) _levels.push_back(row.level);
    }
  }
  // Otherwise the card stays that the player has turned to, even if it is still on its way.
  const bool goesToOwn = needLock && data.curVipLevel >= 1;
  // With 10 cards, level 3 gives index 2 and level 12 gives 9. Level 0 gives -1, but then
  // goesToOwn is false.
  _container->SetData(std::vector<Any>(_levels.begin(), _levels.end()), goesToOwn,
                      std::min<int>(data.curVipLevel, std::ssize(_levels)) - 1);
}

bool PanelVipView::IsInFront(int32_t level) const {
  return !_container->IsTurning() && _levels.at(static_cast<size_t>(_index)) == level;
}

void PanelVipView::OnLeftBtnClick() {
  // The index changes at once, so a second click counts on from the new card.
  if (_index > 0) _container->LoacationCard(--_index);
}

void PanelVipView::OnRightBtnClick() {
  if (_index + 1 < std::ssize(_levels)) _container->LoacationCard(++_index);
}

void PanelVipView::OnDragFinished(int selectIdx) {
  _index = selectIdx;
  _left->SetActive(_index > 0);
  _right->SetActive(_index + 1 < std::ssize(_levels));
}

void PanelVipView::OnOpenStore() {
  if (const auto store = PanelGameStore::Instance()) ClosePopup(store);  // it lies below
  UIManager::ShowPayStore(StoreTab::panelPayStore, false);
}

}  // namespace kx
