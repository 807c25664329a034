#pragma once

#include <unordered_set>

#include "chat/ChatChannel.hpp"
#include "ui/lists/UIScrollView.hpp"

namespace kx {

class PanelNewChat;

/// The messages of one channel in the chat window. It follows new ones while the player is at the bottom, and holds
/// still while he reads older ones. However many arrive in a frame, it lays out only the rows that he sees.
class PanelChatList : public Component {
  COMPONENT_CLASS(PanelChatList);

 public:
  int64_t CurChannelId() const { return _curChannelId; }
  /// Empties it for another channel.
  void SetCurChannelId(int64_t channelId);
  void RefreshHistory();
  /// Shows all that is kept of its channel anew, from the bottom.
  void ScrollViewToBottom();

  /// Settles a view that is at its bottom there.
  void OnScrollTop();

  // For its rows.
  void OnChannelClick(int64_t channelId) const;
  Ref<PanelNewChat> Window() const;
  bool IsFullScreen() const;
  float RowWidth() const;
  int MaxLines() const { return _justShowOneLine ? 1 : 0; }

 private:
  void Start() override;
  void Late() override;
  void OnReceiveMsg(int64_t channelId, const ChatMessages& newMsgList);
  Rect View() const;
  void Show(const ChatMessages& arrived);

  bool _justShowOneLine = false;
  Ref<UIScrollView> _scrollView;
  Ref<Object> _emptyTip;

  int64_t _curChannelId = -1;
  float _viewHeight = 0;                   ///< for which the rows were placed
  ChatMessages _arrived;                   ///< in this frame
  std::unordered_set<ChatMessage> _known;  ///< shown, or arrived
};

}  // namespace kx
