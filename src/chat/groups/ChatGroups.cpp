/*
 * Keeps groups alike on their members' clients by sending commands and obeying those that come.
 * What the player does changes the group among the chat manager's channels first, then goes out as
 * commands and mostly also as a readable notice. Incoming commands, with those from a room's
 * history, wait in one queue and are obeyed in batches once the profile is known and a pause has
 * come. The profile and the device's file together rebuild the groups, and both are rewritten as
 * groups change.
 */
#include "chat/groups/ChatGroups.hpp"

#include "base/clock.hpp"
#include "base/format.hpp"
#include "chat/ChatManager.hpp"
#include "engine/data/storage.hpp"
#include "friends/FriendsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr double QUIET_SECONDS = 3;    ///< before commands are obeyed
constexpr size_t MOST_COMMANDS = 200;  ///< so many wait for no pause
constexpr size_t MOST_MEMBERS = 200;   ///< that announcements can bring a group to
constexpr int64_t EVERYBODY = -1;      ///< the target of a command that is about no single role
constexpr const char* INVITED = "Chat_Join_Channel";
constexpr std::string_view ACTS[] = {INVITED, "Chat_Leave_Channel", "Chat_Kick", "Chat_Change_Channel_Name"};

ChatManager& TheChat() { return *ChatManager::Instance(); }
int64_t Me() { return ChatManager::RoleId(); }
std::string GroupsFile() { return std::to_string(Me()) + "_chatData.dat"; }

int64_t NewGroupId() {
  const auto ticks = static_cast<uint64_t>(Clock::UtcNow());
  // Widened to 64 bits before `abs`, because -2147483648 has no positive counterpart in 32 bits.
  // Here it becomes 2147483648, which the mask turns into 0, so what is added to GROUP_CHANNEL_ID
  // lies between 0 and 2147483647.
  const int64_t hash = static_cast<int32_t>(ticks ^ ticks >> 32);
  return GROUP_CHANNEL_ID + (std::abs(hash) & std::numeric_limits<int32_t>::max());
}

// `receiver` is where the message goes: a role's id on the private way, the group's id on the way
// through the room. `target` is the role that the command is about; it travels as `toRoleId`, and
// the reader compares it with his own id.
void SendCommand(const ChatCmdMessage& command, int64_t receiver, int64_t target, int64_t time) {
  const RecvMessageBean carrier{.fromRoleId = Me(),
                                .fromName = ChatManager::RoleName(),
                                .toRoleId = target,
                                .message = command.ToJson(),
                                .createTime = time,
                                .msgType = ChatContentType::Command};
  TheChat().SendChatMessage(std::make_shared<RecvMessageBean>(carrier), receiver, command.channelType);
}

std::vector<LocalChatData> ReadGroupsFile() {
  try {
    if (GetFiles().Has(GroupsFile())) return LocalChatData::FromJson(GetFiles().Read(GroupsFile()));
  } catch (const FileError& error) {
    Log::Warning("{}", error.what());
  }
  return {};
}

}  // namespace

COMPONENT(ChatGroups) {}

void ChatGroups::Wake() {
  TheChat().Service().OnProfile.Add(this, &Self::OnProfile);
  TheChat().Service().OnLeaveRoom.Add(this, &Self::OnLeaveRoom);
}

// Without a profile, commands are queued but not obeyed and UpdateUserInfo sends nothing, until
// OnProfile has run again.
void ChatGroups::Reset() {
  _userInfo.reset();
  _cmdMsgs.clear();
}

// The pointer leads to the chat manager's own channel, so callers change the group in place. It is
// null for a channel that is no group, even if that channel exists.
ChannelInfoBean* ChatGroups::FindGroup(int64_t groupId) {
  return IsGroupId(groupId) ? TheChat().FindChannel(groupId) : nullptr;
}

std::vector<ChannelInfoBean> ChatGroups::AllGroups() {
  std::vector<ChannelInfoBean> groups;
  for (const auto& [id, channel] : TheChat().Channels()) {
    if (IsGroupId(id)) groups.push_back(channel);
  }
  return groups;
}

bool ChatGroups::IsMaxChannel() {
  return std::ranges::count_if(TheChat().Channels(), [](const auto& entry) {
           return IsGroupId(entry.first) || entry.second.chanelType == ChatChannel::CHAT_CHANNEL_PRIVATE;
         }) >= MAX_GOURP_CHANNEL;
}

// What the player does.

void ChatGroups::CreateGroup(const std::string& name) {
  if (IsMaxChannel()) return UIManager::ShowErrorMessage(Localization::Get("Chat_Channel_Tip"));
  const int64_t id = NewGroupId();
  TheChat().JoinChatRoomByID(id);
  TheChat().AddChannel({.channelId = id,
                        .channelName = name,
                        .chanelType = ChatChannel::CHAT_CHANNEL_SMALL_GROUP,
                        .orderId = ChatManager::GetNowTimeMilliseconds(),
                        .members = {Me()},
                        .manageID = Me()});
  TheChat().SetCurChannelID(id);
  SaveLocalChannelMembers();
}

void ChatGroups::UpdateGroupName(const std::string& name) {
  ChannelInfoBean* group = FindGroup(TheChat().CurChannelID());
  if (!group) return;
  group->channelName = name;
  for (const int64_t member : group->members)
    GroupMemberNotify(*group, ChatCmdType::ChangeRoomName, {}, member, member);
  // Has to follow the change of name, since it also sends the profile, which lists the groups by
  // name.
  GroupNotify(group->channelId, "Chat_Change_Channel_Name", name);
  Announce(group->channelId);
}

void ChatGroups::Invite(int64_t groupId, int64_t roleId, const std::string& roleName) {
  ChannelInfoBean* group = FindGroup(groupId);
  if (!group || group->Has(roleId)) return;
  // The file isn't written here and the other members get no command. Both are left to the next
  // Announce, which the invite panel calls once when it closes.
  group->members.push_back(roleId);
  GroupMemberNotify(*group, ChatCmdType::Invite, {Me(), roleId}, roleId, roleId);
  GroupNotify(groupId, INVITED, roleName);
}

void ChatGroups::Kick(int64_t groupId, int64_t roleId, const std::string& roleName) {
  ChannelInfoBean* group = FindGroup(groupId);
  if (!group || !group->Has(roleId)) return;
  // He is taken out before the loop, so he gets his command separately after it. On his client he
  // is the target and leaves the group; on the others' the single listed member is removed.
  std::erase(group->members, roleId);
  for (const int64_t member : group->members)
    GroupMemberNotify(*group, ChatCmdType::KickMember, {roleId}, member, roleId);
  GroupMemberNotify(*group, ChatCmdType::KickMember, {roleId}, roleId, roleId);
  GroupNotify(groupId, "Chat_Kick", roleName);
  Announce(groupId);
}

void ChatGroups::Leave(int64_t groupId) {
  ChannelInfoBean* group = FindGroup(groupId);
  if (!group) return;
  // The player must be off the list before Announce sends it: a list without its sender tells
  // later readers of the history that he has gone. LeaveChannel comes last, because the steps
  // before it still need the group.
  std::erase(group->members, Me());
  for (const int64_t member : group->members) GroupMemberNotify(*group, ChatCmdType::Leave, {Me()}, member, Me());
  // Also to those whom he doesn't know of.
  ChatCmdMessage farewell{ChatCmdType::Leave, ChatChannel::CHAT_CHANNEL_SMALL_GROUP, *group};
  farewell.info.members = {Me()};
  SendCommand(farewell, groupId, Me(), ChatManager::GetNowTimeMilliseconds());
  GroupNotify(groupId, "Chat_Leave_Channel");
  Announce(groupId);
  TheChat().LeaveChannel(groupId);
}

void ChatGroups::Dissolve(int64_t groupId) {
  const ChannelInfoBean* group = FindGroup(groupId);
  if (!group) return;
  for (const int64_t member : group->members) GroupMemberNotify(*group, ChatCmdType::Delete, {Me()}, member, EVERYBODY);
  TheChat().LeaveChannel(groupId);
}

// Commands that go out.

void ChatGroups::GroupMemberNotify(const ChannelInfoBean& group, ChatCmdType type, std::vector<int64_t> members,
                                   int64_t receiver, int64_t target) {
  if (receiver == Me()) return;
  ChatCmdMessage command{type, ChatChannel::CHAT_CHANNEL_PRIVATE, group};
  command.info.members = std::move(members);
  SendCommand(command, receiver, target, ChatManager::GetNowTimeMilliseconds());
}

std::string ChatGroups::DescribeAct(std::string_view act, const std::string& member) {
  const std::string_view key = act.substr(0, act.find(' '));
  if (std::ranges::count(ACTS, key) == 0) return {};
  // `Chat_Kick Ann Lee` has a key of 9 characters, so the object starts at 10 and is `Ann Lee`,
  // its space included. A bare `Chat_Leave_Channel` has 18 characters; `min` holds the start at
  // 18, as `substr` would throw at 19.
  const std::string object(act.substr(std::min(act.size(), key.size() + 1)));
  const std::string text = Localization::Get(std::string(key));
  return key == INVITED ? Format(text, object, member) : Format(text, member, object);
}

/// The text is in the writer's language. Clients that can put it into their reader's take what `toName` says.
void ChatGroups::GroupNotify(int64_t groupId, const std::string& key, const std::string& object) {
  const std::string act = key + " " + object;
  const RecvMessageBean notice{.toName = act,
                               .message = DescribeAct(act, ChatManager::RoleName()),
                               .createTime = ChatManager::GetNowTimeMilliseconds(),
                               .msgType = ChatContentType::Normal};
  TheChat().AddSendData(groupId, std::make_shared<RecvMessageBean>(notice), false);
  UpdateUserInfo();
}

void ChatGroups::Announce(int64_t groupId) {
  const ChannelInfoBean* group = FindGroup(groupId);
  if (!group) return;
  ChatCmdMessage command{ChatCmdType::UpdateInfo, ChatChannel::CHAT_CHANNEL_SMALL_GROUP, *group};
  const int64_t now = ChatManager::GetNowTimeMilliseconds();  // the same for all its pieces
  const std::span<const int64_t> members = group->members;
  // 60 members go out as 25, 25 and 10. For an empty list nothing is sent, but the file is still
  // brought up to date.
  for (size_t first = 0; first < members.size(); first += MAX_SEND_MEMBER) {
    const auto piece = members.subspan(first, std::min(MAX_SEND_MEMBER, members.size() - first));
    command.info.members.assign(piece.begin(), piece.end());
    SendCommand(command, groupId, EVERYBODY, now);
  }
  SaveLocalChannelMembers();
}

void ChatGroups::AnnounceWhenDue(int64_t groupId) {
  constexpr size_t LONG_TALK = 50;
  constexpr int64_t LONG_SILENCE = 259'200;  // milliseconds
  const ChatMessages& said = TheChat().Kept().GetCurMessageList(groupId);
  if (said.empty()) return;
  const int64_t silence = ChatManager::GetNowTimeMilliseconds() - said.back()->createTime;
  if (said.size() > LONG_TALK || silence > LONG_SILENCE) Announce(groupId);
}

void ChatGroups::TurnAway(const ChannelInfoBean& group, int64_t roleId, int64_t time) {
  // In milliseconds, either way: a sender's clock may run a little ahead of this one. Messages
  // older than that, as a history may hold, turn nobody away.
  constexpr int64_t JUST_NOW = 10'000;
  if (group.manageID != Me() || std::abs(ChatManager::GetNowTimeMilliseconds() - time) > JUST_NOW) return;
  GroupMemberNotify(group, ChatCmdType::KickMember, group.members, roleId, roleId);
}

// Commands that come in.

void ChatGroups::AddCmdMessage(const RecvMessageBean& bean) {
  std::optional<ChatCmdMessage> command = ChatCmdMessage::FromJson(bean.message.Stored());
  if (!command) return Log::Info("A group command of {} is unreadable", bean.fromRoleId);
  const ChatCmdType type = command->type;
  const bool isEnd = type == ChatCmdType::Delete ||
                     ((type == ChatCmdType::KickMember || type == ChatCmdType::Leave) && bean.toRoleId == Me());
  // A later command can overtake waiting ones of the same sender to this player about the same
  // group. An invitation that is followed by a kick within the pause is dropped, and of two new
  // names the last remains. Other kinds stay side by side.
  std::erase_if(_cmdMsgs, [&](const Pending& earlier) {
    if (earlier.sender != bean.fromRoleId || earlier.target != Me()) return false;
    if (earlier.command.info.channelId != command->info.channelId) return false;
    return isEnd ? earlier.command.type == ChatCmdType::Invite
                 : type == ChatCmdType::ChangeRoomName && earlier.command.type == type;
  });
  Queue({std::move(*command), bean.fromRoleId, bean.toRoleId});
}

/// Announcements only ever add members, so old ones would bring back those who have gone since. What counts is the
/// manager's last one, without those who announced later that the group goes on without them.
void ChatGroups::AddPastCmdMessage(const RecvMessageBean& bean) {
  std::optional<ChatCmdMessage> command = ChatCmdMessage::FromJson(bean.message.Stored());
  if (!command || command->type != ChatCmdType::UpdateInfo) return;
  const auto isOfGroup = [&](const Pending& earlier) {
    return earlier.pastTime && earlier.command.info.channelId == command->info.channelId;
  };
  if (command->info.manageID == bean.fromRoleId) {
    // Pieces of one announcement share their time and must stay together. If two pieces of time
    // 100 are queued, the first of time 200 removes both, and the second of time 200 then joins
    // it.
    std::erase_if(_cmdMsgs, [&](const Pending& earlier) {
      return isOfGroup(earlier) && earlier.sender == bean.fromRoleId && earlier.pastTime != bean.createTime;
    });
    Queue({std::move(*command), bean.fromRoleId, EVERYBODY, bean.createTime});
  } else if (!command->info.Has(bean.fromRoleId)) {
    for (Pending& earlier : _cmdMsgs) {
      if (isOfGroup(earlier)) std::erase(earlier.command.info.members, bean.fromRoleId);
    }
  }
}

void ChatGroups::Queue(Pending pending) {
  // A full queue is worked off at once, without the pause. Before the profile is known that can't
  // be done, and the new command is dropped so that the queue doesn't grow further.
  if (_cmdMsgs.size() >= MOST_COMMANDS) HandleCmdMessage();
  if (_cmdMsgs.size() < MOST_COMMANDS) _cmdMsgs.push_back(std::move(pending));
  _setCmdTime = World::Current().GameTime();
}

void ChatGroups::HandleCmdMessage() {
  const double now = World::Current().GameTime();
  const bool isDue = now - _setCmdTime >= QUIET_SECONDS || _cmdMsgs.size() >= MOST_COMMANDS;
  // Before the profile has come, the groups it lists may not be among the channels yet, and
  // commands about them would be passed over as being about unknown groups.
  if (_cmdMsgs.empty() || !_userInfo || !isDue) return;
  _setCmdTime = now;
  // Who has gone in this batch. If A leaves and a list that B sent with A still in it comes next,
  // A isn't added again. The next batch starts with an empty set.
  Departures departed;
  // The queue is emptied first, so whatever is queued while these are obeyed waits for the next
  // round and can't disturb the loop.
  for (const Pending& pending : std::exchange(_cmdMsgs, {})) {
    if (ChannelInfoBean* group = FindGroup(pending.command.info.channelId)) {
      Obey(pending, *group, departed);
    } else if (pending.command.type == ChatCmdType::Invite) {
      Accept(pending);
    }
  }
  TheChat().ResetTabs();
  SaveLocalChannelMembers();
}

void ChatGroups::Accept(const Pending& invitation) {
  ChannelInfoBean group = invitation.command.info;
  if (invitation.target != Me() || group.manageID != invitation.sender) return;
  if (FriendsManager::IsInBlack(invitation.sender) || IsMaxChannel()) return;
  const int64_t id = group.channelId;
  group.orderId = std::min(group.orderId, ChatManager::GetNowTimeMilliseconds());  // never above the fixed tabs
  // Just the two that the invitation vouches for. Other members are added by later announcements.
  group.members = {invitation.sender, Me()};
  TheChat().JoinChatRoomByID(id);
  TheChat().AddChannel(group);
  TheChat().OfferChannel(id);
}

void ChatGroups::Obey(const Pending& pending, ChannelInfoBean& group, Departures& departed) {
  const auto& [type, way, info] = pending.command;
  const auto remove = [&](int64_t roleId) {
    std::erase(group.members, roleId);
    departed.emplace(group.channelId, roleId);
  };
  // This needs no manager, because the one removed is the sender himself, whatever members the
  // command lists.
  if (type == ChatCmdType::Leave) return remove(pending.sender);

  // On a device that never knew the group, its manager is who first says so.
  const bool isNews = type == ChatCmdType::UpdateInfo || type == ChatCmdType::Invite;
  if (isNews && group.manageID == 0 && info.manageID == pending.sender) group.manageID = pending.sender;
  const bool isOfManager = pending.sender == group.manageID;
  // Ordinary members may pass on their lists too, which helps while the manager is away. On the
  // manager's own client his list stands, and theirs are ignored.
  if (isNews && (isOfManager || (group.Has(pending.sender) && group.manageID != Me()))) {
    for (const int64_t member : info.members) {
      const bool isMissing = !group.Has(member) && !departed.contains({group.channelId, member});
      if (isMissing && group.members.size() < MOST_MEMBERS) group.members.push_back(member);
    }
  }
  if (!isOfManager) return;
  if (type == ChatCmdType::ChangeRoomName) {
    group.channelName = info.channelName;
    UpdateUserInfo();
  } else if (type == ChatCmdType::Delete || (type == ChatCmdType::KickMember && pending.target == Me())) {
    TheChat().LeaveChannel(group.channelId);
  } else if (type == ChatCmdType::KickMember && info.members.size() == 1) {
    remove(info.members.front());
  }
}

// What outlasts the client.

void ChatGroups::OnProfile(const messaging::Profile& profile) {
  _userInfo = profile;
  const std::vector<LocalChatData> stored = ReadGroupsFile();
  for (ChannelInfoBean& group : GetChannelListByString(profile.extra.Stored())) {
    // The profile gives ids and names, the file members and managers. For a group that the file
    // lacks, the player stands alone with manager 0, which Obey replaces when the manager first
    // makes himself known.
    const auto known = std::ranges::find(stored, group.channelId, &LocalChatData::channelId);
    group.orderId = ChatManager::GetNowTimeMilliseconds();
    group.members = known == stored.end() ? std::vector{Me()} : known->members;
    group.manageID = known == stored.end() ? 0 : known->managerId;
    TheChat().AddChannel(group);
  }
  // Also those that were made or entered while the connection was down.
  for (const ChannelInfoBean& group : AllGroups()) TheChat().JoinChatRoomByID(group.channelId);
}

void ChatGroups::OnJoinRoom(ChannelInfoBean& group) {
  // A group that the profile already lists is only being entered again, so nothing is announced.
  // The check has to come before UpdateUserInfo, which puts the group on that list.
  if (!CheckIsNewGroup(group.channelId)) return;
  if (group.manageID == Me()) {
    TheChat().BeginHistory(group);
  } else {
    Announce(group.channelId);
  }
  UpdateUserInfo();
}

void ChatGroups::OnLeaveRoom(const messaging::Left& left) {
  if (IsGroupId(left.room)) UpdateUserInfo();
}

void ChatGroups::UpdateUserInfo() {
  // Sent before the service has told its profile, the list would lack the groups not yet read from
  // there and replace the stored one.
  if (!_userInfo) return;
  _userInfo = {ChatManager::RoleName(), WriteChannelList(AllGroups())};
  TheChat().Service().Send(*_userInfo);
}

bool ChatGroups::CheckIsNewGroup(int64_t id) const {
  if (!_userInfo) return true;
  return std::ranges::count(GetChannelListByString(_userInfo->extra.Stored()), id, &ChannelInfoBean::channelId) == 0;
}

void ChatGroups::SaveLocalChannelMembers() {
  std::vector<LocalChatData> stored;
  for (const ChannelInfoBean& group : AllGroups()) {
    if (!group.members.empty()) stored.push_back({group.channelId, group.members, group.manageID});
  }
  const std::string json = LocalChatData::ToJson(stored);
  // Both sides are written by ToJson, so the file's own layout doesn't count, and an unchanged
  // state costs no write.
  if (json != LocalChatData::ToJson(ReadGroupsFile())) GetFiles().Write(GroupsFile(), json);
}

}  // namespace kx
