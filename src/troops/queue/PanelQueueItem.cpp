/*
 * Shows one entry of a queue and passes clicks to the PanelQueue above it, by place alone.
 */
#include "troops/queue/PanelQueueItem.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "troops/queue/PanelQueue.hpp"

namespace kx {

COMPONENT(PanelQueueItem) {
  Bind<&Self::_nameLabel, &Self::_leftTimeLabel, &Self::_produceNum, &Self::_icon, &Self::_progressBar, &Self::OnClick,
       &Self::OnCacheBtnClick>(type);
}

void PanelQueueItem::SetData(const QueueItemData& data) {
  // The panel looks this place up in its current list, so it must be set anew with each state.
  _index = data.index;
  _nameLabel->SetText(data.name);
  _produceNum->SetText(ToText(data.num));
  _icon->SetTexture(IconBundleManager::Get(data.iconKind, data.iconName));
  _leftTimeLabel->SetText("");
  _progressBar->SetSilently(0);
}

void PanelQueueItem::RefreshProgress(float leftTime, float progress) {
  // Rounded up like the panel's total: 0.4 seconds read as 1.
  _leftTimeLabel->SetText(PanelQueue::GetDurationStr(static_cast<int32_t>(std::ceil(leftTime))));
  _progressBar->SetSilently(progress);
}

void PanelQueueItem::OnClick() {
  // In a teaching battle single entries can be neither finished nor cancelled.
  if (!GameLobbyManager::IsTeachBattle) GetObject().Above<PanelQueue>()->OnItemClick(_index);
}

void PanelQueueItem::OnCacheBtnClick() {
  if (!GameLobbyManager::IsTeachBattle) GetObject().Above<PanelQueue>()->OnItemCancelBtnClick(_index);
}

}  // namespace kx
