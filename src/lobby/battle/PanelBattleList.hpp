#pragma once

#include <vector>

#include "lobby/battle/PanelBattleListItem.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

/// The battles of one kind to choose from, and the ways into them: alone, with a room, or on with what the role has
/// begun.
class PanelBattleList : public Component {
  COMPONENT_CLASS(PanelBattleList);

 public:
  /// Shows the battles that the lobby offers now: 1 personal ones, 2 those of alliances.
  void RequestBattleList(int32_t type);

 private:
  using BattleCopy = GameLobbyManager::BattleCopy;
  using LobbyBattles = lobby::protocol::battle::LobbyBattles;
  using Battle = PanelBattleListItem::PanelBattleListItemData;
  enum class BtnState {
    BattleFinish,
    RoleBattle,
    QuitQueue,
    CreateRoom,
    JoinRoom,
    ViewRoom,
    EnterBattle,
    JoinBattle,
    None
  };

  void Wake() override;
  void Start() override;
  void Frame() override;
  void OnChooseBattleTypeRep(const List<LobbyBattles>& offers);
  void OnLobbyRoleIntoPveRep(const lobby::protocol::battle::LobbyRoleIntoPveRep::Data& reply);
  void OnSelectBattleChanged(int selectIdx);
  void OnBattleChange();
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& reply);
  void HandleOnRoomNumChange(int32_t, int32_t) { RenewOffers(); }  ///< the news doesn't say of which battle
  void RenewOffers();

  void OnQuickInClick();
  void OnInviteClick();
  void OnSingleBtnClick();
  void OnLeftBtnClick() { _dragContainer->LoacationCard(_selectIdx - 1); }
  void OnRightBtnClick() { _dragContainer->LoacationCard(_selectIdx + 1); }
  void OnBattleInfoClick();
  void OnReturnClick() { GameLobbyManager::OnReturnBtnClick(); }

  Battle* Selected();
  /// The role's copy of a battlefield; none when it has none.
  static BattleCopy FindCopy(const path::BattlefieldLegacy& battlefield);
  BtnState GetBtnState(const Battle& battle) const;
  /// Whether the role has begun another battle of this kind.
  bool IsBusyElsewhere(const Battle& battle) const;
  void UpdateBtns();
  void JoinRoom();
  void RequestOpenRoom();
  void CreateRoom(const path::BattlefieldLegacy& bf);
  void OnRefused(int32_t code);
  /// Puts a copy in this state on the card, until the lobby tells of the real one.
  void PutPlaceholder(int32_t state, int64_t roomId = 0);

  Ref<Label> _title;
  Ref<SpecialDragContainer> _dragContainer;
  Ref<Object> _left, _right, _empty, _info;
  Ref<Button> _roomBtn, _quickBtn, _mainBtn;

  int32_t _type = 0;  ///< of the battles that the player has come for
  std::vector<Battle> _battles;
  AnswerOrder _order;  ///< of their offers
  int _selectIdx = 0;
  bool _isMoving = false;  ///< the cards turn, and the buttons wait
  BtnState _btnState = BtnState::None;
};

}  // namespace kx
