// What the lobby tells those who ask again and again.

#include "server/lobby/occasions.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::common;

LobbySynPoolRep::Data TellNews(World& world, const LobbySynPoolReq::Data& ask) {
  LobbySynPoolRep::Data reply;
  if (!world.IsSignedIn(ask.sessionId.Stored())) {
    reply.sessionId = "sessionError";
    return reply;
  }
  reply.sessionId = ask.sessionId;
  Session session{world, world.SignedIn(ask.sessionId.Stored())};
  Polled(session, reply);
  for (const auto& [key, isOn] : world.reminders[session.role.id]) reply.remindMap.Set(key, isOn);
  reply.pushMessage = RemindKey::IsOn(reply.remindMap, RemindKey::MessageNotice);
  if (!world.versionNotice.empty()) reply.versionNotcie.Add(1, world.versionNotice);
  return reply;
}

const Feature polling = {On<LobbySynPoolReq, LobbySynPoolRep>(TellNews)};

}  // namespace
}  // namespace server
