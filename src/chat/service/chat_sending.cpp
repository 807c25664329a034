// What the player says: the rules that it has to pass, its way out, and places of the battlefield.

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "chat/service/ChatMutes.hpp"
#include "chat/text/PanelNewChat_FaceMap.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "friends/FriendsManager.hpp"
#include "protocol/lobby/chat.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::chat;

// Results.
constexpr int32_t NO_HORNS = 212, ON_HIS_BLACK_LIST = 221, ON_MY_BLACK_LIST = 225;

// Logic units per unit of a shared place: a shown 12 is 1200 in logic. FindActorAndSelect
// multiplies by it, FindActor divides.
constexpr float LOGIC_PER_SHOWN = 100;

// The filter gets the text with its face words already dotted. Text found to be advertising is
// replaced as a whole by a localized sentence, not cut.
std::string Checked(const std::string& content) {
  const auto [text, isAdvertising] = MessagingService::FilterText(PanelNewChat_FaceMap::DotFaceWords(content));
  return isAdvertising ? Localization::Get("ReplaceAD") : text;
}

// The record starts as Sending and stays so until OnSendMessageStatus confirms it.
RecvMessageBean Compose(const ChannelInfoBean& channel, int32_t msgType, const std::string& text) {
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  RecvMessageBean message{.fromRoleId = entry.roleId,
                          .fromName = entry.userName,
                          .fromBattleId = GameUtils::IsInBattle() ? entry.id : -1,
                          .fromMedals = GameLobbyManager::ActiveMedalId.Copy(),
                          .fromGangId = ChatManager::GetGangID(),
                          .message = text,
                          .fromHead = GameLobbyManager::Avater,
                          .createTime = ChatManager::GetNowTimeMilliseconds(),
                          .msgType = msgType,
                          .roomId = channel.channelId,
                          .fromCampId = SendState::Sending,
                          .fromRoleType = GameLobbyManager::isGM,
                          .pos = ChatManager::GetCapitalPos()};
  // With a gang id above 0, and outside a ROOM channel, the record carries the gang's badge, flag
  // and name, and roomId goes back to 0. Otherwise roomId keeps the channel's id.
  if (message.fromGangId > 0 && channel.chanelType != ChatChannel::CHAT_CHANNEL_ROOM) {
    message.fromGangBadge = entry.badgeId;
    message.fromGangFlagLevel = GameLobbyManager::RoleData.honorInfo.gangFlagBean.flagLevel;
    message.fromGangName = entry.gangName;
    message.roomId = 0;
  }
  const bool isPrivate = channel.chanelType == ChatChannel::CHAT_CHANNEL_PRIVATE;
  if (isPrivate) message.toName = channel.channelName;
  // A private message needs both name and id of its receiver, or HandlePrivateMessage drops the
  // player's own message when it comes back. For the lobby channel the id is what
  // OnSendMessageStatus recognizes to count off a horn.
  if (isPrivate || channel.channelId == LOBBY_CHANNEL_ID) message.toRoleId = channel.channelId;
  return message;
}

}  // namespace

// Text equal to _lastChatMsg has to wait until more than CHAT_INTERVAL of game time has passed
// since _lastChatTime; other text may go at once, empty text never. SendChatMsg sets both values
// but doesn't ask this itself.
bool ChatManager::CanSendMsgNow(const std::string& content) const {
  return !content.empty() && (content != _lastChatMsg || World::Current().GameTime() - _lastChatTime > CHAT_INTERVAL);
}

// The first rule that fails shows its error and ends the check, so the order decides what the
// player reads. An empty toRoleName skips the two rules about names.
bool ChatManager::MayWriteTo(const ChannelInfoBean& channel, const std::string& toRoleName) const {
  if (CheckIsPrivateChannel(channel.channelId) && FriendsManager::IsInBlack(channel.channelId)) {
    ErrCodeManager::ShowServerError(ON_MY_BLACK_LIST);
  } else if (_mutes->IsMuted(channel.chanelType) || _mutes->CheckIsForbidden(channel.channelId)) {
    UIManager::ShowErrorMessage(Localization::Get("Chat_Mute"));
  } else if (channel.channelId == LOBBY_CHANNEL_ID && GameLobbyManager::hornCnt < 1) {
    // One horn is enough to pass. It is not taken here but when the service confirms the message.
    ErrCodeManager::ShowServerError(NO_HORNS);
  } else if (!toRoleName.empty() && EqualsIgnoringCase(toRoleName, RoleName())) {
    UIManager::ShowErrorMessage(Localization::Get("CHAT_CANNOT_SEND_TO_SELF_ERR"));
  } else if (!toRoleName.empty() && FriendsManager::IsInBlack(toRoleName)) {
    ErrCodeManager::ShowServerError(ON_MY_BLACK_LIST);
  } else {
    return true;
  }
  return false;
}

// False means that nothing was sent: the text was empty, the channel unknown, or MayWriteTo
// refused and has told the player why. True only means that the message was handed on; the
// service's answer comes later.
bool ChatManager::SendChatMsg(int64_t channelId, const std::string& toRoleName, int32_t msgType,
                              const std::string& content, bool needCheck) {
  if (content.empty()) return false;
  const ChannelInfoBean* channel = FindChannel(channelId);
  if (!channel) Log::Info("channelId is not add");
  if (!channel || !MayWriteTo(*channel, toRoleName)) return false;

  Monitor::SendChat(channel->chanelType);
  _lastChatMsg = needCheck ? Checked(content) : content;
  _lastChatTime = World::Current().GameTime();
  if (IsGroupId(channelId)) _groups->AnnounceWhenDue(channelId);
  AddSendData(channelId, std::make_shared<RecvMessageBean>(Compose(*channel, msgType, _lastChatMsg)), false);
  return true;
}

// With isRefresh the message is one that the log may already hold, so it is taken out before it is
// added again and doesn't stand there twice. Listeners then get the channel's whole list through
// UpdateMsg instead of the one message.
void ChatManager::AddSendData(int64_t channelId, const ChatMessage& data, bool isRefresh) {
  ChannelInfoBean* channel = FindChannel(channelId);
  if (!channel) return;
  if (channel->chanelType > ChatChannel::CHAT_CHANNEL_GANG2) {
    channel->orderId = data->createTime;
    ResetTabs();
  }
  SendChatMessage(data, channelId, channel->chanelType);
  if (isRefresh) _log.Remove(channelId, data);
  _log.Add(channelId, data);
  isRefresh ? UpdateMsg(channelId) : onReceiveMsg(channelId, {data});
}

void ChatManager::SendChatMessage(const ChatMessage& data, int64_t channelId, ChatChannel channelType) {
  const bool isPrivate = channelType == ChatChannel::CHAT_CHANNEL_PRIVATE;
  const int64_t request = _service.SendCustomMessage(
      channelId, isPrivate ? messaging::ChatType::Private : messaging::ChatType::Room, kxio::Encode(*data));
  // Kept under its request number, so that the answer finds the same record that AddSendData
  // passes to the log. A request of 0 leaves nothing to wait for.
  if (request != 0) _messageStatus[request] = data;
}

/// A message that was refused stays marked as sending, and its row says so after a minute.
void ChatManager::OnSendMessageStatus(const messaging::PostStatus& status) {
  // Taken out whatever the result, so a request is settled once. For an unknown number the handle
  // is empty, which the lines below have to test before they use it.
  const auto sent = _messageStatus.extract(status.requestId);
  const bool isCommand = sent && sent.mapped()->msgType == ChatContentType::Command;  // obeyed all the same
  if (status.code == messaging::Result::Unwelcome && !isCommand) ErrCodeManager::ShowServerError(ON_HIS_BLACK_LIST);
  if (status.code != messaging::Result::Success) return Log::Info("Chat message not sent: {}", status.code);
  if (!sent) return;
  sent.mapped()->fromCampId = SendState::Confirmed;
  // Only a confirmed lobby message costs a horn: 3 become 2 here, and the lobby is told.
  if (sent.mapped()->toRoleId != LOBBY_CHANNEL_ID) return;
  --GameLobbyManager::hornCnt;
  Tell<LobbyReduceMyHornReq>({});
}

/// In between the player counts his horns by himself, and always where a lobby leaves their number out.
void ChatManager::OnGetDailyBoonUIRep(const lobby::protocol::pay::GetDailyBoonUIRep::Data& reply) {
  if (reply.curHorn > 0) GameLobbyManager::hornCnt = reply.curHorn;
}

// Conversations.

void ChatManager::ChatPrivate(const std::string& targetRoleName, int64_t targetRoleId) {
  ChatManager* chat = Instance().Get();
  chat->PopChatPanel();
  // A negative id means that only the name is known. The id is then asked for by name, and the
  // conversation starts when the reply comes, unless that reports a black list.
  if (targetRoleId >= 0) return chat->StartPrivateMessage(targetRoleId, targetRoleName);
  Request<LobbyGetRoleBaseInfoByNameReq, LobbyGetRoleBaseInfoByNameRep>(chat, {.roleName = targetRoleName})
      .Then([chat, targetRoleName](const LobbyGetRoleBaseInfoByNameRep::Data& role) {
        if (role.isInBlackList) return ErrCodeManager::ShowServerError(ON_HIS_BLACK_LIST);
        chat->StartPrivateMessage(role.targetRoleId, targetRoleName);
      });
}

void ChatManager::StartPrivateMessage(int64_t user, const std::string& roleName) {
  if (FriendsManager::IsInBlack(user)) return ErrCodeManager::ShowServerError(ON_MY_BLACK_LIST);
  if (!CheckIsConnected()) return;
  AddChannel({.channelId = user, .channelName = roleName, .chanelType = ChatChannel::CHAT_CHANNEL_PRIVATE});
  SetCurChannelID(user);
}

// Places.

void ChatManager::SharePosition(int64_t chanelId, int32_t posX, int32_t posY, const std::string& toRoleName) {
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  // Four numbers joined by commas, such as "7,3,120,45". They go unfiltered, because the receiver
  // parses them back into a place and a changed character could make them unreadable.
  SendChatMsg(chanelId, toRoleName, ChatContentType::Position,
              Format("{0},{1},{2},{3}", entry.id, entry.battleId, posX, posY), false);
}

void ChatManager::FindActorAndSelect(Vec2 pos) {
  const auto camera = TerrainCamera::Instance();
  if (!camera) return UIManager::ShowErrorMessage(Localization::Get("CHAT_POS_ERR_NOT_IN_BATTLE"));
  // The place lies on the ground, so its y becomes the logic z: (12, 34) turns into (1200, 0,
  // 3400).
  camera->LookAtLogicPos({pos.x * LOGIC_PER_SHOWN, 0, pos.y * LOGIC_PER_SHOWN});
  if (PanelChat) PanelChat->OnClose();
  // One search at a time; an older one could otherwise still select a building at the former
  // place.
  if (_findActor) _findActor.Stop();
  _findActor = Run(FindActor(pos));
}

// Looks for a center building near the place, up to ten times with a second between, so that one
// which appears only after the camera has moved is still found. It ends without a word when none
// turns up or the ActorManager is gone.
Task ChatManager::FindActor(Vec2 pos) {
  constexpr int PASSES = 10;
  constexpr float NEAR = 2;
  const auto selected = [] {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick ? pick->_id : std::nullopt;
  };
  const auto former = selected();
  for (int pass = 0; pass < PASSES && ActorManager::Instance(); ++pass) {
    if (selected() != former) co_return;  // the player is after something else by now
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (!actor->IsCenterBuilding()) continue;
      PickInfo pick = PickInfo::Of(*actor);
      const Vec3 shown = pick._logicPos * (1 / LOGIC_PER_SHOWN);
      // Each axis is measured by itself and the limit is excluded: for x = 12 a building at 13.5
      // matches, one at 14 doesn't.
      if (std::abs(pos.x - shown.x) >= NEAR || std::abs(pos.y - shown.z) >= NEAR) continue;
      pick._pickRange = 0;
      Selector::Instance()->SelectUnlessAwaited({pick});
      co_return;
    }
    co_await Seconds(1);
  }
}

}  // namespace kx
