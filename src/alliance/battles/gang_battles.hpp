#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"

/// What the alliance's page of battles and the season's window have in common.
namespace kx {

namespace path {
struct BattlefieldLegacy;
}
using lobby::protocol::gang::GangBattleBean;

/// `GangBattleBean::state`.
struct GangBattleState {
  enum : int32_t { Prepare = 1, Open = 2, Waiting = 3, Closed = 4, Quit = 5 };
};

/// Writes "lbName" and "icon" of a row. Null, with a line in the log and a blank row, for an id that names none.
const path::BattlefieldLegacy* ShowBattlefieldIn(const Ref<Object>& row, int32_t battlefieldId);
/// Whether new push messages tell of an alliance's battle, so that a list of them that is open is out of date.
bool TellOfGangBattle(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news);
/// Whether the role is in this battle's room.
bool IsInRoomOf(const GangBattleBean& battle);
/// Shows the room of a battle that hasn't begun; a role that isn't in it asks to come in first.
void GoToRoomOf(const GangBattleBean& battle);
/// Opening a battlefield costs the player's own alliance something, so he is asked first.
void ConfirmGangBattle(int32_t battlefieldId, Callback<> onYes);
/// Leads into a running battle. `onClose` is for the summary that a role sees before it first enters.
void EnterGangBattle(const GangBattleBean& battle, Callback<> onClose = {});

}  // namespace kx
