/*
 * Gathers two kinds of bans and answers whether the player may speak. The lobby's mute is asked
 * for when a reminder says so, replaces the one before, and starts a task that asks again when its
 * time is up. The messaging service's list is fetched anew at intervals and arrives through
 * OnForbidden.
 */
#include "chat/service/ChatMutes.hpp"

#include "base/clock.hpp"
#include "chat/ChatManager.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(ChatMutes) {}

void ChatMutes::Wake() {
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<MuteRep>(this, &Self::OnLobbySelectDisableChatRep);
  ChatManager::Instance()->Service().OnForbidden.Add(this, &Self::OnForbidden);
}

bool ChatMutes::IsMuted(ChatChannel kind) const {
  // End in the list stands for all kinds of channels.
  return std::ranges::any_of(_muteChannel,
                             [&](ChatChannel muted) { return muted == kind || muted == ChatChannel::End; });
}

bool ChatMutes::CheckIsForbidden(int64_t channelId) const {
  return std::ranges::any_of(_forbiddenSpeakList, [&](const messaging::Ban& ban) {
    // The service names a channel by its id as text; an entry containing "all" bans the player
    // from each channel.
    return ban.channel == std::to_string(channelId) || ban.channel.Stored().find("all") != std::string::npos;
  });
}

// The lobby.

void ChatMutes::RequestSelectDisableChat() { Tell<lobby::protocol::role::LobbySelectDisableChatReq>({}); }

void ChatMutes::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply) {
  using lobby::protocol::common::RemindKey;
  const bool isOurs = reply.sessionId == GameLobbyManager::SessionId && reply.sessionId != "sessionError";
  if (isOurs && RemindKey::IsOn(reply.remindMap, RemindKey::ChatMute)) RequestSelectDisableChat();
}

void ChatMutes::OnLobbySelectDisableChatRep(const MuteRep::Data& reply) {
  constexpr int32_t PUBLIC = 1, ALL = 2;
  _muteChannel.clear();
  // The former wait has to stop, or its end would lift the mute that this reply sets.
  _mute.Stop();
  if (reply.disableChatTime <= 0) return;
  if (reply.disableChatType == ALL) _muteChannel = {ChatChannel::End};
  if (reply.disableChatType == PUBLIC)
    _muteChannel = {ChatChannel::CHAT_CHANNEL_LOBBY, ChatChannel::CHAT_CHANNEL_BATTLE};
  // At least a second, or during the last one the lobby would be asked as fast as it answers.
  _mute = Run(ClearMuteChannel(static_cast<double>(std::max<int64_t>(reply.disableChatTime / 1000, 1))));
}

/// Real seconds: a mute doesn't wait for a machine that sleeps.
Task ChatMutes::ClearMuteChannel(double seconds) {
  const double end = Clock::RealTime() + seconds;
  co_await Until([end] { return Clock::RealTime() >= end; });
  RequestSelectDisableChat();
  _muteChannel.clear();
}

// The messaging service.

void ChatMutes::WatchForbidden() {
  constexpr float PERIOD = 300;
  // This runs at each successful sign-in, so without the cancelling the repeated calls would pile
  // up.
  CancelCalls(&Self::ReuquestForbiddenInfo);
  CallEvery(&Self::ReuquestForbiddenInfo, 0, PERIOD);
}

void ChatMutes::ReuquestForbiddenInfo() {
  _forbiddenSpeakList = {};
  ChatManager::Instance()->Service().Send(messaging::AskForbidden{});
}

}  // namespace kx
