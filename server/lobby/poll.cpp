// What the lobby tells those who ask again and again.

#include "protocol/lobby/common.hpp"
#include "server/handlers.hpp"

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
  const int64_t roleId = world.SignedIn(ask.sessionId.Stored()).id;
  reply.remindMap.Set(RemindKey::LikePage, !world.roles.at(roleId).hasVisitedPage);
  for (const auto& [key, isOn] : world.reminders[roleId]) reply.remindMap.Set(key, isOn);
  reply.pushMessage = RemindKey::IsOn(reply.remindMap, RemindKey::MessageNotice);
  if (!world.versionNotice.empty()) reply.versionNotcie.Add(1, world.versionNotice);
  reply.isRefreshRoleActiveBattles = static_cast<int32_t>(world.rolesWithNewBattles.erase(roleId));
  return reply;
}

const Handlers handlers = {On<LobbySynPoolReq, LobbySynPoolRep>(TellNews)};

}  // namespace
}  // namespace server
