// What the lobby tells those who ask again and again.

#include "server/lobby/poll.hpp"

#include <optional>

#include "server/battle/battle.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

struct Presence {
  int64_t lastSeen = 0;  ///< server time
};

/// Of the notice about a damaged save.
struct HeardOfSave {
  std::optional<int64_t> since;  ///< server time
};

namespace {

using namespace kx::lobby::protocol::common;

void NotePresence(const Session& session) {
  int64_t& lastSeen = session.role.State<Presence>().lastSeen;
  const int64_t now = session.world.clock.Now();
  if (now - lastSeen >= MINUTE) lastSeen = now;  // each change is a reason to save the world
}

/// Who has read for a minute what has become of his save needs no more of it.
std::string NoticeFor(Session& session) {
  const World& world = session.world;
  if (!world.isKept) return "##PRACTICE_SAVE_FAILS";
  if (world.saveNotice.empty()) return world.versionNotice;
  const int64_t now = world.clock.Now();
  auto& since = session.role.State<HeardOfSave>().since;
  if (!since) since = now;
  return now - *since < MINUTE ? world.saveNotice : world.versionNotice;
}

LobbySynPoolRep::Data TellNews(World& world, const LobbySynPoolReq::Data& ask) {
  LobbySynPoolRep::Data reply;
  if (!world.IsSignedIn(ask.sessionId.Stored())) {
    reply.sessionId = "sessionError";
    return reply;
  }
  reply.sessionId = ask.sessionId;
  Session session{world, world.SignedIn(ask.sessionId.Stored())};
  NotePresence(session);
  Polled(session, reply);
  for (const auto& [key, isOn] : world.reminders[session.role.id]) reply.remindMap.Set(key, isOn);
  reply.pushMessage = RemindKey::IsOn(reply.remindMap, RemindKey::MessageNotice);
  if (const std::string notice = NoticeFor(session); !notice.empty()) reply.versionNotcie.Add(1, notice);
  return reply;
}

const Feature polling = {
    Saved<Presence>("presence"),
    On<LobbySynPoolReq, LobbySynPoolRep>(TellNews),
};

}  // namespace

bool IsPresent(const World& world, const Role& role) {
  const auto isFighting = [&](const auto& battle) {
    return !battle.second->IsOver() && battle.second->FindCommander(role.id) != nullptr;
  };
  return world.IsOnline(role.id) || (IsRivalRole(role) && std::ranges::any_of(world.battles, isFighting));
}

int64_t LastSeen(const Role& role) {
  const Presence* presence = role.FindState<Presence>();
  return std::max(role.lastLoginTime, presence ? presence->lastSeen : 0);
}

}  // namespace server
