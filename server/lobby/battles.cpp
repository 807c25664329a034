/*
 * Answers the lobby's requests about battles: what a role may join, which copies are running, what
 * it is still part of, and how it waits, enters or returns. The handlers bound in `battleOffers`
 * share the World's `battles`, its `queue` keyed by role, and `rolesWithNewBattles`, which a
 * battle's end fills and the next poll of a role empties. Checks on honour, rooms and running
 * battles throw a Refusal before a role is queued or admitted, so a refused request leaves both as
 * they were. Enter then hands out the battle server's address.
 */
#include "server/lobby/battles.hpp"

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/role.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::battle;
using kx::lobby::protocol::gang::LobbyHandleMeetBattleRep;
using kx::lobby::protocol::gang::LobbyHandleMeetBattleReq;

// Fills what is the same for every viewer. `joinable` and `state` depend on who asks, so callers
// set them afterwards.
LobbyBattlecopyBean Describe(const World& world, const Battle& battle) {
  const std::string& address = world.addresses.battle;
  // The address has to read host:port, since the first colon parts the two fields.
  const size_t colon = address.find(':');
  LobbyBattlecopyBean copy{.id = battle.id, .battleId = battle.prototype};
  copy.ip = address.substr(0, colon);
  copy.port = address.substr(colon + 1);
  copy.joinBattleNum = static_cast<int32_t>(battle.commanders.size());
  copy.startTime = battle.StartTime();
  copy.elapsed = static_cast<int32_t>(battle.Elapsed() / 1000);
  // With no time left the progress keeps its default. Otherwise it is the share of the whole span:
  // 300 s gone and 900 s left give 300 / 1200 = 0.25.
  if (const int64_t left = battle.LeftTime()) {
    copy.progress = static_cast<float>(battle.Elapsed()) / static_cast<float>(battle.Elapsed() + left);
  }
  return copy;
}

/// The copy as somebody who takes part in it sees it.
LobbyBattlecopyBean Describe(const Commander& commander) {
  LobbyBattlecopyBean copy = Describe(commander.battle.world, commander.battle);
  copy.joinable = !commander.battle.IsOver();
  // The end is tested first, so a battle that is over shows as Ended even to a commander who never
  // entered it.
  copy.state = commander.battle.IsOver() ? LobbyBattlecopyBean::Ended
               : commander.hasEntered    ? LobbyBattlecopyBean::Running
                                         : LobbyBattlecopyBean::Matched;
  return copy;
}

/// Whether a role has still to do with a battle.
bool IsConcerned(const Commander* commander) {
  // Takes null for a role without a place. A battle that is over still concerns a commander with a
  // reward to collect, but giving up ends the concern in both cases.
  return commander && !commander->hasGivenUp && (!commander->battle.IsOver() || commander->hasReward);
}

/// The role's part in a running battle.
Commander& FindCommander(Session& session, int64_t battleId) {
  Battle* battle = session.world.FindBattle(static_cast<int32_t>(battleId));
  Commander* commander = battle ? battle->FindCommander(session.role.id) : nullptr;
  // A missing battle leaves `commander` null, and IsConcerned is false for null, so
  // `battle->IsOver()` is reached only with a battle at hand. It is still needed, because an
  // unclaimed reward keeps a finished battle of concern.
  if (!IsConcerned(commander) || battle->IsOver()) throw Refusal(NoBattle);
  return *commander;
}

/// The honour that a battlefield asks for; null when the role has it.
const kx::path::LobbyRoleBattlescoreLevel* MissingHonour(const World& world, const Role& role,
                                                         const BattlefieldLegacy& battlefield) {
  // The level is stored as numbers parted by commas, and the first one alone decides. An empty
  // list, or a level that the table lacks, asks for no honour.
  const auto levels = base::ParseNumbers(battlefield.level.Stored(), ",");
  const auto* honour =
      levels.empty() ? nullptr : world.tables.GetConfig<kx::path::TLobbyRoleBattlescoreLevel>().Get(levels[0]);
  // A score equal to the demand is enough: for 1000, a role with 999 gets the honour back as
  // missing and one with 1000 gets null.
  return honour && role.battleScore < honour->battlescore ? honour : nullptr;
}

/// Refuses a role that was never in this battle and can't have a place in it.
void CheckNewcomer(const Session& session, Battle& battle) {
  // HasRoomFor covers both a full battle and one that is over, so the second look at IsOver only
  // picks the code that the client is told.
  if (!battle.HasRoomFor(session.role.id)) throw Refusal(battle.IsOver() ? NoBattle : NotJoinable);
  if (IsFighting(session.world, session.role, battle.rules.memberType)) throw Refusal(RoomCode::Busy);
  CheckHonour(session.world, session.role, battle.rules);
  CheckNotInRoom(session.world, session.role, battle.rules.memberType);
  CheckSide(battle, session.role);
}

ChooseBattleTypeRep::Data ListOffers(Session& session, const ChooseBattleTypeReq::Data& ask) {
  constexpr int32_t MINUTES_OF_DAY = 24 * 60;
  ChooseBattleTypeRep::Data reply;
  for (const auto& [id, battlefield] : session.world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap) {
    if (battlefield.memberType != ask.type || id == OFFLINE_BATTLE) continue;
    LobbyBattles& offer = reply.battleList.Add({.name = battlefield.name, .battleId = id});
    // The limit is in minutes and rounds down to whole days: 2880 gives 2, while 1439 gives 0 and
    // adds no text.
    const int32_t days = battlefield.timeLimit / MINUTES_OF_DAY;
    if (days > 0) offer.extLeagueDes = Words("BATTLE_LASTS_DAYS", days);
    // Listeners may add their own reasons to `whyCantEnter`, so this has to run before `canEnter`
    // is worked out from it.
    BattleOffered(session, battlefield, offer);
    if (const auto* honour = MissingHonour(session.world, session.role, battlefield)) {
      offer.whyCantEnter.Add(Words("BATTLE_NEEDS_HONOUR", honour->name));
    }
    offer.canEnter = offer.whyCantEnter.IsEmpty();
  }
  return reply;
}

ShowBattlecopyListRep::Data ListCopies(Session& session, const ShowBattlecopyListReq::Data& ask) {
  ShowBattlecopyListRep::Data reply;
  for (const auto& [id, battle] : session.world.battles) {
    // Battles that are over stay in `world.battles` while they are kept there, so they have to be
    // passed over here.
    if (battle->prototype != ask.battleId || battle->IsOver()) continue;
    LobbyBattlecopyBean& copy = reply.battlecopyList.Add(Describe(session.world, *battle));
    copy.joinable = battle->HasRoomFor(session.role.id);
  }
  return reply;
}

RoleDoingBattlecopyListRep::Data ListOwnCopies(Session& session, const RoleDoingBattlecopyListReq::Data&) {
  World& world = session.world;
  RoleDoingBattlecopyListRep::Data reply{.hasReward = false};
  for (const auto& [id, battle] : world.battles) {
    const Commander* commander = battle->FindCommander(session.role.id);
    if (IsConcerned(commander)) reply.battlecopyList.Add(Describe(*commander));
  }
  // A waiting role has no battle yet, so its entry carries the prototype but no copy id.
  if (const auto found = world.queue.find(session.role.id); found != world.queue.end()) {
    const auto& [prototype, since] = found->second;
    // Times become seconds, and the wait counts from 1: after 2500 ms it reads 2 + 1 = 3.
    reply.battlecopyList.Add({.battleId = prototype,
                              .state = LobbyBattlecopyBean::InQueue,
                              .inQueueTime = (world.clock.Now() - since) / 1000 + 1,
                              .averageQueueTime = World::QUEUE_TIME / 1000});
  }
  // Runs after the role's battles and its queue entry are in, so what listeners append comes last,
  // which is the copy that clients show.
  OwnCopiesListed(session, reply);
  return reply;
}

/// The first battle of a new role begins at once.
Code Queue(Session& session, const LobbySingleRoleIntoQueue::Data& ask) {
  World& world = session.world;
  const int32_t prototype = ask.battlefieldPrototypeId;
  const BattlefieldLegacy& battlefield = OfferedBattlefield(world, prototype);
  if (IsForAlliances(battlefield)) throw Refusal(RoomCode::OnlyAlliances);
  CheckHonour(world, session.role, battlefield);
  CheckNotInRoom(world, session.role, battlefield.memberType);
  // Looks for a place in a running battle of this very prototype. One that the role gave up
  // doesn't count, so it may queue for the same battlefield again.
  const bool isIn = std::ranges::any_of(world.battles, [&](const auto& entry) {
    const Commander* commander = entry.second->FindCommander(session.role.id);
    return entry.second->prototype == prototype && !entry.second->IsOver() && IsConcerned(commander);
  });
  // Comes before IsFighting, which would also be true for a battle of the same prototype and would
  // answer Busy instead of AlreadyQueued. A role waits for one battlefield at a time, whatever its
  // kind.
  if (isIn || world.queue.contains(session.role.id)) return AlreadyQueued;
  if (IsFighting(world, session.role, battlefield.memberType)) throw Refusal(RoomCode::Busy);
  if (session.role.isNamed) {
    world.queue[session.role.id] = {prototype, world.clock.Now()};
  } else {
    world.BattleFor(session.role, prototype).Admit(session.role);
  }
  return Success;
}

Code LeaveQueue(Session& session, const LobbyRoleCancelQueueReq::Data&) {
  // `erase` gives the number of entries removed, 0 or 1, so one call both leaves the queue and
  // tells whether the role was in it.
  return session.world.queue.erase(session.role.id) > 0 ? Success : NotQueued;
}

EnterBattlecopyRep::Data Enter(Session& session, const EnterBattlecopyReq::Data& ask) {
  auto& [world, role] = session;
  Battle* battle = world.FindBattle(ask.id);
  if (!battle) throw Refusal(NoBattle);
  // A role that already has a place skips the newcomer's checks, so a full battle doesn't keep it
  // from coming back.
  if (!battle->FindCommander(role.id)) {
    CheckNewcomer(session, *battle);
    battle->Admit(role);
    if (!IsForAlliances(battle->rules)) world.queue.erase(role.id);  // it would lead into a second one
  }
  // Called for its refusal alone: a role that gave up still has its commander and so passed the
  // branch above, but must not get the address.
  FindCommander(session, ask.id);
  return {.id = battle->id, .addr = world.addresses.battle, .battleId = battle->prototype};
}

/// A role goes back to its battle, or answers the call to one of its alliance, where it gets its place on entering.
LobbyHandleMeetBattleRep::Data Return(Session& session, const LobbyHandleMeetBattleReq::Data& ask) {
  auto& [world, role] = session;
  Battle* battle = world.FindBattle(static_cast<int32_t>(ask.instanceId));
  // True only for a role without a place in a running alliance battle. It is kept in a variable
  // because it decides both the checks and the form of the reply.
  const bool isCalled = battle && !battle->IsOver() && IsForAlliances(battle->rules) && !battle->FindCommander(role.id);
  if (ask.join && isCalled) CheckNewcomer(session, *battle);  // first: who can't follow a call yet keeps it
  // The call is answered either way, so its kept push goes on joining and on declining alike. Only
  // the push for this battle is dropped.
  role.State<Pushes>().kept.RemoveIf([&](const KeptPush& push) {
    return push.Type() == PushMsgType::JoinChallengedBattle && push.params.battleInstanceId == ask.instanceId;
  });
  if (!ask.join) throw Refusal(Success);  // the reply itself would lead the client into the battle
  // A called role isn't admitted here, so FindCommander would refuse it; CopyFor describes the
  // battle without a commander.
  return {isCalled ? CopyFor(role, *battle) : Describe(FindCommander(session, ask.instanceId))};
}

void TellOfNewBattles(Session& session, LobbySynPoolRep::Data& news) {
  // `erase` gives 1 once and 0 afterwards, so a single poll carries the news. Adding keeps what
  // other listeners have put there.
  news.isRefreshRoleActiveBattles += static_cast<int32_t>(session.world.rolesWithNewBattles.erase(session.role.id));
}

/// Who is in the lobby meanwhile would be offered the way back into a battle that is over.
void TellOfEnd(Battle& battle) {
  for (const auto& [id, commander] : battle.commanders) battle.world.rolesWithNewBattles.insert(id);
}

const Feature battleOffers = {
    When(Polled, TellOfNewBattles),
    When(BattleEnds, TellOfEnd),
    On<ChooseBattleTypeReq, ChooseBattleTypeRep>(ListOffers),
    On<ShowBattlecopyListReq, ShowBattlecopyListRep>(ListCopies),
    On<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(ListOwnCopies),
    On<LobbySingleRoleIntoQueue>(Queue),
    On<LobbyRoleCancelQueueReq>(LeaveQueue),
    On<EnterBattlecopyReq, EnterBattlecopyRep>(Enter),
    On<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(Return),
};

}  // namespace

// The reference points into the world's tables, so it is good only as long as they are.
const BattlefieldLegacy& OfferedBattlefield(const World& world, int32_t prototype) {
  const auto* battlefield = world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(prototype);
  if (!battlefield || prototype == OFFLINE_BATTLE) throw Refusal(NoBattle);
  return *battlefield;
}

bool IsForAlliances(const BattlefieldLegacy& battlefield) { return battlefield.memberType != 1; }

void CheckHonour(const World& world, const Role& role, const BattlefieldLegacy& battlefield) {
  if (MissingHonour(world, role, battlefield)) throw Refusal(HonourTooLow);
}

bool IsFighting(const World& world, const Role& role, int32_t memberType) {
  return std::ranges::any_of(world.battles, [&](const auto& entry) {
    Battle& battle = *entry.second;
    // Since the battle is still running, an unclaimed reward plays no part in IsConcerned here:
    // what counts is a place that wasn't given up.
    return battle.rules.memberType == memberType && !battle.IsOver() && IsConcerned(battle.FindCommander(role.id));
  });
}

LobbyBattlecopyBean CopyFor(const Role& role, Battle& battle) {
  // A commander gets its own state, and may join even when the battle has no more room. Others
  // depend on HasRoomFor.
  if (const Commander* commander = battle.FindCommander(role.id)) return Describe(*commander);
  LobbyBattlecopyBean copy = Describe(battle.world, battle);
  copy.joinable = battle.HasRoomFor(role.id);
  return copy;
}

}  // namespace server
