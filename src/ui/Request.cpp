#include "ui/Request.hpp"

#include <algorithm>

#include "protocol/client/common.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/common.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using client::protocol::common::RequestPosRes;
using lobby::protocol::common::LobbyRequestRes;
using ls::protocol::common::RequestRes;

}  // namespace

COMPONENT(Requests) {}

void Requests::Wake() {
  SocketWorker::AddProtListener<LobbyRequestRes>(this, &Self::OnResult<LobbyRequestRes::Data>);
  SocketWorker::AddProtListener<RequestRes>(this, &Self::OnResult<RequestRes::Data>);
  SocketWorker::AddProtListener<RequestPosRes>(this, &Self::OnResult<RequestPosRes::Data>);
}

void Requests::Add(const std::shared_ptr<Pending>& pending, int32_t replyId) {
  const auto self = UIManager::Instance()->GetObject().GetOrAdd<Requests>();
  if (replyId) SocketWorker::AddProtListener(replyId, ProtocolDelegate(self.Get(), &Self::OnReply));
  pending->time = World::Current().GameTime();
  // Nobody waits for the old ones any more. Whatever comes over a socket now answers the new request.
  std::erase_if(self->_pending, [&](auto& other) { return pending->time - other->time > UIManager::WAITING_SECONDS; });
  if (!UIManager::IsWaiting()) {
    for (auto& other : self->_pending) other->isMasked = false;
  }
  self->_pending.push_back(pending);
  if (pending->isMasked) UIManager::BeginWaiting();
}

/// The request that is being answered. HTTP says which; over a socket, servers answer requests alike in their order.
template <class Test>
std::shared_ptr<Requests::Pending> Requests::FindAnswered(Test isAlike) const {
  const uint32_t number = SocketWorker::Answered();
  const auto found = std::find_if(_pending.begin(), _pending.end(),
                                  [&](auto& p) { return isAlike(*p) && (number == 0 || p->number == number); });
  return found == _pending.end() ? nullptr : *found;
}

void Requests::OnReply(const SharedRecord& reply) {
  const auto pending = FindAnswered([&](const Pending& p) { return p.reply == &reply.GetType(); });
  if (!pending) return;
  End(pending);
  const int32_t code = pending->result(reply);
  if (pending->always) return pending->always(reply);
  if (code == 0) return pending->then(reply);
  ErrCodeManager::ShowServerError(code, false);
  pending->otherwise(code);
}

/// The general result answers requests without a reply of their own, and those that were refused.
void Requests::Finish(int32_t request, int32_t code) {
  const auto pending = FindAnswered([&](const Pending& p) { return p.request == request; });
  if (!pending) return;
  // A battle's server may still send the reply. The lobby answers each request once.
  const bool isOfLobby = request >> 16 == LobbyRequestRes::PROTOCOL_TYPE >> 16;
  if (code == 0 && pending->reply && !isOfLobby) return;
  End(pending);
  if (code != 0) return pending->otherwise(code);  // `ErrCodeManager` has told the player
  if (!pending->reply) pending->then({});
}

void Requests::End(const std::shared_ptr<Pending>& pending) {
  std::erase(_pending, pending);
  const bool isMasked = std::any_of(_pending.begin(), _pending.end(), [](auto& other) { return other->isMasked; });
  if (pending->isMasked && !isMasked) UIManager::EndWaiting();
}

}  // namespace kx
