// The computer commanders who keep players company in the lobby. Some join the alliances that players found; they
// answer invitations as players do, and come into a room when they are called, so that a player alone can fight every
// battle.

#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/social.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/saved.hpp"

namespace server {

/// Who has come to one alliance.
struct Volunteers {
  int32_t today = 0;
  int64_t nextTime = 0;
};

struct VolunteersByAlliance {
  kxio::Map<int64_t, Volunteers> byId;
};

namespace {

using namespace kx::lobby::protocol::gang;
using namespace kx::lobby::protocol::battle;
using kx::lobby::protocol::social::LobbyHandleAddFriendReq;

constexpr int64_t LOOK_TIME = 2 * SECOND;  ///< from one look at the pushes to the next
constexpr int64_t REFLECTION = 3 * SECOND;
constexpr int64_t VOLUNTEERS_INTERVAL = 30 * SECOND;
constexpr int64_t VOLUNTEERS_RESTRAINT = 10 * MINUTE;  ///< after somebody has left or was dismissed
constexpr int32_t MOST_VOLUNTEERS = 5;                 ///< on one day
constexpr size_t ENOUGH_MEMBERS = 6;                   ///< so many fill the smallest room of every battlefield

/// Of a role that a computer plays.
struct Seat {
  std::string session;
};

struct Watch {
  int64_t nextTime = 0;
};

/// Makes a request in his name, as a client would, and ignores the answer.
template <class Request>
void AskLobbyAs(World& world, Role& comrade, typename Request::Data ask) {
  std::string& session = comrade.State<Seat>().session;
  if (!world.IsSignedIn(session)) session = world.BeginSession(comrade);
  comrade.lastLoginTime = world.clock.Now();
  ask.sessionId = session;
  Asker asker{world};
  FindHandler(Request::PROTOCOL_TYPE)->read(kxio::Encode(ask).Used())(asker);
}

/// Who is called leaves the places beyond the fewest to players; who is invited comes in any case.
bool IsNeededInRoom(World& world, const Role& comrade, int64_t roomId) {
  const Alliance* alliance = AllianceOf(world, comrade);
  if (!alliance) return false;
  const std::vector<BattleRoom*> rooms = RoomsOfAlliance(world, alliance->id);
  const auto room = std::ranges::find(rooms, roomId, &BattleRoom::id);
  return room != rooms.end() && std::ssize((*room)->members) < RoomSizeOf(world, (*room)->prototype).least;
}

bool IsNeededInDuel(World& world, const Role& comrade, int32_t battleId) {
  Battle* battle = world.FindBattle(battleId);
  const Alliance* alliance = AllianceOf(world, comrade);
  return battle && alliance &&
         std::ssize(MembersIn(*battle, alliance->id)) < RoomSizeOf(world, battle->prototype).least;
}

/// None begins a duel without a player.
bool IsTimeFor(World& world, const KeptPush& push) {
  if (push.Type() != PushMsgType::JoinChallengedBattle) return true;
  const Battle* battle = world.FindBattle(static_cast<int32_t>(push.params.battleInstanceId));
  return !battle || battle->IsOver() ||
         std::ranges::any_of(battle->commanders, [](const auto& entry) { return !IsRival(entry.second); });
}

/// Who changed sides for the asking would make his enemy a present of the battle.
bool IsFighting(const World& world, const Role& comrade, int64_t other) {
  return std::ranges::any_of(world.battles, [&](const auto& entry) {
    Battle& battle = *entry.second;
    return !battle.IsOver() && battle.FindCommander(comrade.id) && battle.FindCommander(other) &&
           !AreFriends(battle, comrade.id, other);
  });
}

void AnswerPush(World& world, Role& comrade, const KeptPush& push) {
  switch (push.Type()) {
    case PushMsgType::FriendRequest:
      return AskLobbyAs<LobbyHandleAddFriendReq>(world, comrade, {.id = push.id});
    case PushMsgType::GangRequest:
      return AskLobbyAs<LobbyHandleGangInviteReq>(
          world, comrade, {.id = push.id, .agree = !IsFighting(world, comrade, push.params.fromRoleId)});
    case PushMsgType::GangBattleOpened:
      if (!IsNeededInRoom(world, comrade, push.params.roomId)) return;
      [[fallthrough]];
    case PushMsgType::BeInvitedToRoom:
      return AskLobbyAs<LobbyJoinRoomReq>(world, comrade, {.battlePrototypeId = push.params.battlePrototypeId});
    case PushMsgType::PromoteToRoomLeader:
      return AskLobbyAs<LobbyRoomIntoQueue>(world, comrade, {.roomId = push.params.roomId});
    case PushMsgType::JoinChallengedBattle:
      if (!IsNeededInDuel(world, comrade, static_cast<int32_t>(push.params.battleInstanceId))) return;
      return AskLobbyAs<EnterBattlecopyReq>(world, comrade, {.id = static_cast<int32_t>(push.params.battleInstanceId)});
    default:
      return;
  }
}

/// One at a time, and each of them at another moment.
void AnswerOldestPush(World& world, Role& comrade) {
  auto& kept = comrade.State<Pushes>().kept;
  const int64_t latest = world.clock.Now() - REFLECTION - comrade.id % 4 * SECOND;
  const auto found =
      std::ranges::find_if(kept, [&](const KeptPush& each) { return each.time <= latest && IsTimeFor(world, each); });
  if (found == kept.end()) return;
  const KeptPush push = *found;
  AnswerPush(world, comrade, push);
  kept.RemoveIf([&](const KeptPush& each) { return each.id == push.id; });
}

bool IsLedByPlayer(World& world, const Alliance& alliance) {
  const int64_t chief = alliance.Chief().id;
  return !IsComputer(chief) && !IsRivalRole(world.GetRole(chief));
}

/// They apply as anybody does, so a choosy chief decides about each.
void SendVolunteers(World& world) {
  auto& byId = world.State<VolunteersByAlliance>().byId;
  for (const Alliance* alliance : FoundedAlliances(world)) {
    if (alliance->disbandTime || !IsLedByPlayer(world, *alliance)) continue;
    const bool isNew = !byId.Contains(alliance->id);
    Volunteers& volunteers = byId.GetOrAdd(alliance->id);
    if (isNew) volunteers.nextTime = world.clock.Now() + VOLUNTEERS_INTERVAL;
    const bool hasEnough = alliance->members.Size() + alliance->applications.Size() >= ENOUGH_MEMBERS;
    if (hasEnough || volunteers.today >= MOST_VOLUNTEERS) continue;
    if (world.clock.TimeLeft(volunteers.nextTime, VOLUNTEERS_RESTRAINT) > 0) continue;
    ++volunteers.today;
    volunteers.nextTime = world.clock.Now() + VOLUNTEERS_INTERVAL;
    AskLobbyAs<LobbyApplyJoinGangReq>(world, FindIdleRival(world), {.gangId = alliance->id});
  }
}

/// Otherwise a chief could neither thin out his alliance nor disband it.
void HoldVolunteersBack(World& world, Alliance& alliance, Role&) {
  Volunteers* volunteers = world.State<VolunteersByAlliance>().byId.Find(alliance.id);
  if (volunteers) volunteers->nextTime = world.clock.Now() + VOLUNTEERS_RESTRAINT;
}

void KeepCompany(World& world) {
  int64_t& nextTime = world.State<Watch>().nextTime;
  if (!AreRivalsInvited(world) || world.clock.Now() < nextTime) return;
  nextTime = world.clock.Now() + LOOK_TIME;
  for (auto& [id, role] : world.roles) {
    if (IsRivalRole(role)) AnswerOldestPush(world, role);
  }
  SendVolunteers(world);
}

void CallVolunteersAgain(World& world) {
  auto& byId = world.State<VolunteersByAlliance>().byId;
  byId.RemoveIf([&](const auto& entry) { return !FindAlliance(world, entry.first); });
  for (auto&& [id, volunteers] : byId) volunteers.today = 0;
}

const Feature comrades = {
    Saved<VolunteersByAlliance>("volunteers"),
    When(TimePasses, KeepCompany),
    When(MemberLeft, HoldVolunteersBack),
    When(WorldDayBegins, CallVolunteersAgain),
};

}  // namespace
}  // namespace server
