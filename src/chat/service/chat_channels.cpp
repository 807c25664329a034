// The channels that the player can write to, and which of them is shown.

#include <algorithm>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/enum_name.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "friends/FriendsManager.hpp"
#include "protocol/lobby/chat.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using enum ChatChannel;

// Doubles as the answer for "no such channel" and as the top from which the fixed channels' order
// is counted down.
constexpr int64_t LARGEST_ID = std::numeric_limits<int64_t>::max();

bool IsOfBattle(ChatChannel kind) { return kind == CHAT_CHANNEL_BATTLE || kind == CHAT_CHANNEL_GANG2; }

int64_t BattleChannelId() { return BATTLE_CHANNEL_ID + GameLobbyManager::EnterBattleData.id; }

std::string NameOfKind(ChatChannel kind) { return Localization::Get(EnumName(kind)); }

int64_t ManagerIn(std::string_view text) { return TryParse<int64_t>(text).value_or(0); }

// Needs at least three parts, which the caller checks. The second names the kind; the third is the
// name for kinds beyond CHAT_CHANNEL_GANG2, while the others get a localized one. A small group
// with the parts x, its kind, Friends and 42 is called Friends and has manager 42. An unknown kind
// gives an empty descriptor.
ChannelDescriptor DescribedInParts(const std::vector<std::string>& parts) {
  for (int32_t value = 0; value < static_cast<int32_t>(End); ++value) {
    const auto kind = static_cast<ChatChannel>(value);
    if (EnumName(kind) != parts[1]) continue;
    const bool hasManager = kind == CHAT_CHANNEL_SMALL_GROUP && parts.size() > 3;
    return {kind, kind > CHAT_CHANNEL_GANG2 ? parts[2] : NameOfKind(kind), ManagerIn(parts[hasManager ? 3 : 2])};
  }
  return {};
}

}  // namespace

ChannelDescriptor GetChatChannelByName(std::string_view name) {
  if (const auto parts = Split(name, "#"); parts.size() > 2) return DescribedInParts(parts);
  if (name.find("Lobby") != name.npos) return {CHAT_CHANNEL_LOBBY, NameOfKind(CHAT_CHANNEL_LOBBY)};
  // The order matters: "GangBattle" contains both other words, so it has to be tried first.
  // "GangBattle17" gives CHAT_CHANNEL_GANG2 with 17 as its manager; without a number after the
  // word it is 0.
  constexpr std::pair<std::string_view, ChatChannel> WORDS[] = {
      {"GangBattle", CHAT_CHANNEL_GANG2}, {"Battle", CHAT_CHANNEL_BATTLE}, {"Gang", CHAT_CHANNEL_GANG}};
  for (const auto& [word, kind] : WORDS) {
    const size_t at = name.find(word);
    if (at != name.npos) return {kind, NameOfKind(kind), ManagerIn(Replace(name.substr(at), word, ""))};
  }
  return {};
}

std::string ChannelInfoBean::GetTitle() const {
  if (chanelType == CHAT_CHANNEL_SMALL_GROUP) return Format("{0}({1})", Verbatim(channelName), members.size());
  if (chanelType == CHAT_CHANNEL_PRIVATE) return Verbatim(channelName);
  // The language may have changed since it got its name.
  return chanelType < CHAT_CHANNEL_PRIVATE ? NameOfKind(chanelType) : "";
}

// Coming and going.

void ChatManager::InitDefaultChannel() {
  AddChannel(LOBBY_CHANNEL_ID, CHAT_CHANNEL_LOBBY, 0);
  AddChannel(GANG_CHANNEL_ID, CHAT_CHANNEL_GANG, GameLobbyManager::EnterBattleData.gangId);
  AddChannel(GANG2_CHANNEL_ID, CHAT_CHANNEL_GANG2, -1);
  ResetTabs();
  ResetChannel(false, true);
}

// Holds one channel of a kind: whatever had this kind before is removed, even under another id.
// Kinds with smaller values get a larger orderId and so stand further ahead among the tabs. Groups
// and private talks, of which there may be several, come through the other overload.
ChannelInfoBean& ChatManager::AddChannel(int64_t id, ChatChannel channel, int64_t userID) {
  _channelInfos.RemoveIf([&](const auto& entry) { return entry.second.chanelType == channel; });
  return _channelInfos.Set(id, {.channelId = id,
                                .channelName = NameOfKind(channel),
                                .chanelType = channel,
                                .orderId = LARGEST_ID - static_cast<int32_t>(channel),
                                .manageID = userID});
}

void ChatManager::AddChannel(const ChannelInfoBean& bean) {
  UpdateInfoBean(bean);
  ResetTabs();
}

void ChatManager::ClearGroupChannelInfo() {
  // Each turn searches afresh, because DeleteTab changes the map. The loop ends once the id found
  // is no group's.
  for (int64_t id; IsGroupId(id = GetChannelId(CHAT_CHANNEL_SMALL_GROUP, false));) DeleteTab(id);
}

int64_t ChatManager::JoinRoomChannel(int64_t roomID) {
  JoinChatRoomByID(ROOM_CHANNEL_ID + roomID);
  return ROOM_CHANNEL_ID + roomID;
}

void ChatManager::LeaveChannel(int64_t channelId) {
  if (!FindChannel(channelId)) return;
  // A private talk has no room to leave, so its conversation is deleted at the service instead.
  if (CheckIsPrivateChannel(channelId)) {
    _service.Send(messaging::DeleteConversation{channelId});
  } else {
    _service.Send(messaging::Leave{channelId});
  }
  DeleteTab(channelId);
}

void ChatManager::DeleteTab(int64_t channelId) {
  // The entry must go before ResetChannel is called: only then does the current channel count as
  // End, which makes it choose another.
  _channelInfos.Remove(channelId);
  _hasNewMsg.erase(channelId);
  // Anybody can make groups and dissolve them, so what was said in them must not pile up.
  if (IsGroupId(channelId)) _log.Forget(channelId);
  if (channelId == _curChannelId) ResetChannel(false, true);
  onHasNewChanged(channelId, false);
  ResetTabs();
}

/// Messages that waited at the service may arrive before the black list does.
void ChatManager::DropBlocked() {
  for (const LobbyFriendResume& blocked : FriendsManager::BlackList()) {
    // A private channel has the other player's role id as its own.
    if (CheckIsPrivateChannel(blocked.roleId)) DeleteTab(blocked.roleId);
  }
}

/// The alliances of lobby and battle are followed apart: who has none in the battle keeps the channel of the lobby's.
void ChatManager::FollowGangs() {
  FollowGang(CHAT_CHANNEL_GANG, GameLobbyManager::EnterBattleData.gangId, GANG_CHANNEL_ID);
  if (!GameUtils::IsInBattle() && GetGangID() > 0) return;
  // When both alliances are the same, 0 asks for the placeholder, whose tab is hidden. With 7 in
  // the lobby and 7 in the battle there is one tab; with 7 and 9, channel 9 is followed as well.
  FollowGang(CHAT_CHANNEL_GANG2, HasOneGang() ? 0 : GetGangID(), GANG2_CHANNEL_ID);
}

void ChatManager::FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder) {
  const int64_t wanted = gangId > 0 ? gangId : placeholder;
  // This is reached in each connected frame, so it must end here as long as nothing has changed.
  if (CheckChannelType(kind, wanted)) return;
  const int64_t former = GetChannelId(kind, false);
  // A placeholder is no room at the service, so there is nothing to leave; AddChannel replaces it
  // below. If there was no channel of this kind at all, LeaveChannel finds none and returns.
  if (former != placeholder) LeaveChannel(former);
  AddChannel(wanted, kind, -1);
  if (wanted != placeholder) JoinChatRoomByID(wanted);
  // Whoever was looking at the placeholder is taken along to the channel that replaces it.
  if (_curChannelId == placeholder) SetCurChannelID(wanted);
  ResetTabs();
}

/// Without a connection, the room is joined at the next sign-in.
void ChatManager::OnEnterBattleFromLobbyRep(const SharedRecord&) {
  const int64_t former = GetChannelId(CHAT_CHANNEL_BATTLE, false);
  // The former room is left before AddChannel drops its entry, as its id is known only from there.
  if (FindChannel(former) && former != BattleChannelId()) _service.Send(messaging::Leave{former});
  AddChannel(BattleChannelId(), CHAT_CHANNEL_BATTLE, -1);
  ResetChannel(false, true);  // the strip may have looked for it already
  if (_isConnect) JoinChatRoomByID(BattleChannelId());
}

void ChatManager::OnLobbySendBirdUpadateNameRep(const SharedRecord& reply) {
  const lobby::protocol::chat::LobbySendBirdUpadateNameRep::Data& renamed = reply;
  if (renamed.retCode == 0) ResetTabs();
}

// Questions.

int64_t ChatManager::GetChannelId(ChatChannel channel, bool isNeedCheckEnable) const {
  for (const auto& [id, info] : _channelInfos) {
    if (info.chanelType == channel && (!isNeedCheckEnable || CheckChannelEnable(id))) return id;
  }
  if (!isNeedCheckEnable) return LARGEST_ID;
  return channel == CHAT_CHANNEL_GANG2 && HasOneGang() ? GetGangID() : GetChannelId(channel, false);
}

ChatChannel ChatManager::GetChannelType(int64_t channelId) const {
  const ChannelInfoBean* channel = _channelInfos.Find(channelId);
  return channel ? channel->chanelType : End;
}

// Names of all kinds of channels are compared, not only those of private talks; -1 means that none
// fits.
int64_t ChatManager::CheckIsInPrivateChannel(const std::string& userName) const {
  for (const auto& [id, info] : _channelInfos) {
    if (info.channelName == userName) return id;
  }
  return -1;
}

std::string ChatManager::GetTabName(int64_t channelId) const {
  const ChannelInfoBean* channel = _channelInfos.Find(channelId);
  return channel ? channel->channelName : "";
}

bool ChatManager::CheckChannelEnable(int64_t channelId) const {
  switch (GetChannelType(channelId)) {
    case CHAT_CHANNEL_BATTLE:
      return GameUtils::IsInBattle() && channelId == BattleChannelId();
    case CHAT_CHANNEL_GANG:
      // The placeholder's id differs from the alliance's, so the channel isn't enabled while it
      // stands in for one.
      return channelId == GameLobbyManager::EnterBattleData.gangId;
    case CHAT_CHANNEL_GANG2:
      return GameUtils::IsInBattle() && channelId == GetGangID();
    case CHAT_CHANNEL_ROOM:  // it has no tab that a mark could lead to
    case End:
      return false;
    default:
      return true;
  }
}

// The largest orderId comes first, and equal ones keep the map's order. The pointers lead into
// _channelInfos, so they must not be kept beyond a change to it.
std::vector<const ChannelInfoBean*> ChatManager::GetSortChannelInfoList() const {
  std::vector<const ChannelInfoBean*> tabs;
  for (const auto& [id, info] : _channelInfos) {
    const bool isHidden = info.chanelType == CHAT_CHANNEL_ROOM || (id == GANG2_CHANNEL_ID && HasOneGang()) ||
                          (IsOfBattle(info.chanelType) && !GameUtils::IsInBattle());
    if (!isHidden) tabs.push_back(&info);
  }
  std::ranges::stable_sort(tabs, std::greater(), &ChannelInfoBean::orderId);
  return tabs;
}

// The current one.

void ChatManager::SetCurChannelID(int64_t channelId) {
  if (_isConnect) UpdateMsg(channelId);
  // The new id is in place before the listeners hear of it, and they hear only of a real change.
  // Choosing the same channel again still marks it as read.
  if (channelId != std::exchange(_curChannelId, channelId)) onCurChannelChanged(channelId);
  SetMsgRead(_curChannelId);
}

void ChatManager::OfferChannel(int64_t channelId) {
  // With the chat open or a room current, the player isn't pulled away: the channel only gets its
  // mark.
  PanelChat || CheckCurrentChannel(CHAT_CHANNEL_ROOM) ? SetUnreadMsg(channelId) : SetCurChannelID(channelId);
}

void ChatManager::ResetChannel(bool forceReset, bool isNeedCheckEnable) {
  const ChatChannel current = GetChannelType(_curChannelId);
  const bool isInBattle = GameUtils::IsInBattle();
  // Without force, a current channel stays unless it no longer exists or belongs to a battle that
  // the player isn't in. A room stays even when forced.
  const bool isForced = forceReset || current == End || (!isInBattle && IsOfBattle(current));
  if (!isForced || current == CHAT_CHANNEL_ROOM) return;
  if (isInBattle && GameLobbyManager::IsInGangBattle()) {
    SetCurChannelID(GetChannelId(CHAT_CHANNEL_GANG2, isNeedCheckEnable));
  } else {
    SetCurChannelID(GetChannelId(isInBattle ? CHAT_CHANNEL_BATTLE : CHAT_CHANNEL_LOBBY, true));
  }
}

// The window.

/// The window of a room is for the room's talk alone, so all else opens over it.
Ref<PanelNewChat> ChatManager::PopChatPanel() {
  // Only a full-screen window is used again. Before another is opened, a current room gives way to
  // the lobby's channel.
  if (PanelChat && PanelChat->IsFullScreen()) return PanelChat;
  if (CheckCurrentChannel(CHAT_CHANNEL_ROOM)) SetCurChannelID(LOBBY_CHANNEL_ID);
  return PanelChat = OpenPopup<PanelNewChat>({.panel = "panelNewChat"});
}

void ChatManager::ResetTabs() {
  if (PanelChat) PanelChat->UpdateTab();
}

}  // namespace kx
