// One alliance challenges another. The challenger pays when the battle begins; computer commanders never say no.

#include "config/battlefield.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/alliance_battles.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// The two ids identify a challenge, for `ChallengeAlliance` refuses a second one in the same
// direction while the first is open. The opposite direction is a challenge of its own. Alliances
// are kept by id because they may be gone by the time somebody answers.
struct AllianceChallenge {
  int64_t fromId = 0, toId = 0;
  int32_t prototype = 0;
  // Becomes the leader's name of the challenging side when the battle begins, which can be long
  // after that player has logged off.
  kxio::Text challenger;
  int64_t time = 0;
};

// To be read through `OpenChallenges`, which first throws out those that have lapsed.
struct AllianceChallenges {
  kxio::List<AllianceChallenge> open;
};

namespace {

using namespace kx::lobby::protocol::gang;

/// Those that nobody has answered for a day have lapsed.
kxio::List<AllianceChallenge>& OpenChallenges(World& world) {
  // No timer clears the list; each reading does. Any call may therefore remove entries, and
  // pointers from an earlier `FindChallenge` shouldn't be used after the next one.
  auto& open = world.State<AllianceChallenges>().open;
  open.RemoveIf([&](const AllianceChallenge& each) { return each.time + DAY <= world.clock.Now(); });
  return open;
}

const AllianceChallenge* FindChallenge(World& world, int64_t fromId, int64_t toId) {
  const auto& open = OpenChallenges(world);
  const auto* found =
      std::ranges::find_if(open, [&](auto& each) { return each.fromId == fromId && each.toId == toId; });
  return found == open.end() ? nullptr : found;
}

/// Rivals join a computer's alliance to fight for it, so a full one has nobody to send.
bool TakesChallenges(World& world, const Alliance& alliance) {
  const auto isComputer = [](const AllianceMember& member) { return IsComputer(member.id); };
  // With a limit of 20, an alliance of 20 computers is turned down, while 19 computers and a
  // player pass.
  if (std::ranges::count_if(alliance.members, isComputer) >= MemberLimit(alliance)) return false;
  return !alliance.disbandTime && !HasHandsFull(world, alliance);
}

// The two are measured differently. The challenger must meet every condition for opening a battle,
// gold included, while the rival only has to be free: its level, cups and gold don't matter, since
// it pays nothing.
void CheckMayMeet(World& world, const Alliance& from, const Alliance& to, int32_t prototype) {
  CheckMayOpen(world, from, OfferedBattlefield(world, prototype));
  if (!TakesChallenges(world, to) || IsEngaged(world, to, prototype)) throw Refusal(RoomCode::RivalIsBusy);
}

/// Tells the players of `readers` something that names the other alliance and the battlefield.
void PushAboutRival(World& world, const Alliance& readers, const Alliance& other, PushMsgType type, const char* key,
                    int32_t prototype, int32_t battleId = 0) {
  // One push serves all readers, since nothing in it depends on who reads it. A `battleId` of 0
  // means that there is no battle yet to go to.
  const Push push{.type = type,
                  .content = Words(key, other.name, OfferedBattlefield(world, prototype).name),
                  .params = {.fromGangId = other.id,
                             .fromGangName = other.name,
                             .battlePrototypeId = prototype,
                             .battleInstanceId = battleId}};
  for (Role* player : PlayersOf(world, readers)) SendPush(world, *player, push);
}

// Checks nothing itself. Both alliances must exist and `CheckMayMeet` must have passed just
// before, or the gold could fall below zero.
void BeginDuel(World& world, const AllianceChallenge& challenge, const kxio::Text& defender) {
  Alliance &from = *FindAlliance(world, challenge.fromId), &to = *FindAlliance(world, challenge.toId);
  from.gold -= OpeningCost(world, challenge.prototype);
  Battle& battle = world.BeginBattle(challenge.prototype);
  // Set before any room can look for a battle: `TakesRoom` passes over duels, and without this
  // mark a third alliance could be matched into it.
  battle.State<BattleSides>().isDuel = true;
  AddSide(battle, from.id, challenge.challenger);
  WriteOpeningCost(battle, from, challenge.challenger);
  AddSide(battle, to.id, defender);
  // Each side is told about the other, hence the pair in both orders. The new battle is also
  // marked for the players' lists.
  for (const auto& [readers, other] : {std::pair{&from, &to}, {&to, &from}}) {
    PushAboutRival(world, *readers, *other, PushMsgType::JoinChallengedBattle, "PUSH_DUEL_BEGINS", battle.prototype,
                   battle.id);
    for (const Role* player : PlayersOf(world, *readers)) world.rolesWithNewBattles.insert(player->id);
  }
}

LobbyMeetbattleChallengeListRep::Data ListChallengeable(Session& session,
                                                        const LobbyMeetbattleChallengeListReq::Data&) {
  World& world = session.world;
  const Alliance& own = OwnAlliance(world, session.role);
  LobbyMeetbattleChallengeListRep::Data reply;
  int32_t place = 0;
  for (const Alliance* other : RankedAlliances(world)) {
    // Counts before the own alliance is skipped, so that the places stay those of the full
    // ranking: for the alliance in second place, the list goes 1, 3, 4.
    ++place;
    if (other == &own) continue;
    ChallengableGangBean& bean = reply.challengable.Add({.ranklistPosition = place,
                                                         .id = std::to_string(other->number),
                                                         .gangId = other->id,
                                                         .gangName = other->name,
                                                         .leaderName = CommanderOf(world, other->Chief().id).name,
                                                         .badge = other->badge,
                                                         .curMemberCnt = static_cast<int32_t>(other->members.Size()),
                                                         .maxMemberCnt = MemberLimit(*other),
                                                         .power = StrengthOf(world, *other)});
    if (!TakesChallenges(world, *other)) bean.state = ChallengableGangBean::eBusy;
    // Comes after the test for being busy and overrides it: a rival that the asker has already
    // challenged shows as such even when it has its hands full.
    if (FindChallenge(world, own.id, other->id)) bean.state = ChallengableGangBean::eApplied;
  }
  return reply;
}

Code ChallengeAlliance(Session& session, const LobbyMeetbattleChallengeReq::Data& ask) {
  auto& [world, role] = session;
  const Alliance& own = AllianceWith(world, role, Right::OpenBattle);
  const Alliance* other = FindAlliance(world, ask.targetGangId);
  if (!other || other == &own) throw Refusal(AllianceCode::NoSuchAlliance);
  const int32_t prototype = ask.battlefieldProtptypeId;
  if (!IsForAlliances(OfferedBattlefield(world, prototype))) return NoBattle;
  if (FindChallenge(world, own.id, other->id)) throw Refusal(RoomCode::AlreadyChallenged);
  CheckMayMeet(world, own, *other, prototype);
  const AllianceChallenge challenge{own.id, other->id, prototype, role.name, world.clock.Now()};
  // A computer chief accepts on the spot, so this challenge never enters the open list and can't
  // lapse. The chief's name stands as the defender's.
  if (const int64_t chief = other->Chief().id; IsComputer(chief)) {
    BeginDuel(world, challenge, CommanderOf(world, chief).name);
  } else {
    OpenChallenges(world).Add(challenge);
    // Goes to all players of the rival, though only those with the right to open battles can
    // answer it, as `ChallengeInPush` checks.
    PushAboutRival(world, *other, own, PushMsgType::BeChallenged, "PUSH_CHALLENGED", prototype);
  }
  return Success;
}

/// The challenge that a push tells of, for somebody who may answer it. The push of one that has lapsed goes.
AllianceChallenge ChallengeInPush(Session& session, int64_t pushId) {
  auto& [world, role] = session;
  const Alliance& own = AllianceWith(world, role, Right::OpenBattle);
  const auto& kept = role.State<Pushes>().kept;
  const KeptPush* push = std::ranges::find(kept, pushId, &KeptPush::id);
  if (push == kept.end() || push->Type() != PushMsgType::BeChallenged) throw Refusal(NoPush);
  const AllianceChallenge* challenge = FindChallenge(world, push->params.fromGangId, own.id);
  // The pair of alliances isn't enough. After a challenge has lapsed, the same rival may send one
  // for another battlefield, and the old push must not answer the new one. The challenger may also
  // have disbanded meanwhile.
  if (challenge && challenge->prototype == push->params.battlePrototypeId && FindAlliance(world, challenge->fromId)) {
    // A copy, because the callers remove the entry from the list and go on using the challenge.
    return *challenge;
  }
  TakePush(role, pushId, PushMsgType::BeChallenged);
  throw Refusal(RoomCode::ChallengeLapsed);
}

/// One answer holds for the whole alliance.
void CloseChallenge(World& world, const AllianceChallenge& challenge) {
  // The parameter must not refer to an entry of this list: its ids are still needed below, after
  // the entry has gone.
  OpenChallenges(world).RemoveIf(
      [&](auto& each) { return each.fromId == challenge.fromId && each.toId == challenge.toId; });
  for (Role* player : PlayersOf(world, *FindAlliance(world, challenge.toId))) {
    player->State<Pushes>().kept.RemoveIf([&](const KeptPush& push) {
      return push.Type() == PushMsgType::BeChallenged && push.params.fromGangId == challenge.fromId;
    });
  }
}

Code AcceptChallenge(Session& session, const LobbyMeetbattleAcceptChallengeReq::Data& ask) {
  World& world = session.world;
  const AllianceChallenge challenge = ChallengeInPush(session, ask.id);
  try {
    // Checked again because up to a day has passed since the challenge: the gold may be spent, or
    // either side engaged elsewhere. A refusal here leaves the challenge and its pushes in place,
    // so that the alliance can still accept later.
    CheckMayMeet(world, *FindAlliance(world, challenge.fromId), OwnAlliance(world, session.role), challenge.prototype);
  } catch (const Refusal&) {
    throw Refusal(RoomCode::RivalIsBusy);  // the reasons are worded for the challenger
  }
  // Closed before the battle begins, so that a second officer's answer finds no challenge and
  // can't start, or charge for, another duel.
  CloseChallenge(world, challenge);
  BeginDuel(world, challenge, session.role.name);
  return Success;
}

Code RefuseChallenge(Session& session, const LobbyMeetbattleRefuseChallengeReq::Data& ask) {
  World& world = session.world;
  const AllianceChallenge challenge = ChallengeInPush(session, ask.id);
  CloseChallenge(world, challenge);
  // The challenger hasn't paid yet, so a refusal has no gold to give back. `ChallengeInPush` has
  // made sure that this alliance still exists.
  PushAboutRival(world, *FindAlliance(world, challenge.fromId), OwnAlliance(world, session.role),
                 PushMsgType::RefuseChallenged, "PUSH_CHALLENGE_REFUSED", challenge.prototype);
  return Success;
}

const Feature challenges = {
    Saved<AllianceChallenges>("challenges"),
    On<LobbyMeetbattleChallengeListReq, LobbyMeetbattleChallengeListRep>(ListChallengeable),
    On<LobbyMeetbattleChallengeReq>(ChallengeAlliance),
    On<LobbyMeetbattleAcceptChallengeReq>(AcceptChallenge),
    On<LobbyMeetbattleRefuseChallengeReq>(RefuseChallenge),
};

}  // namespace
}  // namespace server
