// Applying to the alliance of what is picked, and inviting its owner.

#include "analytics/Monitor.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace ls::protocol::gang;

/// Runs behind the waiting mask until the server has answered, for five seconds at most.
class RecruitingCommand : public Command {
 protected:
  static constexpr int64_t NO_GANG = -1;

  static PlayerInfo& Player() { return PlayerManager::Instance()->MainPlayer(); }
  /// Null unless it is somebody else's, in a battle in which alliances can change.
  static const PickInfo* ForeignPick() {
    // The id is tested before the owner, and callers rely on it: they read `_id->owner` without
    // another test.
    const PickInfo* pick = ActivePick();
    const bool isOpen = !GameLobbyManager::IsTeachBattle && GameLobbyManager::IsInPersonalBattle();
    return isOpen && pick && pick->_id && !pick->IsMy() ? pick : nullptr;
  }

  // A subclass that overrides this has to call it as well. Otherwise a refusal by the server would
  // go unheard, and the mask would stay until the five seconds are over.
  void Wake() override {
    SocketWorker::AddProtListener<ls::protocol::common::RequestRes>(this, &RecruitingCommand::OnError);
  }

  template <class Req>
  void Ask(const typename Req::Data& request) {
    // One request at a time: another call is dropped while the first has no answer.
    if (_waiting) return;
    _waiting = Req::PROTOCOL_TYPE;
    // This mask doesn't end by itself, so a reply, an error and the timer each have to reach
    // `EndWaiting`.
    UIManager::BeginWaiting(this, UIWaitingEndType::Never);
    Run(Waiting());
    Tell<Req>(request);
  }

  /// Ends the wait, and tells the player what came of it.
  void Conclude(int32_t result, std::string_view success) {
    // A reply that comes after six seconds finds `_waiting` already back at 0, since the timer
    // ended the wait after five, and is ignored.
    if (!_waiting) return;
    EndWaiting();
    if (result != 0) return ErrCodeManager::ShowServerError(result);
    UIManager::ShowErrorMessage(Localization::Get(success), true);
  }

 private:
  Task Waiting() {
    co_await Seconds(5);
    Refuse("CONNECTING_BUSY");
    EndWaiting();
  }

  void EndWaiting() {
    _waiting = 0;
    UIManager::EndWaiting(this);
    // Another command may have become the current one during the wait, and that one must not be
    // finished from here.
    if (IsCurrent()) Finish();
    // Stops the timer too; left running, it would cut short the wait of a later request. It comes
    // last because the timer itself also ends through here.
    StopTasks();
  }

  void OnError(const ls::protocol::common::RequestRes::Data& result) {
    // The message names the request that it answers, so errors about other requests leave this
    // wait alone.
    if (_waiting && result.reqType == _waiting) EndWaiting();
  }

  int32_t _waiting = 0;  ///< the request that has no answer yet
};

class CmdGangApply : public RecruitingCommand {
  void Wake() override {
    RecruitingCommand::Wake();
    SocketWorker::AddProtListener<BattlefieldJoinGangApplyRes>(this, &CmdGangApply::OnApply);
    SocketWorker::AddProtListener<BattlefiedlApproveGangRes>(this, &CmdGangApply::OnApprove);
  }

  bool CanRun() override {
    const PickInfo* pick = ForeignPick();
    if (!pick || pick->_gangId == NO_GANG || Player()._ganId != NO_GANG) return false;
    // `Run` sends what is stored here, so it depends on this check having passed for the current
    // pick.
    _gangId = pick->_gangId;
    return Actor::IsPlayerId(pick->_id->owner) || Actor::IsPlayerGangId(pick->_id->owner);
  }

  void Run() override {
    Ask<BattlefieldJoinGangApplyReq>({.gangId = _gangId});
    Monitor::ApplyJoinGang();
  }

  // Either of the two replies can end the wait. The first one does, and the other then finds
  // nothing waiting and shows no text.
  void OnApply(const BattlefieldJoinGangApplyRes::Data& reply) { Conclude(reply.result, "CmdGangApplyWait"); }
  void OnApprove(const BattlefiedlApproveGangRes::Data& reply) { Conclude(reply.result, "CmdGangApplyOK"); }

  int64_t _gangId = 0;
};
COMMAND(CmdGangApply);

class CmdGangInvite : public RecruitingCommand {
  void Wake() override {
    RecruitingCommand::Wake();
    SocketWorker::AddProtListener<BattlefieldGanginviteRes>(this, &CmdGangInvite::OnInvite);
  }

  bool CanRun() override {
    const PickInfo* pick = ForeignPick();
    if (!pick || pick->_gangId != NO_GANG || Player()._ganId == NO_GANG) return false;
    _roleId = pick->_id->owner;
    // An invitation goes to a role, so an object owned by an alliance as a whole doesn't qualify,
    // though applying accepts it.
    return Actor::IsPlayerId(_roleId);
  }

  void Run() override {
    Ask<BattlefieldGanginviteReq>({.roleId = Player()._id, .targetRoleId = _roleId, .gangId = Player()._ganId});
  }

  void OnInvite(const BattlefieldGanginviteRes::Data& reply) { Conclude(reply.result, "CmdGangInviteOK"); }

  int64_t _roleId = 0;
};
COMMAND(CmdGangInvite);

}  // namespace
}  // namespace kx
