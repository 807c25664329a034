#pragma once

#include <map>
#include <set>

#include "app/kx.hpp"
#include "chat/ChatChannel.hpp"
#include "chat/service/ChatLog.hpp"
#include "chat/service/MessagingService.hpp"
#include "net/shared_record.hpp"
#include "protocol/lobby/pay.hpp"

namespace kx {

class ChatGroups;
class ChatMutes;
class PanelNewChat;

/// The chat: keeps the role signed in to the messaging service, and knows its channels, what was said in them, and
/// which one the window and the strips show. It lasts across scenes.
///
///     ChatManager::ChatPrivate(name, roleId);
///     chat->SharePosition(chat->CurChannelID(), x, y, "");
///
/// Its work is spread over the files of chat/service, in the order of the sections below.
class ChatManager : public KeptSingleton<ChatManager> {
  COMPONENT_CLASS(ChatManager);

 public:
  static constexpr int32_t MAX_HISTORY_NUM = 20;       ///< messages asked of a room
  static constexpr int32_t MAX_ALL_HISTORY_NUM = 100;  ///< and of a conversation
  static constexpr double CHAT_INTERVAL = 5;           ///< seconds before the same text may be sent again

  Event<int64_t, const ChatMessages&> onReceiveMsg;  ///< became visible in a channel; some may have been told before
  Event<int64_t> onCurChannelChanged;
  Event<int64_t, bool> onHasNewChanged;

  /// None before anybody has asked for it, and when the program ends.
  static Ref<ChatManager> Existing() { return Current(); }
  MessagingService& Service() { return _service; }
  ChatGroups& Groups() const;
  const ChatLog& Kept() const { return _log; }

  // The player.
  static int64_t RoleId();
  static std::string RoleName();
  static void OnRoleNameChanged(const std::string& name);
  /// In a battle that of the battle, otherwise that of the lobby; 0 or less for none.
  static int64_t GetGangID();
  /// Whether the alliance of the battle is that of the lobby, whose channel then serves for both.
  static bool HasOneGang();
  /// In logic units: his capital, or else his first city. (−1, −1) where he has none.
  static Vector2D GetCapitalPos();
  static int64_t GetNowTimeMilliseconds();

  // The connection.
  /// `appID` is the application's key and secret, joined by "@".
  void OnLoginOk(const std::string& appID);
  void OnEnterLobby() { ResetChannel(false, true); }
  void OnEnterBattle() { ResetChannel(false, true); }
  /// The client starts anew.
  void ReLogin();
  void LogOut() { _service.Logout(); }
  bool IsConnected() const { return _isConnect; }
  /// The same before what would be lost otherwise. Tells the player when it isn't.
  bool CheckIsConnected() const;
  void JoinChatRoomByID(int64_t id);

  // Channels. Pointers are null for what is no channel, and good until that one is left.
  ChannelInfoBean* FindChannel(int64_t channelId) { return _channelInfos.Find(channelId); }
  const OrderedMap<int64_t, ChannelInfoBean>& Channels() const { return _channelInfos; }
  /// One of a fixed kind, in place of the former one of that kind.
  ChannelInfoBean& AddChannel(int64_t id, ChatChannel channel, int64_t userID);
  /// A private one or a group.
  void AddChannel(const ChannelInfoBean& bean);
  /// The same without telling the window.
  void UpdateInfoBean(const ChannelInfoBean& info) { _channelInfos.Set(info.channelId, info); }
  /// Forgets all groups, without leaving them.
  void ClearGroupChannelInfo();
  /// Joins the chat of a room where players gather, and gives its channel's id.
  int64_t JoinRoomChannel(int64_t roomID);
  void LeaveChannel(int64_t channelId);
  /// Of the first one of that kind, with `isNeedCheckEnable` if possible of one that belongs here; the largest number
  /// when there is none.
  int64_t GetChannelId(ChatChannel channel, bool isNeedCheckEnable) const;
  ChatChannel GetChannelType(int64_t channelId) const;
  bool CheckChannelType(ChatChannel channel, int64_t channelID) const { return GetChannelType(channelID) == channel; }
  bool CheckCurrentChannel(ChatChannel channel) const { return CheckChannelType(channel, _curChannelId); }
  bool CheckIsPrivateChannel(int64_t id) const { return CheckChannelType(ChatChannel::CHAT_CHANNEL_PRIVATE, id); }
  /// The first channel with this title, or −1.
  int64_t CheckIsInPrivateChannel(const std::string& userName) const;
  std::string GetTabName(int64_t channelId) const;
  /// Whether it is of the battle, the alliance or the room that the player is in now. Other kinds always are.
  bool CheckChannelEnable(int64_t channelId) const;
  /// Those that have a tab, in the tabs' order.
  std::vector<const ChannelInfoBean*> GetSortChannelInfoList() const;

  int64_t CurChannelID() const { return _curChannelId; }
  /// Also offers its messages again, and marks it as read.
  void SetCurChannelID(int64_t channelId);
  /// Shows one that somebody else has opened. While the player has a chat open, where he may be about to write, it only
  /// gets a mark.
  void OfferChannel(int64_t channelId);
  /// Takes the scene's usual channel when the current one doesn't belong here, or when forced to.
  void ResetChannel(bool forceReset, bool isNeedCheckEnable);
  int64_t RoomID = 0;  ///< of the room whose chat is open

  // The window.
  Ref<PanelNewChat> PopChatPanel();
  Ref<PanelNewChat> PanelChat;  ///< a window that stands within another panel is put here by that
  void OnUIOpen() { ++_openUICount; }
  void OnUIClose() { _openUICount = std::max(0, _openUICount - 1); }
  /// Tells the window that channels, their names or their order have changed.
  void ResetTabs();

  // What comes in.
  /// Offers all that is kept of a channel to `onReceiveMsg`.
  void UpdateMsg(int64_t channelId);
  bool HasNewMsg(int64_t channelId) const { return _hasNewMsg.contains(channelId); }
  /// Whether another channel than the current one has something unread that matters here.
  bool ChannelHasNew() const;
  /// Asks nothing of a room that has had no messages yet, but has them kept from now on.
  void BeginHistory(ChannelInfoBean& channel);

  // What goes out.
  bool CanSendMsgNow(const std::string& content) const;
  double LastChatTime() const { return _lastChatTime; }
  /// Tells the player when he may not, and returns false then. `needCheck` passes the text through the filter.
  bool SendChatMsg(int64_t channelId, const std::string& toRoleName, int32_t msgType, const std::string& content,
                   bool needCheck);
  /// Sends a message that is ready and shows it at once. `isRefresh`: it has been sent before, in vain.
  void AddSendData(int64_t channelId, const ChatMessage& data, bool isRefresh);
  /// Only sends it: to the role `channelId` when the kind is private, otherwise into that room.
  void SendChatMessage(const ChatMessage& data, int64_t channelId, ChatChannel channelType);
  /// Opens the window on a conversation. With an id below 0 the lobby is asked who bears the name.
  static void ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId);
  void StartPrivateMessage(int64_t user, const std::string& roleName);

  // Places of the battlefield, in the units that players read.
  void SharePosition(int64_t chanelId, int32_t posX, int32_t posY, const std::string& toRoleName);
  /// Closes the window, looks there, and selects the city as soon as it comes into view.
  void FindActorAndSelect(Vec2 pos);

 private:
  enum class Origin { Live, Conversation, RoomHistory };

  void Wake() override;
  void Frame() override;
  void Reset();
  void Init(const std::string& appId);
  void ConnectChatServer();
  void OnLogin(const messaging::SignedIn& result);
  void OnLogout();
  void OnPause(bool isPaused) { _service.SetPaused(isPaused); }
  void AskForContacts() { _service.Send(messaging::AskContacts{}); }
  void ShowConnecting();

  void InitDefaultChannel();
  void DeleteTab(int64_t channelId);
  void DropBlocked();
  void FollowGangs();
  void FollowGang(ChatChannel kind, int64_t gangId, int64_t placeholder);
  void OnEnterBattleFromLobbyRep(const kxio::SharedRecord&);
  void OnLobbySendBirdUpadateNameRep(const kxio::SharedRecord& reply);

  void OnRecvMessage(const messaging::Delivery& delivery) { HandleMessage(delivery.message, Origin::Live); }
  void HandleMessage(const messaging::Message& message, Origin origin);
  void HandleSystemMessage(const messaging::Message& message);
  void HandlePrivateMessage(const messaging::Message& message, const ChatMessage& bean);
  void HandleRoomMessage(const messaging::Message& message, const ChatMessage& bean, Origin origin);
  void HandleSynMessage(int64_t channelId, const ChatMessage& message);
  void OnJoinRoom(const messaging::Joined& result);
  void OnContacts(const messaging::Contacts& contacts);
  void OnConversation(const messaging::Conversation& conversation);
  void OnRoomHistory(const messaging::RoomHistory& history);
  void SetUnreadMsg(int64_t channelID);
  void SetMsgRead(int64_t channelId);

  bool MayWriteTo(const ChannelInfoBean& channel, const std::string& toRoleName) const;
  void OnSendMessageStatus(const messaging::PostStatus& status);
  void OnGetDailyBoonUIRep(const lobby::protocol::pay::GetDailyBoonUIRep::Data& reply);

  Task FindActor(Vec2 pos);

  MessagingService _service;
  Ref<ChatGroups> _groups;
  Ref<ChatMutes> _mutes;
  ChatLog _log;

  bool _isLogin = false;        ///< it should be signed in
  bool _isConnect = false;      ///< it is
  bool _isUnreachable = false;  ///< the last attempt has failed
  int64_t _roleId = 0;          ///< whose channels these are
  double _lastConnectTime = 0;

  OrderedMap<int64_t, ChannelInfoBean> _channelInfos;
  int64_t _curChannelId = -1;
  std::set<int64_t> _hasNewMsg;
  int _openUICount = 0;
  bool _isShowWaiting = false;

  std::map<int64_t, ChatMessage> _messageStatus;  ///< not confirmed yet, by request
  double _lastChatTime = 0;
  std::string _lastChatMsg;
  Task _findActor;
};

}  // namespace kx
