#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "protocol/common.hpp"
#include "protocol/messaging.hpp"

namespace kx {

enum class ChatChannel : int32_t {
  CHAT_CHANNEL_LOBBY,   ///< all players
  CHAT_CHANNEL_BATTLE,  ///< those of a battle
  CHAT_CHANNEL_GANG,    ///< the alliance of the lobby
  CHAT_CHANNEL_GANG2,   ///< that of the battle
  CHAT_CHANNEL_PRIVATE,
  CHAT_CHANNEL_SMALL_GROUP,
  CHAT_CHANNEL_ROOM,  ///< those who gather for a battle
  End                 ///< no channel; among mutes all of them
};

// A private channel has the other role's id, that of an alliance the alliance's.
constexpr int64_t LOBBY_CHANNEL_ID = protocol::messaging::WORLD_ROOM;
constexpr int64_t GANG_CHANNEL_ID = int64_t(1) << 61, GANG2_CHANNEL_ID = int64_t(1) << 60;  ///< while there is none
constexpr int64_t BATTLE_CHANNEL_ID = protocol::messaging::BATTLE_ROOMS;  ///< plus the running battle's id
constexpr int64_t ROOM_CHANNEL_ID = protocol::messaging::LOBBY_ROOMS;     ///< plus the room's id
constexpr int64_t GROUP_CHANNEL_ID = protocol::messaging::GROUP_ROOMS;    ///< plus a number of 31 bits

constexpr bool IsGroupId(int64_t id) { return protocol::messaging::IsAmong(GROUP_CHANNEL_ID, id); }

/// A channel that the player can write to. Group commands carry it with these names.
struct ChannelInfoBean {
  int64_t channelId = 0;
  std::string channelName = {};
  ChatChannel chanelType = ChatChannel::CHAT_CHANNEL_LOBBY;
  int64_t orderId = 0;                ///< of its tab, larger first
  std::vector<int64_t> members = {};  ///< of a group
  int32_t unReadNum = 0;              ///< always 0
  int64_t manageID = 0;               ///< of a group; 0 while it is not known
  bool isLoadHistory = false;         ///< its history has been asked for

  bool Has(int64_t roleId) const { return std::find(members.begin(), members.end(), roleId) != members.end(); }
  /// As its tab shows it.
  std::string GetTitle() const;
};

/// What a text says of a channel.
struct ChannelDescriptor {
  ChatChannel kind = ChatChannel::End;
  std::string channelName = {};
  int64_t managerId = 0;

  bool operator==(const ChannelDescriptor&) const = default;
};

/// Reads "…#KIND#title#manager", or a word for the kind with a number after it, such as "Battle7".
ChannelDescriptor GetChatChannelByName(std::string_view name);

/// The `msgType` of a message.
struct ChatContentType {
  static constexpr int32_t Normal = 1, Position = 2, System = 3, Command = 4;
};

/// In the chat, the `fromCampId` of a message tells whether the service has taken it.
struct SendState {
  static constexpr int32_t Confirmed = 0, Sending = 1;
};

using protocol::common::RecvMessageBean;
/// Shared between the service and the rows that show it, so that they see its confirmation.
using ChatMessage = std::shared_ptr<RecvMessageBean>;
using ChatMessages = std::vector<ChatMessage>;

}  // namespace kx
