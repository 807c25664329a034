/*
 * Shows the kept messages of the current channel as a scrolling list, in a strip that is as high
 * as its text up to a folded or unfolded limit. New messages only mark the list as stale, and the
 * late step rebuilds it once, however many came in that frame.
 */
#include "chat/strips/PanelFlatChat.hpp"

#include "chat/ChatManager.hpp"
#include "chat/strips/PanelBattleFlatChat_Msg.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "engine/ui/meaning.hpp"

namespace kx {

COMPONENT(PanelFlatChat) {
  Bind<&Self::_unfoldedHeight, &Self::_foldedHeight, &Self::_strip, &Self::_scrollView, &Self::_redPoint, &Self::_hint,
       &Self::_arrowTrans, &Self::OnUpBtn, &Self::OnClick>(type);
}

void PanelFlatChat::Wake() {
  ChatManager& chat = *ChatManager::Instance();
  chat.onHasNewChanged.Add(this, &Self::OnHasNewChanged);
  chat.onCurChannelChanged.Add(this, &Self::OnCurChannelChanged);
  chat.onReceiveMsg.Add(this, &Self::OnReceiveMsg);
}

void PanelFlatChat::OnReceiveMsg(int64_t channelId, const ChatMessages&) {
  // Joined with the old value, so that a message for another channel doesn't clear a mark already
  // set.
  _isStale |= channelId == ChatManager::Instance()->CurChannelID();
}

void PanelFlatChat::OnHasNewChanged(int64_t, bool) { _redPoint->SetActive(ChatManager::Instance()->ChannelHasNew()); }

void PanelFlatChat::Late() {
  const float height = _scrollView->GetObject().Get<Panel>()->ClipBox().height;
  const bool isResized = std::exchange(_viewHeight, height) != height;
  // The mark is read first, so it is cleared even when a resize alone would cause the update.
  if (std::exchange(_isStale, false) || isResized) UpdateView();
}

/// With the latest message at the bottom.
void PanelFlatChat::UpdateView() {
  const ChatManager& chat = *ChatManager::Instance();
  const ChatMessages& messages = chat.Kept().GetCurMessageList(chat.CurChannelID());
  _scrollView->Init([](const Any& message, Ref<Object> row) {
    row->Get<PanelBattleFlatChat_Msg>()->RefreshMsg(message.As<ChatMessage>(), true);
  });
  _scrollView->Clear();
  _scrollView->AppendList(messages, false);
  _scrollView->ScrollToBottom();
  _hint->GetObject().SetActive(messages.empty());
  _arrowTrans->SetActive(!messages.empty());
  // No higher than what was said.
  const auto& rows = _scrollView->Items();
  const float said = rows.empty() ? _hint->Height() : rows.front().top - rows.back().Bottom();
  // Strip less view is the frame around the list. With a strip of 140, a view of 100 and 60 of
  // text, the strip becomes 100, if the limit allows.
  _strip->SetHeight(std::min(_strip->Height() - _viewHeight + said, isShowUp ? _unfoldedHeight : _foldedHeight));
  _redPoint->SetActive(chat.ChannelHasNew());
}

// Rebuilds directly, since switching the limit neither marks the list as stale nor resizes the
// view by itself.
void PanelFlatChat::OnUpBtn() {
  isShowUp = !isShowUp;
  ActOnce(*_arrowTrans);
  _arrowTrans->SetEulerAngles({0, 0, isShowUp ? 0.0f : 180.0f});
  UpdateView();
}

void PanelFlatChat::OnClick() { ChatManager::Instance()->PopChatPanel(); }

}  // namespace kx
