#pragma once

#include <map>
#include <optional>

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

  /// Whether another message of the list has the same sender and text.
  static bool CheckHasOwnMsg(const ChatMessage& bean, const ChatMessages& list);

  /// Puts a message in its place. False when it is too old to be kept.
  bool Add(int64_t channelId, const ChatMessage& message);
  /// The same for one that was received. False also when it is there already, perhaps as the player's own, which
  /// counts as confirmed then.
  bool Merge(int64_t channelId, const ChatMessage& message);
  void Remove(int64_t channelId, const ChatMessage& message) { std::erase(_channels[channelId].messages, message); }

  void UpdateMessageTimestamp(int64_t channelId, int64_t time);
  /// The largest number for a channel without a stamp.
  int64_t GetMaxMessageTimestamp(int64_t channelId) const;
  /// The smallest number for a channel without a stamp.
  int64_t GetMinMessageTimestamp(int64_t channelId) const;
  /// Whether it is later than all that has been stamped.
  bool IsNews(int64_t channelId, int64_t time) const;

  void Forget(int64_t channelId) { _channels.erase(channelId); }
  void Clear() { _channels.clear(); }

 private:
  struct Span {
    int64_t oldest = 0, newest = 0;
  };
  struct Channel {
    ChatMessages messages;
    std::optional<Span> stamps;
  };

  std::optional<Span> StampsOf(int64_t channelId) const;

  std::map<int64_t, Channel> _channels;
};

}  // namespace kx
