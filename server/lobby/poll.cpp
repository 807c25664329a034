// What the lobby tells those who ask again and again.

#include "protocol/lobby/common.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::common;

LobbySynPoolRep::Data TellNews(World& world, const LobbySynPoolReq::Data& ask) {
  LobbySynPoolRep::Data reply;
  reply.sessionId = world.IsSignedIn(ask.sessionId.Stored()) ? ask.sessionId : "sessionError";
  return reply;
}

const Handlers handlers = {On<LobbySynPoolReq, LobbySynPoolRep>(TellNews)};

}  // namespace
}  // namespace server
