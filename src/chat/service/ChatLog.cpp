/*
 * Keeps each channel's messages sorted by createTime, together with the oldest and newest time
 * stamped for it. Received messages go through Merge, which looks for a twin before it falls back
 * on Add. Both use binary searches, so a stored message's createTime must not change. Stamps are
 * set apart from the messages: adding or cutting messages leaves them as they are.
 */
#include "chat/service/ChatLog.hpp"

#include <algorithm>
#include <limits>

namespace kx {
namespace {

int64_t TimeOfMessage(const ChatMessage& message) { return message->createTime; }

bool SaysTheSame(const ChatMessage& a, const ChatMessage& b) {
  return a->fromRoleId == b->fromRoleId && a->message == b->message;
}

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
  // Among equal times the new message goes last, so they keep their order of arrival.
  messages.insert(std::ranges::upper_bound(messages, message->createTime, {}, TimeOfMessage), message);
  if (messages.size() <= MOST_KEPT) return true;
  // The 301st message triggers the cut: the 101 oldest go and 200 stay. A late message that was
  // just put among those 101 is gone too, which the search below reports as false.
  messages.erase(messages.begin(), messages.end() - KEPT_AFTER_CUT);
  return std::ranges::find(messages, message) != messages.end();
}

bool ChatLog::Merge(int64_t channelId, const ChatMessage& message) {
  const ChatMessages& messages = GetCurMessageList(channelId);
  // Only messages with exactly the same createTime are compared, so the same words sent again
  // later count as a new message.
  for (const ChatMessage& kept : std::ranges::equal_range(messages, message->createTime, {}, TimeOfMessage)) {
    if (!SaysTheSame(kept, message)) continue;
    kept->fromCampId = SendState::Confirmed;
    return false;
  }
  return Add(channelId, message);
}

bool ChatLog::CheckHasOwnMsg(const ChatMessage& bean, const ChatMessages& list) {
  return std::ranges::any_of(list, [&](const ChatMessage& other) { return other != bean && SaysTheSame(other, bean); });
}

// Stamps.

std::optional<ChatLog::Span> ChatLog::StampsOf(int64_t channelId) const {
  const auto found = _channels.find(channelId);
  return found == _channels.end() ? std::nullopt : found->second.stamps;
}

void ChatLog::UpdateMessageTimestamp(int64_t channelId, int64_t time) {
  // The first stamp is both ends of the span; later ones can only widen it.
  const auto [oldest, newest] = StampsOf(channelId).value_or(Span{time, time});
  _channels[channelId].stamps = Span{std::min(oldest, time), std::max(newest, time)};
}

int64_t ChatLog::GetMaxMessageTimestamp(int64_t channelId) const {
  const auto stamps = StampsOf(channelId);
  return stamps ? stamps->newest : std::numeric_limits<int64_t>::max();
}

int64_t ChatLog::GetMinMessageTimestamp(int64_t channelId) const {
  const auto stamps = StampsOf(channelId);
  return stamps ? stamps->oldest : std::numeric_limits<int64_t>::min();
}

bool ChatLog::IsNews(int64_t channelId, int64_t time) const {
  const auto stamps = StampsOf(channelId);
  return !stamps || time > stamps->newest;
}

}  // namespace kx
