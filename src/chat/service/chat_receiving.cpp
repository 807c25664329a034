// What the messaging service delivers: messages, histories, and the marks of what is unread.

#include "app/GameUtils.hpp"
#include "base/utf.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "friends/FriendsManager.hpp"
#include "net/wire.hpp"

namespace kx {
namespace {

constexpr size_t LONGEST_TEXT = 1024;  ///< units; dotted faces and tags make the longest input no longer
/// Milliseconds that a sender's clock may be ahead. Until the time that a message claims, nothing after it counts as
/// news, for the unread marks and the ticker.
constexpr int64_t CLOCK_SLACK = 2000;

/// A group's notices are written by its members' clients. One that says nothing known, and doesn't begin with its
/// writer's name, gets it, so that it can't pass for a notice of the game.
std::string SignedNotice(const RecvMessageBean& notice, const std::string& writer) {
  const std::string& text = notice.message.Stored();
  const std::string act = ChatGroups::DescribeAct(notice.toName.Stored(), writer);
  if (!act.empty()) return act;
  return text.starts_with(writer + " ") ? text : writer + ": " + text;
}

/// The record in a user's message, or none when it is unreadable or claims to be what it can't be. Its sender wrote all
/// of it, so who he is is taken from the service.
ChatMessage HandleNormalSingleMessage(const messaging::Message& message) {
  const auto bean = std::make_shared<RecvMessageBean>();
  try {
    *bean = kxio::Decode<RecvMessageBean>(message.content.Used());
  } catch (const kxio::MarshalException& error) {
    Log::Info("A chat message of {} is unreadable: {}", message.senderId, error.what());
    return {};
  }
  const bool isGroupNotice = bean->fromRoleId == 0 && bean->msgType == ChatContentType::Normal &&
                             message.chatType == messaging::ChatType::Room && IsGroupId(message.recvId);
  const bool isCommand = bean->msgType == ChatContentType::Command;
  const bool isOfPlayers =
      isCommand || bean->msgType == ChatContentType::Normal || bean->msgType == ChatContentType::Position;
  if (!isOfPlayers || (bean->fromRoleId != message.senderId && !isGroupNotice)) return {};

  bean->fromName = isGroupNotice ? Text() : message.senderName;
  bean->fromRoleType = message.isFromMaster;
  bean->fromCampId = SendState::Confirmed;
  const int64_t taken = message.createTime * 1000;
  // The player's own stay as he sent them, to be recognized when a history brings them back.
  if (message.senderId != ChatManager::RoleId()) {
    // Held at the limit and not set back further, so that the messages of a fast clock keep their order.
    bean->createTime = bean->createTime <= 0 ? taken : std::min(bean->createTime, taken + CLOCK_SLACK);
    if (isGroupNotice) bean->message = SignedNotice(*bean, message.senderName.Stored());
  }
  if (!isCommand) bean->message = MessagingService::FilterText(CutUnits(bean->message.Stored(), 0, LONGEST_TEXT)).text;
  return bean;
}

}  // namespace

void ChatManager::HandleMessage(const messaging::Message& message, Origin origin) {
  if (message.senderId == 0) return HandleSystemMessage(message);
  const ChatMessage bean = HandleNormalSingleMessage(message);
  if (!bean) return;
  if (bean->msgType == ChatContentType::Command) {
    if (origin == Origin::Live) _groups->AddCmdMessage(*bean);
    if (origin == Origin::RoomHistory) _groups->AddPastCmdMessage(*bean);
  } else if (message.chatType == messaging::ChatType::Private) {
    HandlePrivateMessage(message, bean);
  } else {
    HandleRoomMessage(message, bean, origin);
  }
}

void ChatManager::HandleSystemMessage(const messaging::Message& message) {
  HandleSynMessage(message.recvId,
                   std::make_shared<RecvMessageBean>(RecvMessageBean{.fromName = "System",
                                                                     .message = kxio::AsText(message.content.Used()),
                                                                     .fromHead = "role_icon_1",
                                                                     .createTime = message.createTime * 1000,
                                                                     .msgType = ChatContentType::Normal,
                                                                     .fromCampId = SendState::Confirmed}));
}

void ChatManager::HandlePrivateMessage(const messaging::Message& message, const ChatMessage& bean) {
  const bool isOwn = message.senderId == RoleId();
  if (isOwn && (bean->toName.IsEmpty() || bean->toRoleId == 0)) return;
  const int64_t other = isOwn ? bean->toRoleId : message.senderId;
  const std::string& name = (isOwn ? bean->toName : bean->fromName).Stored();
  if (FriendsManager::IsInBlack(other)) return;
  if (ChannelInfoBean* channel = FindChannel(other)) {
    channel->channelName = name;
  } else {
    AddChannel({.channelId = other, .channelName = name, .chanelType = ChatChannel::CHAT_CHANNEL_PRIVATE});
  }
  HandleSynMessage(other, bean);
}

void ChatManager::HandleRoomMessage(const messaging::Message& message, const ChatMessage& bean, Origin origin) {
  ChannelInfoBean* channel = FindChannel(message.recvId);
  if (!channel) return;
  if (IsGroupId(channel->channelId) && !channel->Has(message.senderId)) {
    if (origin == Origin::Live) _groups->TurnAway(*channel, message.senderId, message.createTime * 1000);
    if (bean->fromRoleId == 0) return;  // a notice bears no name, so only members may post one
  }
  HandleSynMessage(message.recvId, bean);
}

void ChatManager::HandleSynMessage(int64_t channelId, const ChatMessage& message) {
  if (!_log.Merge(channelId, message)) return;
  onReceiveMsg(channelId, {message});
  if (ChannelInfoBean* channel = FindChannel(channelId)) {
    if (channel->chanelType > ChatChannel::CHAT_CHANNEL_GANG2) {
      channel->orderId = _log.GetLatestMsg(channelId)->createTime;
      ResetTabs();
    }
    if (_log.IsNews(channelId, message->createTime) && message->fromRoleId != RoleId()) SetUnreadMsg(channelId);
  }
  _log.UpdateMessageTimestamp(channelId, message->createTime);
}

void ChatManager::UpdateMsg(int64_t channelId) {
  if (_log.HasHistory(channelId)) onReceiveMsg(channelId, _log.GetCurMessageList(channelId));
}

// Histories. A channel is stamped before its history comes, which therefore is never unread.

void ChatManager::BeginHistory(ChannelInfoBean& channel) {
  channel.isLoadHistory = true;
  _log.UpdateMessageTimestamp(channel.channelId, GetNowTimeMilliseconds());
  _service.Send(messaging::KeepHistory{channel.channelId});
}

void ChatManager::OnJoinRoom(const messaging::Joined& result) {
  if (result.code != messaging::Result::Success) return Log::Info("Chat room {} refused: {}", result.room, result.code);
  ChannelInfoBean* channel = FindChannel(result.room);
  if (!channel) return;
  if (IsGroupId(result.room)) _groups->OnJoinRoom(*channel);
  if (channel->isLoadHistory) return;
  BeginHistory(*channel);
  _service.Send(messaging::AskRoomHistory{result.room, MAX_HISTORY_NUM});
}

void ChatManager::OnRoomHistory(const messaging::RoomHistory& history) {
  if (history.code != messaging::Result::Success) return;
  for (const messaging::Message& message : history.messages) HandleMessage(message, Origin::RoomHistory);
}

void ChatManager::OnContacts(const messaging::Contacts& contacts) {
  for (const int64_t user : contacts.users) {
    _log.UpdateMessageTimestamp(user, GetNowTimeMilliseconds());
    _service.Send(messaging::AskConversation{user, MAX_ALL_HISTORY_NUM});
  }
}

void ChatManager::OnConversation(const messaging::Conversation& conversation) {
  for (const messaging::Message& message : conversation.messages) HandleMessage(message, Origin::Conversation);
  if (ChannelInfoBean* channel = FindChannel(conversation.target)) channel->isLoadHistory = true;
}

// Marks.

void ChatManager::SetUnreadMsg(int64_t channelID) {
  if (channelID != _curChannelId && _hasNewMsg.insert(channelID).second) onHasNewChanged(channelID, true);
}

void ChatManager::SetMsgRead(int64_t channelId) {
  _hasNewMsg.erase(channelId);
  onHasNewChanged(channelId, false);
}

bool ChatManager::ChannelHasNew() const {
  return std::ranges::any_of(_hasNewMsg, [&](int64_t id) {
    return id != _curChannelId && CheckChannelEnable(id) && !(id == LOBBY_CHANNEL_ID && GameUtils::IsInBattle());
  });
}

}  // namespace kx
