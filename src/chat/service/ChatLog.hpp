#pragma once

#include <limits>
#include <map>

#include "chat/ChatChannel.hpp"

namespace kx {

/// The latest messages of each channel, oldest first, and the span of time that has been seen of it.
class ChatLog {
 public:
  /// A channel that grows beyond the first number is cut to the second.
  static constexpr size_t MOST_KEPT = 300, KEPT_AFTER_CUT = 200;

  const ChatMessages& GetCurMessageList(int64_t channelId) const;
  ChatMessage GetLatestMsg(int64_t channelId) const;
  bool HasHistory(int64_t channelId) const { return !GetCurMessageList(channelId).empty(); }

  /// Puts a message in its place. False when it is too old to be kept.
  bool Add(int64_t channelId, const ChatMessage& message);
  /// The same for one that was received. False also when it is there already, perhaps as the player's own, which
  /// counts as confirmed then.
  bool Merge(int64_t channelId, const ChatMessage& message);
  void Remove(int64_t channelId, const ChatMessage& message) { std::erase(_channels[channelId].messages, message); }

  void UpdateMessageTimestamp(int64_t channelId, int64_t time);
  /// Whether it is later than all that has been stamped.
  bool IsNews(int64_t channelId, int64_t time) const;

  void Clear() { _channels.clear(); }

 private:
  struct Channel {
    ChatMessages messages;
    int64_t newest = std::numeric_limits<int64_t>::min();
  };

  std::map<int64_t, Channel> _channels;
};

}  // namespace kx
