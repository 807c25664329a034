/*
 * Queues what ChatManager announces for the current channel and shows it message by message. The
 * callbacks only fill the queue and set the red point, while the frame step takes the next message
 * when the shown one has had its time. A change of channel empties the queue and starts from the
 * latest message kept there.
 */
#include "chat/strips/PanelBattleFlatChat.hpp"

#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "tech/casting/PolicyCaster.hpp"

namespace kx {

COMPONENT(PanelBattleFlatChat) {
  Bind<&Self::_heightOfBar, &Self::_redPoint, &Self::_hint, &Self::_firstMsg, &Self::OnClick>(type);
}

// Listens before it resets the channel, so that changes announced by the reset arrive too. The
// last call sets the first state in either case.
void PanelBattleFlatChat::Start() {
  ChatManager& chat = *ChatManager::Instance();
  chat.onHasNewChanged.Add(this, &Self::OnHasNewChanged);
  chat.onCurChannelChanged.Add(this, &Self::OnCurChannelChanged);
  chat.onReceiveMsg.Add(this, &Self::OnReceiveMsg);
  chat.ResetChannel(true, true);
  OnCurChannelChanged(chat.CurChannelID());
}

void PanelBattleFlatChat::OnCurChannelChanged(int64_t channelId) {
  const ChatMessage latest = ChatManager::Instance()->Kept().GetLatestMsg(channelId);
  _messageBeans.clear();
  // The latest message is shown at once, so it and all older ones count as done and aren't queued
  // when a whole list is announced.
  _lastMsgTime = latest ? latest->createTime : 0;
  ShowMsg(latest);
  OnHasNewChanged(channelId, false);
}

void PanelBattleFlatChat::OnReceiveMsg(int64_t channelId, const ChatMessages& list) {
  if (channelId != ChatManager::Instance()->CurChannelID()) return;
  for (const ChatMessage& message : list) {
    if (message->createTime <= _lastMsgTime) continue;
    // A full queue gives up its oldest message, so the ticker stays close to the present in a busy
    // channel.
    if (_messageBeans.size() == MOST_QUEUED) _messageBeans.pop_front();
    _messageBeans.push_back(message);
    _lastMsgTime = message->createTime;
  }
}

void PanelBattleFlatChat::OnHasNewChanged(int64_t, bool) {
  _redPoint->SetActive(ChatManager::Instance()->ChannelHasNew());
}

void PanelBattleFlatChat::Frame() {
  // The corner is the command bar's for as long as that has something to offer, or a policy waits for its target.
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  const bool isTaken = (pick && pick->_id) || CommandManager::Instance()->RunningCommandId() > 0;
  MoveTo(isTaken || PolicyCaster::IsAwaitingTarget() ? _heightOfBar : 0);

  _curMsgShowTime += World::Current().FrameTime();
  if (_curMsgShowTime < SHOW_SECONDS || _messageBeans.empty()) return;
  ShowMsg(_messageBeans.front());
  _messageBeans.pop_front();
}

void PanelBattleFlatChat::MoveTo(float height) {
  const Vec3 place = GetObject().Position();
  if (place.y == height) return;
  GetObject().SetPosition({place.x, height, place.z});
}

void PanelBattleFlatChat::ShowMsg(const ChatMessage& msg) {
  // With nothing to show, the time counts as already spent, and the next message appears without
  // waiting a second.
  _curMsgShowTime = msg ? 0 : SHOW_SECONDS;
  _hint->SetActive(!msg);
  _firstMsg->GetObject().SetActive(msg != nullptr);
  _firstMsg->RefreshMsg(msg, false);
}

void PanelBattleFlatChat::OnClick() { ChatManager::Instance()->PopChatPanel(); }

}  // namespace kx
