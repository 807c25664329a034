#include "chat/service/ChatLog.hpp"

#include <algorithm>

namespace kx {
namespace {

int64_t TimeOfMessage(const ChatMessage& message) { return message->createTime; }

}  // namespace

const ChatMessages& ChatLog::GetCurMessageList(int64_t channelId) const {
  static const ChatMessages none;
  const auto found = _channels.find(channelId);
  return found == _channels.end() ? none : found->second.messages;
}

ChatMessage ChatLog::GetLatestMsg(int64_t channelId) const {
  const ChatMessages& messages = GetCurMessageList(channelId);
  return messages.empty() ? nullptr : messages.back();
}

bool ChatLog::Add(int64_t channelId, const ChatMessage& message) {
  ChatMessages& messages = _channels[channelId].messages;
  messages.insert(std::ranges::upper_bound(messages, message->createTime, {}, TimeOfMessage), message);
  if (messages.size() <= MOST_KEPT) return true;
  messages.erase(messages.begin(), messages.end() - KEPT_AFTER_CUT);
  return std::ranges::find(messages, message) != messages.end();
}

bool ChatLog::Merge(int64_t channelId, const ChatMessage& message) {
  const ChatMessages& messages = GetCurMessageList(channelId);
  for (const ChatMessage& kept : std::ranges::equal_range(messages, message->createTime, {}, TimeOfMessage)) {
    if (kept->fromRoleId != message->fromRoleId || kept->message != message->message) continue;
    kept->fromCampId = SendState::Confirmed;
    return false;
  }
  return Add(channelId, message);
}

void ChatLog::UpdateMessageTimestamp(int64_t channelId, int64_t time) {
  int64_t& newest = _channels[channelId].newest;
  newest = std::max(newest, time);
}

bool ChatLog::IsNews(int64_t channelId, int64_t time) const {
  const auto found = _channels.find(channelId);
  return found == _channels.end() || time > found->second.newest;
}

}  // namespace kx
