#pragma once

#include "app/kx.hpp"
#include "chat/ChatChannel.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

/// Where the player may not speak: the lobby mutes kinds of channels, the messaging service single ones.
class ChatMutes : public Component {
  COMPONENT_CLASS(ChatMutes);

 public:
  bool IsMuted(ChatChannel kind) const;
  bool CheckIsForbidden(int64_t channelId) const;

  void RequestSelectDisableChat();
  /// Asks the messaging service now, and again from time to time.
  void WatchForbidden();

 private:
  using MuteRep = lobby::protocol::role::LobbySelectDisableChatRep;
  using LobbySynPoolRep = lobby::protocol::common::LobbySynPoolRep;

  void Wake() override;
  void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
  void OnLobbySelectDisableChatRep(const MuteRep::Data& reply);
  Task ClearMuteChannel(double seconds);
  void ReuquestForbiddenInfo();
  void OnForbidden(const protocol::messaging::Forbidden& list) { _forbiddenSpeakList = list.bans; }

  std::vector<ChatChannel> _muteChannel;
  Task _mute;  ///< until it ends
  List<protocol::messaging::Ban> _forbiddenSpeakList;
};

}  // namespace kx
