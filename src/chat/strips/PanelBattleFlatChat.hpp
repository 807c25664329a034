#pragma once

#include <deque>

#include "chat/strips/PanelBattleFlatChat_Msg.hpp"

namespace kx {

/// The chat's ticker on the battlefield: the latest messages of the current channel, one a second. It stands in the
/// corner, or above the command bar. A tap opens the chat.
class PanelBattleFlatChat : public Component {
  COMPONENT_CLASS(PanelBattleFlatChat);

 private:
  static constexpr float SHOW_SECONDS = 1;
  static constexpr size_t MOST_QUEUED = 3;

  void Start() override;
  void Frame() override;
  void OnCurChannelChanged(int64_t channelId);
  void OnReceiveMsg(int64_t channelId, const ChatMessages& list);
  void OnHasNewChanged(int64_t, bool);
  void MoveTo(float height);
  void ShowMsg(const ChatMessage& msg);
  void OnClick();

  float _heightOfBar = 0;
  Ref<Object> _redPoint, _hint;
  Ref<PanelBattleFlatChat_Msg> _firstMsg;
  std::deque<ChatMessage> _messageBeans;  ///< still to be shown
  float _curMsgShowTime = 0;
  int64_t _lastMsgTime = 0;  ///< of the latest one that was queued
};

}  // namespace kx
