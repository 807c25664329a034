#pragma once

#include <map>
#include <memory>

#include "app/session/GameLobbyManager.hpp"
#include "lobby/battle/PanelGameLobby_BattleState.hpp"
#include "protocol/gate.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

namespace path {
struct BattlefieldLegacy;
}

/// The battle cards in the middle of the lobby, one for each kind of battles. They hold the copies that the role has to
/// do with, for all screens of the lobby.
class PanelGameLobbyReturnBtn : public SceneSingleton<PanelGameLobbyReturnBtn> {
  COMPONENT_CLASS(PanelGameLobbyReturnBtn);

 public:
  using LobbyBattlecopyBean = GameLobbyManager::LobbyBattlecopyBean;
  using BattleCopy = GameLobbyManager::BattleCopy;
  using BtnTypeData = PanelGameLobby_BattleState::BtnTypeData;
  using DoingBattles = lobby::protocol::battle::RoleDoingBattlecopyListRep::Data;

  /// The kinds of battles, numbered as `BattlefieldLegacy::memberType`.
  /// The carousel holds cards of the first two only; the others would lead to windows of the lobby.
  enum BtnType : int32_t { RoleBattle = 1, GangBattle = 2, GANG = 3, RANK = 4, Training = 5 };

  /// Asks the lobby for the role's copies. The answer changes every card.
  void RequestDoingBattleCopy();
  /// The latest answer.
  const DoingBattles& Data() const { return _data; }
  /// A change of the copies has been asked for. The lobby's next answer includes it, and clears this.
  static inline auto& IsDirty = PerWorld<bool>();
  /// Says so right after it was asked for: what comes from before then doesn't count.
  void ExpectChange();

  /// The copy on a card; none when there is nothing to do.
  BattleCopy GetBattleState(int32_t type) const;
  /// The one with this id on any card.
  BattleCopy FindCopy(int32_t id) const;
  /// Whether the role has a place in this copy, and can enter without asking for one.
  bool CheckIsInBattle(const LobbyBattlecopyBean& copy) const;
  /// Puts a copy on a card, until the lobby's next answer.
  void SetBattleState(int32_t type, BattleCopy copy);
  static inline auto& OnChange = PerWorld<Event<>>();      ///< of any copy
  static inline auto& OnTimePassed = PerWorld<Event<>>();  ///< once a second, when the copies' times have changed

  /// How the alliances' season stands.
  const BtnTypeData& GetBattleData() const { return *_btnTypeData.at(GangBattle); }
  void SetHasReward(bool hasReward);

  void SetActive(bool isShow);
  void LoacationCardMenu(int32_t type) { _dragContainer->LoacationCard(type - 1); }
  bool ReturnBattleByInstanceID(int32_t id);
  /// Leads where the state of the card's copy leads to. False when there is none, so that a new battle can be chosen.
  bool HandleReturnBattleClick(int32_t type);

 private:
  void Wake() override;
  void Start() override;
  void Shown() override { RequestDoingBattleCopy(); }
  void Late() override;
  void OnRoleDoingBattlecopyListRep(const DoingBattles& reply);
  void OnRewardCollected(const lobby::protocol::battle::LobbyCollectBattlefiledRewardRes::Data& reply) {
    if (reply.retCode == 0) RequestDoingBattleCopy();
  }
  void OnLobbyGetSeasonAndRoundRep(const lobby::protocol::battle::LobbyGetSeasonAndRoundRep::Data& season);
  void OnLobbyJoinRoomRep(const lobby::protocol::battle::LobbyJoinRoomRep::Data& room);
  void OnReturnBattleClick(Ref<Object> card);
  void ReturnOrChoose(int32_t type);

  void Put(int32_t type, BattleCopy copy);
  void TakeSeason();
  void UpdateCardMenuData();
  /// Once a second.
  void Tick();
  /// Has the server of the battle at this place of the list forget the role.
  void KickOut(size_t index);
  void OnKickBattleFromLobbyRes(const gate::protocol::gate::KickBattleFromLobbyRes::Data& reply);
  void AskToReturn(const BattleCopy& copy, const std::string& battleName);
  void AskToLeaveQueue(const BattleCopy& copy, const path::BattlefieldLegacy& battlefield);

  Ref<SpecialDragContainer> _dragContainer;
  std::map<int32_t, std::shared_ptr<BtnTypeData>> _btnTypeData;
  DoingBattles _data;
  AnswerOrder _order;
  bool _isKickSelf = false;     ///< the first list has come, after which the role's old sessions are ended
  int32_t _kickNum = 0;         ///< answers of battles' servers to that
  bool _wasMember = false;      ///< of an alliance, when the list was asked for: only members hear of the season
  bool _hasAskedAgain = false;  ///< for what follows the season's latest time
};

}  // namespace kx
