#include "ui/Request.hpp"

#include <algorithm>

#include "app/session/ConnectErrorCode.hpp"
#include "battlefield/session/once_in_battle.hpp"
#include "protocol/client/common.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/market.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace ls::protocol::army;
using namespace ls::protocol::army::supplyArmy;
using client::protocol::common::RequestPosRes;
using lobby::protocol::common::LobbyRequestRes;
using lobby::protocol::login::LobbySynRoleInfoRep;
using lobby::protocol::login::LobbySynRoleInfoReq;
using ls::protocol::common::RequestRes;

/// Orders to a works: some servers tell its new state, others only that it's done. `Else` asks for the state then.
bool EndsWithAnyResult(int32_t request) {
  return request == ManufactureReq::PROTOCOL_TYPE || request == CancelQueueReq::PROTOCOL_TYPE;
}

}  // namespace

COMPONENT(Requests) {}

void Requests::Wake() {
  SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnResult<LobbyRequestRes::Data>);
  SocketWorker::AddProtListener<RequestRes>(this, &Self::OnResult<RequestRes::Data>);
  SocketWorker::AddProtListener<RequestPosRes>(this, &Self::OnResult<RequestPosRes::Data>);
  SocketWorker::AddProtListener<CreateArmyRes>(this, &Self::OnResultOf<CreateArmy, CreateArmyRes>);
  SocketWorker::AddProtListener<CancelCreateArmyRes>(this, &Self::OnResultOf<CancelCreateArmy, CancelCreateArmyRes>);
  SocketWorker::AddProtListener<SupplyArmyRep>(this, &Self::OnResultOf<SupplyArmyReq, SupplyArmyRep>);
  SocketWorker::AddProtListener<CancelSupplyArmyRep>(this, &Self::OnResultOf<CancelSupplyArmyReq, CancelSupplyArmyRep>);
  SocketWorker::AddProtListener<UpLevelArmyRep>(this, &Self::OnResultOf<UpLevelArmyReq, UpLevelArmyRep>);
  SocketWorker::AddProtListener<CancelUpLevelArmyRep>(this,
                                                      &Self::OnResultOf<CancelUpLevelArmyReq, CancelUpLevelArmyRep>);
  SocketWorker::OnAnswered.Add(this, &Self::OnAnswered);
  SocketWorker::OnUnanswered.Add(this, &Self::OnUnanswered);
}

void Requests::Send(const std::shared_ptr<Pending>& pending, int32_t replyId) {
  const auto self = UIManager::Instance()->GetObject().GetOrAdd<Requests>();
  const auto isSame = [&](auto& other) { return !other->news.empty() && other->news == pending->news; };
  std::erase_if(self->_overdue, isSame);  // either answer will do
  if (replyId) SocketWorker::AddProtListener(replyId, ProtocolDelegate(self.Get(), &Self::OnReply));
  self->_pending.push_back(pending);
  if (pending->options.isMasked) UIManager::BeginWaiting(self, UIWaitingEndType::Never);
  pending->time = World::Current().GameTime();
  pending->number = pending->send();
}

void Requests::ForgetBattle() {
  const auto self = UIManager::Instance()->GetObject().Get<Requests>();
  if (!self) return;
  std::erase_if(self->_pending, [](auto& pending) { return pending->number == 0; });
  self->_overdue.clear();
  self->EndMask();
}

/// Ends the request that is being answered. HTTP says which; over a socket, servers answer requests alike in their
/// order. None when that one was given up: its answer changes nothing now, and isn't that to a later request either.
template <class Test>
std::shared_ptr<Requests::Pending> Requests::TakeAnswered(Test isAlike) {
  const uint32_t number = SocketWorker::Answered();
  const auto isAnswered = [&](auto& p) { return isAlike(*p) && (number == 0 || p->number == number); };
  if (const auto late = std::ranges::find_if(_overdue, isAnswered); late != _overdue.end()) {
    _overdue.erase(late);
    for (const auto& next : _pending) {
      if (isAlike(*next)) Doubt(*next);
    }
    return nullptr;
  }
  const auto found = std::ranges::find_if(_pending, isAnswered);
  if (found == _pending.end()) return nullptr;
  const auto pending = *found;
  if (pending->isGivenUp && !pending->options.isRepeated) {
    pending->reply = nullptr;  // takes no second answer, which would belong to a later request
    pending->request = 0;
    return nullptr;
  }
  End(pending);
  return pending;
}

void Requests::OnReply(const SharedRecord& reply) {
  const auto pending = TakeAnswered([&](const Pending& p) { return p.reply == &reply.GetType(); });
  if (!pending) return;
  const int32_t code = pending->result(reply);
  if (pending->always) return pending->always(reply);
  if (code == 0) return pending->then(reply);
  ErrCodeManager::ShowServerError(code, false);
  pending->otherwise(code);
}

/// The general result answers requests without a reply of their own, and those that were refused.
void Requests::Finish(int32_t request, int32_t code) {
  // A battle's server may still send the reply. The lobby answers each request once.
  const bool isOfLobby = request >> 16 == LobbyRequestRes::PROTOCOL_TYPE >> 16;
  const bool endsAnyway = EndsWithAnyResult(request);
  const bool isLast = code != 0 || isOfLobby || endsAnyway;
  const auto pending = TakeAnswered([&](const Pending& p) { return p.request == request && (isLast || !p.reply); });
  if (!pending) return;
  if (code != 0 || endsAnyway) return pending->otherwise(code);  // `ErrCodeManager` has told the player of a refusal
  if (!pending->reply) pending->then({});
}

void Requests::End(const std::shared_ptr<Pending>& pending) {
  std::erase(_pending, pending);
  EndMask();
}

/// Unless somebody else waits.
void Requests::EndMask() {
  const auto isMasked = [](auto& pending) { return pending->options.isMasked; };
  if (std::ranges::none_of(_pending, isMasked)) UIManager::EndWaiting(this);
}

// Answers that don't come.

std::shared_ptr<Requests::Pending> Requests::Find(uint32_t number) const {
  const auto found = std::ranges::find(_pending, number, [](auto& pending) { return pending->number; });
  return found == _pending.end() ? nullptr : *found;
}

/// A server may answer with a message that the asker didn't expect; those who listen for it have got it.
void Requests::OnAnswered(uint32_t number) {
  const auto pending = Find(number);
  if (!pending || pending->isGivenUp) return;
  End(pending);
  if (!pending->reply) pending->then({});
}

void Requests::OnUnanswered(uint32_t number) {
  if (const auto pending = Find(number)) pending->isLost = true;
}

/// Whoever asks again when he hears that no answer came doesn't do so in every frame.
constexpr double PAUSE = 5;

void Requests::Frame() {
  if (_pending.empty()) return;
  const double now = World::Current().GameTime();
  for (const auto& pending : std::vector(_pending)) {
    const bool isLate = now - pending->time >= UIManager::WAITING_SECONDS;
    const bool isOver = isLate || (pending->isLost && now - pending->time >= PAUSE);
    if (pending->options.isMasked) {
      pending->isGivenUp |= isLate || pending->isLost;
    } else if (isOver && pending->options.isRepeated) {
      AskAgain(pending);
    } else if (isOver) {
      End(pending);
      pending->otherwise(NO_ANSWER);
    }
  }
  EndMask();
  const bool isAnyGivenUp = std::ranges::any_of(_pending, [](auto& pending) { return pending->isGivenUp; });
  if (isAnyGivenUp && !_givingUp.IsRunning()) _givingUp = Run(GiveUp());
}

void Requests::AskAgain(const std::shared_ptr<Pending>& pending) {
  std::erase(_pending, pending);
  _pending.push_back(pending);  // which stand in the order of their sending, as the answers over a socket do
  pending->options.isMasked = pending->isLost = pending->isGivenUp = false;
  pending->time = World::Current().GameTime();
  pending->number = pending->send();
}

/// Tells the player, and asks anew for what he owns.
Task Requests::GiveUp() {
  co_await UIManager::TellOfNoAnswer(ConnectErrorCode::WaitingTimeOut);
  for (const auto& pending : std::vector(_pending)) {
    if (pending->isGivenUp && pending->options.isRepeated) AskAgain(pending);
  }
  const auto lost = std::ranges::stable_partition(_pending, [](auto& pending) { return !pending->isGivenUp; });
  const std::vector<std::shared_ptr<Pending>> givenUp(lost.begin(), lost.end());
  _pending.erase(lost.begin(), lost.end());
  AskForMoney();
  for (const auto& pending : givenUp) KeepPlace(pending);
  for (const auto& pending : givenUp) pending->otherwise(NO_ANSWER);
  EndMask();
}

/// What still comes for it over a socket finds it ahead of later requests. Where its answer may have come already, no
/// request alike keeps a place, so that one that is never answered costs only the next one its answer.
void Requests::KeepPlace(const std::shared_ptr<Pending>& pending) {
  if (pending->number != 0 || pending->request == 0) return;
  if (!pending->isInDoubt) return _overdue.push_back(pending);
  std::erase_if(_overdue, [&](auto& other) {
    return other->request == pending->request || (other->reply && other->reply == pending->reply);
  });
}

/// An answer went to an earlier request. Its own follows at once; otherwise that was it, and the earlier one's is lost.
void Requests::Doubt(Pending& pending) {
  pending.isInDoubt = true;
  pending.time = std::min(pending.time, World::Current().GameTime() - UIManager::WAITING_SECONDS + PAUSE);
}

void Requests::AskForMoney() {
  if (GameLobbyManager::IsTeachBattle || !GameLobbyManager::IsLogined()) return;
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(this, {}, {.isMasked = false, .isRepeated = true});
  OnceInBattle([] { Tell<ls::protocol::market::UpdateGemReq>({}); });
}

}  // namespace kx
