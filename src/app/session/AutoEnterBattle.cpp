#include "app/session/AutoEnterBattle.hpp"

#include "app/scenes/Logo.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "ui/Request.hpp"

namespace kx {

using lobby::protocol::battle::LobbySingleRoleIntoQueue;
using lobby::protocol::battle::RoleDoingBattlecopyListRep;
using lobby::protocol::battle::RoleDoingBattlecopyListReq;

COMPONENT(AutoEnterBattle) {}

void AutoEnterBattle::Wake() {
  SocketWorker::AddProtListener<RoleDoingBattlecopyListRep>(this, &Self::OnRoleDoingBattlecopyListRep);
}

void AutoEnterBattle::Init(int32_t battleId, bool notInQueue) {
  _battleId = battleId;
  GameDataManager::IsIWaitEnterBattle = true;  // also after a new start of the client
  notInQueue ? EnterQueueRequest() : RequestRoleDoingBattlecopyList();
}

void AutoEnterBattle::EnterQueueRequest() {
  constexpr int32_t ALREADY_QUEUED = 243;
  GameDataManager::IsWaitIntoQueue = true;
  // Who asks a second time is told that he is in it.
  Request<LobbySingleRoleIntoQueue>(this, {.battlefieldPrototypeId = _battleId},
                                    {.isMasked = false, .isRepeated = true})
      .Then(&Self::RequestRoleDoingBattlecopyList)
      .Else([this](int32_t code) {
        if (code == ALREADY_QUEUED) return RequestRoleDoingBattlecopyList();
        _isRefused = true;
      });
}

void AutoEnterBattle::RequestRoleDoingBattlecopyList() {
  Request<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

/// A role that has just queued may not be in the list yet.
void AutoEnterBattle::OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply) {
  constexpr float PERIOD = 5;
  const bool isReady = !reply.battlecopyList.IsEmpty() && !reply.battlecopyList.First().ip.IsEmpty() &&
                       reply.battlecopyList.First().id >= 1;
  if (isReady) {
    _bean = reply.battlecopyList.First();
  } else {
    CancelCalls(&Self::RequestRoleDoingBattlecopyList);
    CallLater(&Self::RequestRoleDoingBattlecopyList, PERIOD);
  }
}

/// Whatever comes of it, the next start leads to the lobby: no battle that can't be entered keeps the player out.
Task AutoEnterBattle::ProcessEnterBattle() {
  constexpr double LONGEST_WAIT = 60;
  const double end = World::Current().GameTime() + LONGEST_WAIT;
  co_await Until([&] { return _bean || _isRefused || World::Current().GameTime() > end; });
  GameDataManager::IsIWaitEnterBattle = false;
  GameDataManager::IsWaitIntoQueue = false;
  _bean ? GameLobbyManager::EnterBattleScene(*_bean) : Logo::Reload();
}

}  // namespace kx
