#pragma once

#include <memory>
#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/battle.hpp"

namespace kx {

/// The lobby's ways into battles. They are called as a part of it:
///
///     GameLobbyManager::EnterSelectBattle(1);
///
/// A battle copy is one run of a battlefield. Battles are personal, type 1, or those of alliances, type 2; for each
/// type the battle cards hold the copy that the role has to do with.
class LobbyBattles {
 public:
  using LobbyBattlecopyBean = lobby::protocol::battle::LobbyBattlecopyBean;
  /// Shared with the cards, which count its times on.
  using BattleCopy = std::shared_ptr<LobbyBattlecopyBean>;

  // The way in.
  /// Enters a running copy, whose server has to be known. Where the role has no place in it yet, the lobby gives it one
  /// first.
  static void RequestEnterBattle(const LobbyBattlecopyBean& copy);
  /// The same for a copy of which only the id is known.
  static void RequestEnterBattle(int32_t id);
  /// Connects the copy's server, loads its map and changes the scene. What fails leads back to the lobby.
  static void EnterBattleScene(const LobbyBattlecopyBean& copy);
  /// The player's windows are about to close, whatever he is writing there.
  static inline auto& OnEnterBattle = PerWorld<Event<>>();
  /// Starts the client over when the player was away for so many seconds from a battle, and that is too long: the
  /// battle has gone on without him, and he joins it anew. Tells whether it does so.
  static bool RestartAfterAbsence(double seconds);
  /// The tutorial's battle, which needs no server.
  static void EnterTeachBattle();
  /// Joins a battle that the role is called to, or goes back to its own. Also declines.
  static void HandleMeetBattle(bool isAccept, int32_t battleInstanceId);

  // Answers to push messages.
  static void AcceptMeetBattle(int64_t pushMsgId);
  static void RefuseMeetBattle(int64_t pushMsgId);
  static void HandleInviteGang(bool isAccept, int64_t pushMsgId);

  /// Goes into the room that gathers for a battlefield, and shows it.
  static void ApplyJoinRoom(int32_t battlePrototypeId);
  /// Opens the result of a battle that is over; `callback` is called once its reward is collected there.
  static void ReceiveBattleReward(const LobbyBattlecopyBean& copy, Callback<> callback = {});

  // The cards.
  /// Asks the lobby for the role's copies. The answer changes every card.
  static void RequestDoingBattleCopy();
  /// For the `Else` of a request: what got no answer may have given the role a place in a battle or a room.
  static void AskAfterLoss(int32_t code);
  /// None when the role has nothing to do with such a battle.
  static BattleCopy GetBattleState(int32_t type);
  /// Does what a press of the card with this copy does; false when no card has it.
  static bool ReturnBattleByInstanceID(int32_t id);
  /// Turns the card of this type to the front.
  static void SetCardMenuPos(int32_t type);

  // What stands in the middle of the lobby: the cards, the battles to choose from, or the alliance's base.
  static void ShowGameMode();
  static void EnterSelectBattle(int32_t type);
  static void OnEnterGangScene();
  static void OnLeaveGangScene();
  /// One step back, as the player's return button does it.
  static void OnReturnBtnClick();
  static inline auto& OnEnterSelectBattle = PerWorld<Event<>>();
  static inline auto& OnLeaveSelectBattle = PerWorld<Event<>>();
  static inline auto& OnReturn =
      PerWorld<Event<bool>>();  ///< after a step back: whether it has led into the alliance's base

 private:
  static bool CheckReturnBtnState();
};

}  // namespace kx
