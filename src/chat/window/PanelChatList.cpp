/*
 * Keeps the rows of one channel in step with the messages that ChatManager holds. OnReceiveMsg
 * only gathers what is new in `_arrived`; Late adds it through Show, or builds the list anew
 * through ScrollViewToBottom. Until SetCurChannelId has named a channel, Late does nothing.
 */
#include "chat/window/PanelChatList.hpp"

#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "chat/window/PanelNewChat_Msg.hpp"

namespace kx {

COMPONENT(PanelChatList) { Bind<&Self::_justShowOneLine, &Self::_scrollView, &Self::_emptyTip>(type); }

Ref<PanelNewChat> PanelChatList::Window() const { return GetObject().Above<PanelNewChat>(true); }

bool PanelChatList::IsFullScreen() const { return Window()->IsFullScreen(); }

Rect PanelChatList::View() const { return _scrollView->GetObject().Below<Panel>(true)->ClipBox(); }

float PanelChatList::RowWidth() const { return View().width; }

void PanelChatList::Start() {
  ChatManager::Instance()->onReceiveMsg.Add(this, &Self::OnReceiveMsg);
  ChatManager::Instance()->UpdateMsg(_curChannelId);
}

void PanelChatList::SetCurChannelId(int64_t channelId) {
  if (channelId == _curChannelId) return;
  // -1 means that no channel was set yet, so the function that fills a row is given to the list
  // just once.
  if (std::exchange(_curChannelId, channelId) == -1) {
    _scrollView->Init([this](const Any& data, Ref<Object> row) {
      row->Get<PanelNewChat_Msg>()->SetData(data.As<ChatMessage>(), *this);
    });
  }
  RefreshHistory();
}

void PanelChatList::RefreshHistory() {
  // The three are emptied together. A message left in `_known` would be refused when it comes
  // again.
  _scrollView->Clear();
  _arrived.clear();
  _known.clear();
}

void PanelChatList::ScrollViewToBottom() {
  RefreshHistory();
  const ChatMessages& kept = ChatManager::Instance()->Kept().GetCurMessageList(_curChannelId);
  _known.insert(kept.begin(), kept.end());
  _scrollView->AppendList(kept, false);
  _scrollView->ScrollToBottom();
}

void PanelChatList::OnScrollTop() {
  if (_scrollView->IsAtBottom()) _scrollView->ScrollToBottom();
}

void PanelChatList::OnChannelClick(int64_t channelId) const { Window()->SetCurChatChannelId(channelId); }

void PanelChatList::OnReceiveMsg(int64_t channelId, const ChatMessages& newMsgList) {
  if (channelId != _curChannelId) return;
  for (const ChatMessage& message : newMsgList) {
    if (_known.insert(message).second) _arrived.push_back(message);
  }
}

void PanelChatList::Late() {
  if (_curChannelId == -1) return;
  // The buttons of a group or a conversation take their room from the list.
  const bool isResized = std::exchange(_viewHeight, View().height) != View().height;
  // Building anew also brings `_known` down to what is kept, so it can't grow without end. It
  // empties `_arrived` too, so nothing is added twice below.
  if (isResized || _known.size() > 2 * ChatLog::MOST_KEPT) ScrollViewToBottom();
  if (!_arrived.empty()) Show(std::exchange(_arrived, {}));
  _emptyTip->SetActive(_known.empty());
}

void PanelChatList::Show(const ChatMessages& arrived) {
  constexpr int64_t LATE_BUT_LAST = 60'000;  // milliseconds by which a message may be older than the one above it
  const std::vector<Any>& shown = _scrollView->DataList();
  if (shown.empty()) return ScrollViewToBottom();
  const int64_t first = shown.front().As<ChatMessage>()->createTime, last = shown.back().As<ChatMessage>()->createTime;
  ChatMessages top, bottom;
  for (const ChatMessage& message : arrived) {
    // With rows from 100'000 to 500'000, a message of 90'000 goes to the top and one of 450'000 to
    // the bottom, as it is less than a minute late. One of 300'000 belongs in between, and the
    // whole list is built anew.
    if (message->createTime < first) {
      top.push_back(message);
    } else if (message->createTime + LATE_BUT_LAST >= last) {
      bottom.push_back(message);
    } else {
      return ScrollViewToBottom();
    }
  }
  // Asked before the rows are added, since they move the bottom away from the view.
  const bool wasAtBottom = _scrollView->IsAtBottom();
  _scrollView->AppendList(bottom, false);
  _scrollView->InsertList(top);
  if (wasAtBottom) _scrollView->ScrollToBottom();
}

}  // namespace kx
