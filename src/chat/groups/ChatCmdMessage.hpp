#pragma once

#include <optional>

#include "chat/ChatChannel.hpp"

namespace kx {

enum class ChatCmdType : int32_t { Invite, Leave, ChangeRoomName, KickMember, Delete, UpdateInfo, UpdateInfoEnd };

/// What the members' clients tell each other to keep a group in step. It travels as JSON, in a message of the kind
/// `Command`.
struct ChatCmdMessage {
  ChatCmdType type = ChatCmdType::Invite;
  ChatChannel channelType = ChatChannel::CHAT_CHANNEL_SMALL_GROUP;  ///< its way: privately, or through the group's room
  ChannelInfoBean info;  ///< the group as the sender sees it, perhaps with only the members that this is about

  std::string ToJson() const;
  /// None for a text that is no command about a group.
  static std::optional<ChatCmdMessage> FromJson(std::string_view text);
};

/// What a device remembers of a group. Its name is kept by the messaging service.
struct LocalChatData {
  int64_t channelId = 0;
  std::vector<int64_t> members;
  int64_t managerId = 0;

  static std::string ToJson(const std::vector<LocalChatData>& groups);
  /// What can't be read is left out.
  static std::vector<LocalChatData> FromJson(std::string_view text);
};

/// The groups as the role's profile lists them: id, name, id, name…
std::string WriteChannelList(const std::vector<ChannelInfoBean>& groups);
/// With their ids and names alone, as far as the list can be read.
std::vector<ChannelInfoBean> GetChannelListByString(std::string_view data);

}  // namespace kx
