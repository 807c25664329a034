/*
 * Keeps the latest pushes of each role and tells its client of them through a list, banners and
 * the counts in each poll. SendPush stores a push, and two marks then follow it: `isAnnounced`
 * when it needs no banner any more, and `isListed` once the full list has shown it. The full list
 * sets both marks, the request for banners sets the first, and the poll counts the pushes that
 * lack them. TakePush removes a push and hands its parameters to the caller.
 */
#include "server/lobby/pushes.hpp"

#include <ranges>

#include "config/client.hpp"
#include "net/json.hpp"
#include "protocol/lobby/push.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::push;
using kx::protocol::common::LobbyPushInfo;

// At this number SendPush drops the oldest push for each new one, whether it has been listed or
// not.
constexpr size_t MOST_PUSHES = 100;

// New pushes are added at the end, hence the reversal. This is a view and not a copy: marks set
// through it land in the role's state.
auto NewestPushesFirst(Session& session) { return session.role.State<Pushes>().kept | std::views::reverse; }

LobbyPushInfo DescribePush(const KeptPush& push) {
  return {.id = push.id,
          .type = push.type,
          .time = push.time,
          .isNew = !push.isListed,
          .pos = push.place,
          .paramObj = kxio::ToJson(push.params),
          .content = push.content,
          .battleId = push.params.battlePrototypeId};
}

/// Clients never tell what the player has read, so a push is new until it has been in this list once.
LobbyPushInfoRep::Data ListPushes(Session& session, const LobbyPushInfoReq::Data&) {
  LobbyPushInfoRep::Data reply;
  for (KeptPush& push : NewestPushesFirst(session)) {
    // Described before it is marked; the other way round, `isNew` would be false for all of them.
    reply.lobbyPushInfoList.Add(DescribePush(push));
    push.isListed = push.isAnnounced = true;
  }
  return reply;
}

/// For the banner, which begins with the last one. What is older than those asked for gets none.
LobbyNewPushInfoRep::Data ListNewPushes(Session& session, const LobbyNewPushInfoReq::Data& ask) {
  LobbyNewPushInfoRep::Data reply;
  for (KeptPush& push : NewestPushesFirst(session)) {
    // Marks every push it passes, also those beyond the number asked for. With three new ones and
    // a count of 2, the newest two are sent, and the third won't come up in a later request
    // either.
    if (std::exchange(push.isAnnounced, true)) continue;
    if (std::ssize(reply.lobbyPushInfoList) < ask.count) reply.lobbyPushInfoList.Add(DescribePush(push));
  }
  return reply;
}

void CountPushes(Session& session, LobbySynPoolRep::Data& news) {
  for (const KeptPush& push : NewestPushesFirst(session)) {
    // Each mark that is missing adds 1. A push that has had its banner but hasn't been listed
    // counts in the total alone.
    news.totalPushNum += !push.isListed;
    news.newPushNum += !push.isAnnounced;
  }
}

// Without any pushes `all_of` is true, so the red point stays off.
bool HasUnlistedPush(Session& session) { return !std::ranges::all_of(NewestPushesFirst(session), &KeptPush::isListed); }

LobbyPushSettingsRep::Data TellPushSettings(Session& session, const LobbyPushSettingsReq::Data&) {
  const Pushes& pushes = session.role.State<Pushes>();
  LobbyPushSettingsRep::Data reply;
  // The role's state holds the kinds that are switched off, so one it has never touched is
  // reported as on.
  for (const auto& kind : session.world.tables.GetConfig<kx::path::TPushSwitch>()) {
    reply.innerSettingsList.Add({kind.id, !pushes.withoutBanner.Contains(kind.id)});
    if (kind.isOutPush) reply.outSettingsList.Add({kind.id, !pushes.notWhileAway.Contains(kind.id)});
  }
  return reply;
}

void ChangePushSettings(Session& session, const LobbyPushSettingChangeReq::Data& ask) {
  const auto apply = [&](const kxio::List<LobbyPushSetting>& settings, kxio::Set<int32_t>& switchedOff) {
    for (const auto& [type, isOn] : settings) {
      const auto* kind = session.world.tables.GetConfig<kx::path::TPushSwitch>().Get(type);
      // Unknown kinds, and those not meant to be edited, are skipped without a refusal, and the
      // rest of the list still applies.
      if (!kind || kind->editDisplay != 1) continue;
      isOn ? switchedOff.Remove(type) : switchedOff.Add(type);
    }
  };
  Pushes& pushes = session.role.State<Pushes>();
  apply(ask.innerChangeList, pushes.withoutBanner);
  apply(ask.outChangeList, pushes.notWhileAway);
}

std::string PushToTester(Session& session, Arguments& words) {
  // Braces are evaluated from left to right, so the type is read before `Rest` takes what remains.
  const Push push{.type = static_cast<PushMsgType>(words.Number()), .content = words.Rest()};
  return fmt::format("push {} is on its way", SendPush(session.world, session.role, push));
}

const Feature pushing = {
    Saved<Pushes>("pushes"),
    When(Polled, CountPushes),
    On<LobbyPushInfoReq, LobbyPushInfoRep>(ListPushes),
    On<LobbyNewPushInfoReq, LobbyNewPushInfoRep>(ListNewPushes),
    On<LobbyPushSettingsReq, LobbyPushSettingsRep>(TellPushSettings),
    On<LobbyPushSettingChangeReq>(ChangePushSettings),
    RedPoint(RemindKey::MessageNotice, HasUnlistedPush),
    Command("push", "TYPE TEXT", PushToTester),
};

}  // namespace

int64_t SendPush(World& world, Role& receiver, const Push& push) {
  Pushes& pushes = receiver.State<Pushes>();
  if (pushes.kept.Size() >= MOST_PUSHES) pushes.kept.RemoveAt(0);
  const auto type = static_cast<int32_t>(push.type);
  // Ids go on counting when pushes are dropped or taken, so an old id can't reach a newer push.
  pushes.kept.Add({.id = ++pushes.lastId,
                   .type = type,
                   .time = world.clock.Now(),
                   .content = push.content,
                   .params = push.params,
                   .place = push.place,
                   // Who comes back finds what he has missed in the list, not in a train of banners.
                   .isAnnounced = pushes.withoutBanner.Contains(type) || !world.IsOnline(receiver.id)});
  return pushes.lastId;
}

// Spares the player the banners of one type and place. The pushes stay in the list and count as
// unlisted, and `|=` leaves marks that are already set.
void SparePushes(Role& role, PushMsgType type, const kx::protocol::common::Vector2D& place) {
  for (KeptPush& push : role.State<Pushes>().kept)
    push.isAnnounced |= push.Type() == type && kxio::Equals(push.place, place);
}

PushParams TakePush(Role& role, int64_t id, PushMsgType type) {
  auto& kept = role.State<Pushes>().kept;
  const KeptPush* found = std::ranges::find(kept, id, &KeptPush::id);
  // The test for the end comes first, as there is no push to look at behind it. A push of another
  // type is refused just like a missing one.
  if (found == kept.end() || found->Type() != type) throw Refusal(NoPush);
  // Copied before the removal, which leaves `found` without its push. A second attempt with the
  // same id is refused, so each push can be taken once.
  PushParams params = found->params;
  kept.RemoveAt(found - kept.begin());
  return params;
}

}  // namespace server
