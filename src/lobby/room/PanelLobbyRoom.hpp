#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/session/GameLobbyManager.hpp"
#include "engine/ui.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

namespace path {
struct BattlefieldLegacy;
}
class PanelBattleMessageBox;
class PanelCommonPopupMenu;
class PanelNewChat;

/// The room in which players gather for a battle. The lobby tells who is in it; whether it gathers, waits in the queue
/// or may enter is the state of the copy on the battle card of its kind.
class PanelLobbyRoom : public SceneSingleton<PanelLobbyRoom> {
  COMPONENT_CLASS(PanelLobbyRoom);

 public:
  /// Opens it, unless a room is open already. `battleId` is the battlefield.
  static void Open(int32_t roomType, int32_t battleId, int64_t roomId);
  static bool IsInRoom() { return static_cast<bool>(Instance()); }

  /// -1 until the lobby has told of the room.
  int32_t BattleID() const { return _data ? _data->battlePrototypeId : -1; }
  int32_t RoomType() const { return _roomType; }
  int64_t RoomId() const { return _roomId; }
  void OnClose();

  /// How many alliances a battlefield takes, or "∞".
  static std::string GetGangNumLimit(const path::BattlefieldLegacy& battlefield);

 private:
  using Room = lobby::protocol::battle::LobbyRoomInfoRep::Data;
  using Member = lobby::protocol::battle::RoomMemberBean;

  void Wake() override;
  void InitData(int32_t roomType, int32_t battleId, int64_t roomId);
  bool IsGangBattle() const;
  const path::BattlefieldLegacy* Battlefield() const;

  void HandleOnRefreashRoom(bool);
  void HandleOnChange();
  void OnLobbyRoomInfoRep(const Room& room);
  void OnLobbyRequestRes(const lobby::protocol::common::LobbyRequestRes::Data& result);
  void CheckBattleBeanState();
  void JoinChat();

  void UpdateRoom();
  void UpdateRoomInfo();
  void UpdateButtons(bool hasEnough);
  void ShowQueueTime();
  void FillMember(const Ref<Object>& row, const Member& member) const;

  void OnPlayerItemClick(Ref<Object> row);
  void ChangeLeader(int64_t roleId);
  void Kick(int64_t roleId);
  void OnInvite();
  void OnLeaveRoom();
  void OnLeft();
  void OnBattleInfoClick();
  void OnSelectBattle();

  void OnStartBattle();
  void Queue();
  void AskToLeaveQueue();
  void OnOutOfQueue();
  void EnterBattle();

  Ref<Object> _leftTimeContainer;
  Ref<PanelScrollView> _grid;
  Ref<TextureWidget> _icon;
  Ref<Label> _lbName, _lbNum, _lbPeople, _lbCondition, _lbState, _lbTip, _waitLb, _myTimeLabel, _startBattle;
  Ref<Button> _btnStart, _btnLeaveRoom;
  Ref<PanelNewChat> _chat;

  Ref<PanelCommonPopupMenu> _popMenu;
  Ref<PanelBattleMessageBox> _battleMsb;
  std::vector<Ref<Component>> _popups;  ///< opened from here; they close with it

  int32_t _roomType = 0, _battleId = 0;
  int64_t _roomId = 0;
  std::optional<Room> _data;
  AnswerOrder _order;  ///< of what the lobby tells of the room
  ShownList<Member> _members;
  GameLobbyManager::BattleCopy _battleBean;  ///< the card's own
  bool _isSendRequeset = false;              ///< the cards were made to ask for it
  bool _hasAsked = false;                    ///< the lobby, for the room
};

}  // namespace kx
