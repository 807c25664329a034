/*
 * Runs the popup of a battle room: it asks the lobby about the room, shows members and readiness,
 * and turns clicks into requests. Two sources feed it, the room reply kept in _data and the battle
 * bean of the room's type, whose state decides between gathering, queueing and entering. News from
 * either leads to UpdateRoom, which redraws or, once the state is Matched, hands over to the
 * battle summary. InitData has to follow the opening at once, since it sets the ids that the
 * requests carry and puts the first question.
 */
#include "lobby/room/PanelLobbyRoom.hpp"

#include "analytics/Monitor.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "config/battlefield.hpp"
#include "config/role.hpp"
#include "engine/draw/style.hpp"
#include "friends/PanelFriendsToSelect.hpp"
#include "friends/PlayerMenu.hpp"
#include "lobby/battle/PanelBattleCopy.hpp"
#include "lobby/battle/PanelBattleInfo.hpp"
#include "lobby/battle/PanelBattleMessageBox.hpp"
#include "lobby/battle/PanelEnterBattleSummary.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

using namespace lobby::protocol::battle;
using lobby::protocol::common::LobbyRequestRes;

COMPONENT(PanelLobbyRoom) {
  Bind<&Self::_leftTimeContainer, &Self::_grid, &Self::_icon, &Self::_lbName, &Self::_lbNum, &Self::_lbPeople,
       &Self::_lbCondition, &Self::_lbState, &Self::_lbTip, &Self::_waitLb, &Self::_myTimeLabel, &Self::_startBattle,
       &Self::_btnStart, &Self::_btnLeaveRoom, &Self::_chat, &Self::OnPlayerItemClick, &Self::OnInvite,
       &Self::OnLeaveRoom, &Self::OnBattleInfoClick, &Self::OnSelectBattle, &Self::OnStartBattle, &Self::OnClose>(type);
}

void PanelLobbyRoom::Open(int32_t roomType, int32_t battleId, int64_t roomId) {
  // A call made while a room is shown is dropped without a message, even when it names another
  // roomId.
  if (!IsInRoom()) OpenPopup<PanelLobbyRoom>()->InitData(roomType, battleId, roomId);
}

void PanelLobbyRoom::Wake() {
  SocketWorker::AddProtListener<LobbyRoomInfoRep>(this, &Self::OnLobbyRoomInfoRep);
  SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnLobbyRequestRes);
  GameLobbyManager::OnRefreashRoom.Add(this, &Self::HandleOnRefreashRoom);
  PanelGameLobbyReturnBtn::OnChange.Add(this, &Self::HandleOnChange);
  PanelGameLobbyReturnBtn::OnTimePassed.Add(this, &Self::ShowQueueTime);
  // FillMember reads the leader from _data, so _members may be updated only once _data is set.
  // UpdateRoom is the one place that does it.
  _members.Bind(_grid, [this](const Ref<Object>& row, const Member& member) { FillMember(row, member); });
}

void PanelLobbyRoom::InitData(int32_t roomType, int32_t battleId, int64_t roomId) {
  _roomType = roomType;
  _battleId = battleId;
  _roomId = roomId;
  _chat->_parent = &GetObject();
  ChatManager::Instance()->PanelChat = _chat;
  if (IsGangBattle()) Monitor::ViewGangBattleRoom(battleId);
  _waitLb->SetText(Localization::Get(IsGangBattle() ? "LOBBY_BATTLE_STATE_ROOMSTART" : "LOBBY_BATTLE_STATE_WAIT"));
  CheckBattleBeanState();
  GetObject().SetActive(false);  // until the lobby has told of the room
  _order.Outdate();              // what was asked before was about another one
  HandleOnRefreashRoom(false);
}

// Whatever isn't RoleBattle counts as a gang battle, so a newly added room type would get the gang
// texts and statistics.
bool PanelLobbyRoom::IsGangBattle() const { return _roomType != PanelGameLobbyReturnBtn::RoleBattle; }

// Goes by the battlefield that the lobby has reported, not by _battleId. Callers have to expect
// null, as before the first reply the id is -1.
const path::BattlefieldLegacy* PanelLobbyRoom::Battlefield() const {
  return ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(BattleID());
}

void PanelLobbyRoom::OnClose() {
  // Reports the members as they stand at this moment, which is why OnLeft removes the player's own
  // entry before it closes. With 5 of 10 members, a player who leaves reports 4 and 10. Without
  // _data there is no count to report.
  if (_data) GameLobbyManager::OnRoomNumChange(static_cast<int32_t>(_data->members.Size()), _data->maxMemberCnt);
  if (_battleMsb) _battleMsb->OnClose();
  if (_popMenu) _popMenu->OnHideMenu();
  for (const Ref<Component>& popup : _popups) {
    if (popup) ClosePopup(popup);
  }
  ClosePopup(this);
}

// What the lobby says.

void PanelLobbyRoom::HandleOnRefreashRoom(bool) {
  // A matched room is not asked about again but closed. The bool is not read.
  if (_battleBean && _battleBean->state == LobbyBattlecopyBean::Matched) return OnClose();
  // Only the first question is masked: the news that come meanwhile would keep the mask over the room that is shown.
  Request<LobbyRoomInfoReq, LobbyRoomInfoRep>(
      this, {.roomId = _roomId}, {.isMasked = !std::exchange(_hasAsked, true), .isRepeated = _data.has_value()})
      .Else([this](int32_t) {
        // A failed question closes only a panel that has nothing to show. Once _data is held, the
        // last known room stays on the screen.
        if (!_data) OnClose();
      });
}

void PanelLobbyRoom::HandleOnChange() {
  // Takes the bean afresh, as the card may hold another one by now. Where the room is known,
  // UpdateRoom sorts out an Ended bean through CheckBattleBeanState.
  _battleBean = GameLobbyManager::GetBattleState(_roomType);
  _data ? UpdateRoom() : HandleOnRefreashRoom(false);
}

void PanelLobbyRoom::OnLobbyRoomInfoRep(const Room& room) {
  // A late reply was asked for before a change made here, such as a kick or a new leader, and
  // would undo it on the screen. It is dropped and the room is asked for again.
  if (_order.IsLate()) return HandleOnRefreashRoom(false);
  _data = room;
  GetObject().SetActive(true);
  JoinChat();
  UpdateRoom();
}

void PanelLobbyRoom::OnLobbyRequestRes(const LobbyRequestRes::Data& result) {
  // This result type names the request it belongs to, so results for other requests must not close
  // the room.
  if (result.reqType == LobbyRoomInfoReq::PROTOCOL_TYPE) OnClose();
}

/// A card that still shows the reward of the last battle knows nothing of this room yet.
void PanelLobbyRoom::CheckBattleBeanState() {
  _battleBean = GameLobbyManager::GetBattleState(_roomType);
  if (_battleBean && _battleBean->state == LobbyBattlecopyBean::Ended) _battleBean = nullptr;
  // Every redraw passes here, so the flag keeps a missing bean from being asked for again each
  // time. It is set only when a bean was missing, because the exchange isn't reached otherwise.
  if (!_battleBean && !std::exchange(_isSendRequeset, true)) GameLobbyManager::RequestDoingBattleCopy();
}

void PanelLobbyRoom::JoinChat() {
  ChatManager& chat = *ChatManager::Instance();
  // Runs on each room reply that is taken. The first one sets RoomID, and from then on this check
  // keeps the channel from being joined and added again.
  if (chat.RoomID > 0) return;
  chat.RoomID = _roomId;
  _chat->savedChannel = chat.GetChannelId(ChatChannel::CHAT_CHANNEL_LOBBY, true);
  const int64_t channel = chat.JoinRoomChannel(_roomId);
  chat.AddChannel(channel, ChatChannel::CHAT_CHANNEL_ROOM, -1);
  _chat->SetCurChatChannelId(channel);
}

// Showing it.

void PanelLobbyRoom::UpdateRoom() {
  CheckBattleBeanState();
  // EnterBattle closes this panel, so nothing may be drawn after it.
  if (_battleBean && _battleBean->state == LobbyBattlecopyBean::Matched) return EnterBattle();
  UpdateRoomInfo();
  // Works on a copy, so _data keeps the lobby's order. The partition is stable: members 7, 3, 9
  // with leader 9 are shown as 9, 7, 3.
  List<Member> leaderFirst = _data->members.Copy();
  std::ranges::stable_partition(leaderFirst, [&](const Member& each) { return each.roleId == _data->leaderId; });
  _members.Update(leaderFirst);
}

std::string PanelLobbyRoom::GetGangNumLimit(const path::BattlefieldLegacy& battlefield) {
  // The text is a list of pairs joined by "|", and the second number of each pair is added up:
  // "1,5|2,8" gives 13. Entries without exactly two parts are skipped, and a number that can't be
  // parsed adds 0. A sum of 0 means that there is no limit.
  int32_t sum = 0;
  for (const std::string& area : Split(battlefield.areaLimitGang.Stored(), "|")) {
    if (const auto pair = Split(area, ","); pair.size() == 2) sum += ParseOr(pair[1], 0);
  }
  return sum != 0 ? std::to_string(sum) : "∞";
}

void PanelLobbyRoom::UpdateRoomInfo() {
  const auto count = static_cast<int32_t>(_data->members.Size());
  _lbNum->SetText(Format("{0}/{1}", count, _data->maxMemberCnt));
  // Stays 0 where the battlefield isn't found. The labels below then keep their texts, and the
  // buttons are set as if enough players were there.
  int32_t missing = 0;
  if (const auto* battlefield = Battlefield()) {
    const std::string& players = battlefield->player.Stored();
    // The number before the comma is how many players are needed: "10,20" with 7 members gives 3
    // missing, with 12 members -2. Without a comma, find gives npos and substr takes the whole
    // text.
    missing = ParseOr(players.substr(0, players.find(',')), 0) - count;
    _lbName->SetText(battlefield->name);
    _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_campaign, battlefield->icon.Stored()));
    _lbPeople->SetText(Replace(players, ",", "-"));
    _lbCondition->SetText(GetGangNumLimit(*battlefield));
    _lbState->SetText(Format(Localization::Get(missing > 0 ? "ROOM_INFO_NO_ENOUGH" : "ROOM_INFO_CAN_BATTLE"), missing));
    _lbState->SetColor(Style::GetColor(missing > 0 ? "warning" : "good"));
    _lbTip->SetText(Format(Localization::Get(missing > 0 ? "ROOM_INFO_MSG2" : "ROOM_INFO_MSG1"), missing));
  }
  UpdateButtons(missing <= 0);
}

void PanelLobbyRoom::UpdateButtons(bool hasEnough) {
  // Being queued blocks leaving the room and shows the time. Cancelling also needs a battleId of
  // at least 1, because AskToLeaveQueue looks up the battlefield by it.
  const bool isQueued = _battleBean && _battleBean->state == LobbyBattlecopyBean::InQueue;
  const bool canCancel = isQueued && _battleBean->battleId >= 1;
  const char* start = IsGangBattle() ? "ROOM_START" : "BTN_START_BATTLE";
  const char* cancel = IsGangBattle() ? "BTN_CANCEL_GANG_BATTLE" : "BTN_CANCEL_BATTLE";
  StandFor(_btnStart->GetObject(), canCancel);
  _startBattle->SetText(Localization::Get(canCancel ? cancel : start));
  // Cancelling doesn't depend on the number of players, so a queue can be left even when someone
  // has gone. Starting needs both a bean and enough players.
  _btnStart->SetEnabled(canCancel || (_battleBean && hasEnough));
  _btnLeaveRoom->SetEnabled(!isQueued);
  _leftTimeContainer->SetActive(isQueued);
  ShowQueueTime();
}

void PanelLobbyRoom::ShowQueueTime() {
  if (!_battleBean) return;
  // Shows at least one second, so the 0 that OnOutOfQueue leaves behind appears as 1. It is also
  // called by the return button's timer event, when there may be no bean yet.
  _myTimeLabel->SetText(Utility::SecondsToTimeLeftString(std::max<double>(1, _battleBean->inQueueTime)));
}

void PanelLobbyRoom::FillMember(const Ref<Object>& row, const Member& member) const {
  WriteIn(row, "lbName", member.name.Verbatim());
  WriteIn(row, "lbGangName", member.gangName.Verbatim());
  row->FindDeep("isLeader")->SetActive(member.roleId == _data->leaderId);
  row->FindDeep("icon")->Get<TextureWidget>()->SetTexture(
      IconBundleManager::Get(IconBundleType::icon_hero, member.avatar.Stored()));
  // A level without a config row is logged, and the row is filled all the same.
  const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>().Get(member.level);
  if (!level) Log::Error("Error Level data");
  row->FindDeep("lbLevel")->Get<SpriteWidget>()->SetSprite(level ? level->icon.Stored() : "");
}

// The members.

void PanelLobbyRoom::OnPlayerItemClick(Ref<Object> row) {
  const Member& member = _members.Of(row);
  const int64_t id = member.roleId, ownId = GameLobbyManager::EnterBattleData.roleId;
  PlayerMenu menu(id, member.name.Stored());
  if (id != ownId && _data->leaderId == ownId) {
    // The callbacks hold the id and not the member, since the list may be updated while the menu
    // is still open. Only the leader gets these two entries, and not for himself.
    menu.Add("POPUP_MENU_CHANGE_CHIEF", {this, [this, id] { ChangeLeader(id); }});
    menu.Add("POPUP_MENU_KICK_ROOM", {this, [this, id] { Kick(id); }});
  }
  menu.Details();
  if (id != ownId) menu.AddFriend().AddBlack().Mail();
  _popMenu = menu.Show(row->WorldPosition());
}

void PanelLobbyRoom::ChangeLeader(int64_t roleId) {
  Request<LobbyRoomChangeLeaderReq>(this, {.roomId = _roomId, .targetRoleId = roleId, .battlePrototypeId = _battleId})
      .Then([this, roleId] {
        // The change is made here as soon as the lobby agrees, without waiting for a new room
        // reply. Outdating the order then keeps an older reply from bringing the former leader
        // back.
        _data->leaderId = roleId;
        _order.Outdate();
        UpdateRoom();
      })
      .Else(&GameLobbyManager::AskAfterLoss);
}

void PanelLobbyRoom::Kick(int64_t roleId) {
  Request<LobbyKickRoomReq>(this, {.roomId = _roomId, .targetRoleId = roleId, .battlePrototypeId = _battleId})
      .Then([this, roleId] {
        _data->members.RemoveIf([&](const Member& member) { return member.roleId == roleId; });
        // Otherwise a reply asked for before the kick could put the member back into the list.
        _order.Outdate();
        UpdateRoom();
        GameLobbyManager::RequestDoingBattleCopy();  // a queued room gathers again
      })
      .Else(&GameLobbyManager::AskAfterLoss);
}

void PanelLobbyRoom::OnInvite() {
  const auto invite = [this](const std::string&, int64_t roleId) {
    Request<LobbyRoomInviteReq>(this, {.targetRoleId = roleId, .roomId = _roomId, .battlePrototypeId = _battleId})
        .Then([] { UIManager::ShowErrorMessage(Localization::Get("ROOM_INVITATION_SENT"), true); });
  };
  const auto choice = PanelFriendsToSelect::Open();
  choice->SetData({this, invite}, IsGangBattle() ? PanelFriendsToSelect::Show_Gang : PanelFriendsToSelect::Show_Frind);
  _popups.push_back(choice);
}

void PanelLobbyRoom::OnLeaveRoom() {
  Request<LobbyLeaveRoomReq>(this, {.roomId = _roomId, .roomType = _roomType, .battlePrototypeId = _battleId})
      .Then(&Self::OnLeft)
      .Else(&GameLobbyManager::AskAfterLoss);
}

void PanelLobbyRoom::OnLeft() {
  _data->members.RemoveIf([](const Member& each) { return each.roleId == GameLobbyManager::EnterBattleData.roleId; });
  // The bean is the card's own, so the card sees the new state before the lobby answers the
  // request below.
  if (_battleBean) _battleBean->state = LobbyBattlecopyBean::LeftRoom;
  PanelGameLobbyReturnBtn::Instance()->ExpectChange();
  GameLobbyManager::RequestDoingBattleCopy();
  IsGangBattle() ? Monitor::QuitGangBattleRoom(_battleId) : Monitor::RoleBattleCloseGangRoom();
  OnClose();
}

// The battle.

void PanelLobbyRoom::OnBattleInfoClick() {
  const auto info = OpenPopup<PanelBattleInfo>();
  info->Init(BattleID());
  _popups.push_back(info);
}

void PanelLobbyRoom::OnSelectBattle() {
  // Does nothing before the first room reply or for an unknown battlefield.
  if (!Battlefield()) return;
  const auto copies = OpenPopup<PanelBattleCopy>();
  copies->Init(BattleID(), _roomId);
  _popups.push_back(copies);
}

void PanelLobbyRoom::OnStartBattle() {
  // Without a bean it isn't known whether to queue, cancel or enter. This click only looks for the
  // bean, and the player has to press again.
  if (!_battleBean) return CheckBattleBeanState();
  switch (_battleBean->state) {
    case LobbyBattlecopyBean::InRoom:
      return Queue();
    case LobbyBattlecopyBean::InQueue:
      return AskToLeaveQueue();
    default:
      return EnterBattle();
  }
}

void PanelLobbyRoom::Queue() {
  Request<LobbyRoomIntoQueue>(this, {.roomId = _roomId, .battlePrototypeId = _battleBean->battleId})
      .Then([this] {
        GameLobbyManager::RequestDoingBattleCopy();
        IsGangBattle() ? Monitor::StartGangBattle(_battleId) : Monitor::RoleBattleGangRoomStart();
      })
      .Else([this](int32_t) {
        OnOutOfQueue();
        GameLobbyManager::RequestDoingBattleCopy();  // the leader may have queued it already
      });
  PanelGameLobbyReturnBtn::Instance()->ExpectChange();
  // Set without waiting for the answer, so the button offers to cancel at once. If the lobby
  // refuses, OnOutOfQueue takes it back.
  _battleBean->state = LobbyBattlecopyBean::InQueue;
  _battleBean->inQueueTime = 1;
  UpdateRoomInfo();
}

void PanelLobbyRoom::AskToLeaveQueue() {
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(_battleBean->battleId);
  if (!battlefield) return;
  _battleMsb = PanelBattleMessageBox::AskToLeaveQueue(_battleBean, *battlefield, {this, &Self::OnOutOfQueue});
  // Counted when the question is put, not when the player confirms it. Only a confirmation runs
  // OnOutOfQueue.
  IsGangBattle() ? Monitor::CancelStartGangBattle(_battleId) : Monitor::RoleBattleGangRoomCancelStart();
}

void PanelLobbyRoom::OnOutOfQueue() {
  // By the time this is called the lobby may have moved the bean on, for example to Matched, and
  // that must not be turned back into InRoom.
  if (!_battleBean || _battleBean->state != LobbyBattlecopyBean::InQueue) return;
  _battleBean->state = LobbyBattlecopyBean::InRoom;
  _battleBean->inQueueTime = 0;
  PanelGameLobbyReturnBtn::Instance()->SetBattleState(_roomType, _battleBean);
}

void PanelLobbyRoom::EnterBattle() {
  constexpr int AUTO_ENTER_SECONDS = 3;
  // Copied before OnClose, because nothing of this panel should be needed once it is closed.
  const LobbyBattlecopyBean copy = *_battleBean;
  OnClose();
  if (const auto summary = OpenPopup<PanelEnterBattleSummary>({.isDimming = false})) {
    summary->SetData(copy, {}, AUTO_ENTER_SECONDS);
  }
}

}  // namespace kx
