#include "ui/Request.hpp"

#include <algorithm>

#include "app/session/ConnectErrorCode.hpp"
#include "battlefield/session/once_in_battle.hpp"
#include "protocol/client/common.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/pay.hpp"
#include "protocol/lobby/push.hpp"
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
using lobby::protocol::pay::GetDailyBoonUIRep;
using lobby::protocol::pay::GetDailyBoonUIReq;
using lobby::protocol::push::LobbyPushReplyReq;
using ls::protocol::common::RequestRes;

/// Orders to a works: some servers tell its new state, others only that it's done. `Else` asks for the state then.
bool EndsWithAnyResult(int32_t request) {
  return request == ManufactureReq::PROTOCOL_TYPE || request == CancelQueueReq::PROTOCOL_TYPE;
}

/// Some lobbies say nothing to it. Who asks goes on all the same, and the player isn't told.
bool NeedsAnswer(int32_t request) { return request != LobbyPushReplyReq::PROTOCOL_TYPE; }

double Now() { return World::Current().GameTime(); }

}  // namespace

COMPONENT(Requests) {}

Requests::Requests() : _awaited(UIManager::WAITING_SECONDS) {}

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
  if (replyId) SocketWorker::AddProtListener(replyId, ProtocolDelegate(self.Get(), &Self::OnReply));
  self->Ask(++self->_latest, pending);
  if (pending->isMasked) UIManager::BeginWaiting(self, UIWaitingEndType::Never);
}

/// Whoever asks again when he hears that no answer came doesn't do so in every frame. The player takes his time anyway.
void Requests::Ask(int id, const std::shared_ptr<Pending>& pending) {
  constexpr double PAUSE = 5;
  pending->question.pause = pending->isMasked ? 0 : PAUSE;
  pending->number = pending->send();
  _awaited.Ask(id, pending->question, pending->number, Now());
  _pending[id] = pending;
}

/// Ends a request, if it still waits.
std::shared_ptr<Requests::Pending> Requests::Take(int id) {
  const auto node = _pending.extract(id);
  EndMask();
  return node ? node.mapped() : nullptr;
}

/// Unless somebody else waits.
void Requests::EndMask() {
  const auto isMasked = [](auto& each) { return each.second->isMasked; };
  if (std::ranges::none_of(_pending, isMasked)) UIManager::EndWaiting(this);
}

void Requests::ForgetBattle() {
  const auto self = UIManager::Instance()->GetObject().Get<Requests>();
  if (!self) return;
  self->_awaited.ForgetSocket();
  std::erase_if(self->_pending, [](auto& each) { return each.second->number == 0; });
  self->EndMask();
}

// Answers.

void Requests::OnReply(const SharedRecord& reply) {
  const auto pending = Take(_awaited.TakeReply(reply.GetType(), SocketWorker::Answered(), Now()));
  if (!pending) return;
  const int32_t code = pending->result(reply);
  if (pending->always) {
    pending->always(reply);
  } else if (code == 0) {
    pending->then(reply);
  } else {
    ErrCodeManager::ShowServerError(code, false);
  }
  if (code != 0) pending->otherwise(code);
}

/// The general result answers requests without a reply of their own, and those that were refused.
void Requests::Finish(int32_t request, int32_t code) {
  // A battle's server may still send the reply. The lobby answers each request once.
  const bool isOfLobby = request >> 16 == LobbyRequestRes::PROTOCOL_TYPE >> 16;
  const bool endsAnyway = EndsWithAnyResult(request);
  const bool isLast = code != 0 || isOfLobby || endsAnyway;
  const auto pending = Take(_awaited.TakeResult(request, isLast, SocketWorker::Answered(), Now()));
  if (!pending) return;
  if (code != 0 || endsAnyway) return pending->otherwise(code);  // `ErrCodeManager` has told the player of a refusal
  if (!pending->question.reply) pending->then({});
}

/// A server may answer with a message that the asker didn't expect; those who listen for it have got it.
void Requests::OnAnswered(uint32_t number) {
  const auto pending = Take(_awaited.TakeOther(number, Now()));
  if (pending && !pending->question.reply) pending->then({});
}

// Answers that don't come.

void Requests::Frame() {
  for (const int id : _awaited.InVain(Now())) {
    const bool isMissed = IsMasked(id) && NeedsAnswer(_pending.at(id)->question.request);
    isMissed ? _told.push_back(id) : GoOnUnanswered(id);
  }
  if (!_told.empty() && !_telling.IsRunning()) _telling = Run(TellPlayer());
}

Task Requests::TellPlayer() {
  co_await UIManager::TellOfNoAnswer(ConnectErrorCode::WaitingTimeOut);
  AskForMoney();
  for (const int id : std::exchange(_told, {})) GoOnUnanswered(id);
}

/// Asks again, or says to who has asked that no answer came.
void Requests::GoOnUnanswered(int id) {
  const auto pending = Take(id);
  if (!pending) return;
  // Others wait in vain, too, and have been named only once.
  Guard("no answer", [&] {
    if (!pending->question.isRepeated) {
      pending->otherwise(NO_ANSWER);
    } else if (pending->owner && !IsAskedAnew(*pending)) {
      pending->isMasked = false;
      Ask(id, pending);
    } else {
      _awaited.GiveUp(id);
    }
  });
}

bool Requests::IsMasked(int id) const {
  const auto found = _pending.find(id);
  return found != _pending.end() && found->second->isMasked;
}

/// Windows that were opened several times may ask through somebody who lasts.
bool Requests::IsAskedAnew(const Pending& pending) const {
  return std::ranges::any_of(_pending, [&](auto& each) {
    const Pending& other = *each.second;
    return other.question.isRepeated && other.owner == pending.owner && other.question.text == pending.question.text;
  });
}

/// What the player owns may have changed without an answer.
void Requests::AskForMoney() {
  if (GameLobbyManager::IsTeachBattle || !GameLobbyManager::IsLogined()) return;
  const RequestOptions quietly{.isMasked = false, .isRepeated = true};
  Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(this, {}, quietly);
  Request<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, quietly);  // names the horns, too
  OnceInBattle([] { Tell<ls::protocol::market::UpdateGemReq>({}); });
}

}  // namespace kx
