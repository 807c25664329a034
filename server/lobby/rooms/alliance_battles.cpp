/*
 * Ties battles to the alliances that fight in them. Everything here rests on `BattleSides`, which
 * `AddSide` writes: a battle concerns an alliance when its id is among the leaders there, and the
 * lists, head counts, entry check and rewards all ask just that. Lobby requests read running and
 * ended battles together with the open rooms, and the end of a battle pays its sides. Rooms and
 * challenges use the functions at the bottom: they call `CheckMayOpen` before they take the gold,
 * and `AddSide` once there is a battle.
 */
#include "server/lobby/rooms/alliance_battles.hpp"

#include "config/battlefield.hpp"
#include "config/rewards.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "server/battle/alliances/booty.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/reinforcements.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/battle/ending/rewards.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/lobby/honour.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/lobby/season/season.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;

constexpr int32_t MOST_OPEN_BATTLES = 3;

/// `GangBattleBean::state`.
enum ListedState : int32_t { Gathering = 1, Fought = 2, Matching = 3, Over = 4, GivenUp = 5 };

// Null both for a battle without sides and for an alliance that isn't one of them. It asks by
// `FindState`, so that a mere question doesn't turn an ordinary battle into one of alliances.
const kxio::Text* LeaderOfSide(const Battle& battle, int64_t allianceId) {
  const BattleSides* sides = battle.FindState<BattleSides>();
  return sides ? sides->leaders.Find(allianceId) : nullptr;
}

/// The alliance for which a role fights there; null when it has none among the sides.
Alliance* SideOfRole(const Battle& battle, const Role& role) {
  Alliance* alliance = AllianceOf(battle.world, role);
  return alliance && LeaderOfSide(battle, alliance->id) ? alliance : nullptr;
}

// Battles that are over stay in `world.battles` for a while, where `ListEndedBattles` looks for
// them, so they have to be left out here. Otherwise they would count against the limit in
// `HasHandsFull`.
std::vector<Battle*> RunningBattlesOf(World& world, const Alliance& alliance) {
  std::vector<Battle*> battles;
  for (const auto& [id, battle] : world.battles) {
    if (!battle->IsOver() && LeaderOfSide(*battle, alliance.id)) battles.push_back(battle.get());
  }
  return battles;
}

// Goes by the alliance that each commander has now, not by the one he came with. Somebody who
// changes alliance during the battle leaves this count at once. Those who have given up still
// count.
int32_t HeadsOfSide(const Battle& battle, const Alliance& alliance) {
  return static_cast<int32_t>(std::ranges::count_if(
      battle.commanders, [&](const auto& entry) { return SideOfRole(battle, entry.second.role) == &alliance; }));
}

// Offers and lists.

void OfferToAlliance(Session& session, const BattlefieldLegacy& battlefield, LobbyBattles& offer) {
  if (!IsForAlliances(battlefield)) return;
  World& world = session.world;
  const Alliance* alliance = AllianceOf(world, session.role);
  if (!alliance) {
    offer.whyCantEnter.Add("##BATTLE_NEEDS_ALLIANCE");
    return;
  }
  for (const Battle* battle : RunningBattlesOf(world, *alliance)) {
    if (battle->prototype != battlefield.id) continue;
    offer.battleInstanceId = battle->id;
    offer.roomCurMemberCnt = HeadsOfSide(*battle, *alliance);
    offer.roomMaxMemberCnt = RoomSizeOf(world, battlefield.id).most;
  }
  // An alliance that already has a room or a battle here isn't held to the conditions for opening
  // one. They would otherwise bar its members from joining what is already open.
  if (IsEngaged(world, *alliance, battlefield.id)) return;
  if (alliance->level < battlefield.needGangLevel) {
    offer.whyCantEnter.Add(Words("BATTLE_NEEDS_ALLIANCE_LEVEL", battlefield.needGangLevel));
  }
  if (const auto bar = CupBar(world, *alliance, battlefield.id)) offer.whyCantEnter.Add(bar->reason);
}

GangBattleBean ListedRoom(World& world, const BattleRoom& room) {
  // `queueTime` is 0 while the room gathers, so it serves as the flag for the state as well.
  return {.roomId = room.id,
          .battlefieldPrototypeId = room.prototype,
          .state = room.queueTime ? Matching : Gathering,
          .maxMemberCnt = RoomSizeOf(world, room.prototype).most,
          .curMemberCnt = static_cast<int32_t>(room.members.Size()),
          .startYetTime = (world.clock.Now() - room.openTime) / SECOND,
          .commanderName = world.GetRole(room.leaderId).name};
}

// The alliance must be a side of this battle, because the leader's name is read without a check
// for null. Both lists make sure of it with `LeaderOfSide` before they come here.
GangBattleBean ListedBattle(const Role& reader, const Alliance& alliance, Battle& battle) {
  const Commander* own = battle.FindCommander(reader.id);
  const bool hasGivenUp = own && own->hasGivenUp;
  const LobbyBattlecopyBean copy = CopyFor(reader, battle);
  // A battle that is over concerns the reader only as long as `hasReward` is set for him, a
  // running one only if he can join it and hasn't given up. Without a commander of his own,
  // nothing is left for him after the end.
  const bool hasBusiness = battle.IsOver() ? own && own->hasReward : !hasGivenUp && copy.joinable;
  // The end outweighs giving up: somebody who gave up sees the battle as `GivenUp` while it runs
  // and as `Over` afterwards. Progress goes out as a whole percentage, so 0.25 becomes 25.
  return {.battlefieldPrototypeId = battle.prototype,
          .state = battle.IsOver() ? Over : (hasGivenUp ? GivenUp : Fought),
          .maxMemberCnt = RoomSizeOf(battle.world, battle.prototype).most,
          .curMemberCnt = HeadsOfSide(battle, alliance),
          .startYetTime = copy.elapsed,
          .battleProgess = static_cast<int32_t>(copy.progress * 100),
          .battleInstanceId = battle.id,
          .battleInstanceBean = copy,
          .booty = BootyOf(battle, alliance.id),
          .hasReinforeReq = !battle.IsOver() && HasOpenRequests(battle, alliance.id),
          .commanderName = *LeaderOfSide(battle, alliance.id),
          .isJoinBattle = hasBusiness ? 0 : -1};
}

/// Those of the asker's own alliance, whichever he names. They fit on one page.
LobbyGangBattleInfoRep::Data ListOpenBattles(Session& session, const LobbyGangBattleInfoReq::Data& ask) {
  auto& [world, role] = session;
  const Alliance& alliance = OwnAlliance(world, role);
  LobbyGangBattleInfoRep::Data reply{.maxOpenBattleCnt = MOST_OPEN_BATTLES, .totalSize = 1};
  // Page 0 holds everything. Any other page gets the limits without entries, so that a client that
  // turns the page doesn't see the same battles again.
  if (ask.page != 0) return reply;
  for (Battle* battle : RunningBattlesOf(world, alliance))
    reply.gangBattleList.Add(ListedBattle(role, alliance, *battle));
  for (const BattleRoom* room : RoomsOfAlliance(world, alliance.id)) reply.gangBattleList.Add(ListedRoom(world, *room));
  return reply;
}

LobbyGangOverBattleIn24HoursRep::Data ListEndedBattles(Session& session, const LobbyGangOverBattleIn24HoursReq::Data&) {
  auto& [world, role] = session;
  const Alliance& alliance = OwnAlliance(world, role);
  LobbyGangOverBattleIn24HoursRep::Data reply;
  for (const auto& [id, battle] : world.battles) {
    // A battle counts as recent until a full day has gone by; at exactly one day it drops out.
    const bool isRecent = battle->IsOver() && battle->endTime + DAY > world.clock.Now();
    // Each one is put in front, so the reply runs in the reverse order of `world.battles`.
    if (isRecent && LeaderOfSide(*battle, alliance.id))
      reply.overBattleList.Insert(0, ListedBattle(role, alliance, *battle));
  }
  return reply;
}

LobbyGangBattleMemberRep::Data ListBattlePlayers(Session& session, const LobbyGangBattleMemberReq::Data& ask) {
  World& world = session.world;
  const Alliance& own = OwnAlliance(world, session.role);
  LobbyGangBattleMemberRep::Data reply;
  // The place comes from the size of the list before the entry goes in: the first gets 0 + 1 = 1.
  // The order of the calls is therefore the ranking that the client shows.
  const auto add = [&](const Role& role, int32_t points) {
    Alliance* alliance = AllianceOf(world, role);
    reply.gangBattleMembers.Add({.ranklistPosition = static_cast<int32_t>(reply.gangBattleMembers.Size()) + 1,
                                 .avatar = role.headId,
                                 .roleName = role.name,
                                 .position = alliance ? alliance->FindMember(role.id)->duty : int32_t{GangDuty::Member},
                                 .level = role.level,
                                 .battlePoint = points,
                                 .battleLevel = HonourOf(world, role).BattleScoreLevel(),
                                 .gangName = alliance ? alliance->name : kxio::Text()});
  };
  // The battle is tried first, and only if the asker's alliance is a side of it. It then lists the
  // commanders of all sides by rank. Otherwise the search goes on among the alliance's rooms, and
  // ends with an empty list if nothing fits there either.
  if (Battle* battle = world.FindBattle(ask.instanceId); battle && LeaderOfSide(*battle, own.id)) {
    for (const Commander* commander : Ranking(*battle)) add(commander->role, WinPointsOf(*commander));
    return reply;
  }
  for (const BattleRoom* room : RoomsOfAlliance(world, own.id)) {
    if (room->id != ask.targetRoomId) continue;
    // A room has no ranking yet: its members come in the order in which it holds them, with their
    // lasting battle score in place of points won.
    for (const int64_t id : room->members) add(world.GetRole(id), world.GetRole(id).battleScore);
  }
  return reply;
}

// The end.

void RewardAlliance(Battle& battle, Alliance& alliance, int32_t place) {
  World& world = battle.world;
  AllianceHonours& honours = alliance.honours;
  ++honours.battles;
  // Each comparison adds 1 or 0. Second place raises `battles` and `seconds`; fourth place raises
  // `battles` alone.
  honours.firsts += place == 1;
  honours.seconds += place == 2;
  honours.thirds += place == 3;
  WriteLog(world, alliance, kx::lobby::protocol::log::LobbyLogType::GangInfo, "GANG_LOG_BATTLE_OVER",
           {battle.rules.name.Stored(), std::to_string(place)});
  const GangEarnings earnings = GangEarningsOf(battle, place);
  alliance.score += earnings.score;
  alliance.gold += earnings.gold;
  alliance.research.points += earnings.techPoints;
  // Takes the first of the alliance's commanders, so there has to be one. `RewardSides` comes here
  // only after `LeaderIn` has found a commander for the alliance.
  GainExp(world, alliance, earnings.exp, MembersIn(battle, alliance.id).front()->id);
  if (earnings.Cups() > 0)
    WinCups(world, alliance, battle.prototype, earnings.Cups(), CountCitiesOfGang(battle, alliance.id));
}

/// By the places that the result shows.
void RewardSides(Battle& battle) {
  for (Alliance* alliance : GangsIn(battle)) {
    // A side that is passed over here doesn't just miss its earnings: the battle isn't counted in
    // its honours or written to its log either.
    if (!IsGangRewarded(battle, *alliance)) continue;
    // The place is read from the leader's report and not worked out again, so the report must have
    // been filled in before this runs.
    RewardAlliance(battle, *alliance, LeaderIn(battle, alliance->id)->State<BattleReport>().told.gangRank);
  }
}

const Feature allianceBattles = {
    Saved<BattleSides>("sides"),
    When(BattleOffered, OfferToAlliance),
    When(BattleEnds, RewardSides),
    On<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>(ListOpenBattles),
    On<LobbyGangOverBattleIn24HoursReq, LobbyGangOverBattleIn24HoursRep>(ListEndedBattles),
    On<LobbyGangBattleMemberReq, LobbyGangBattleMemberRep>(ListBattlePlayers),
};

}  // namespace

// The first side makes this a battle of alliances: from then on `CheckSide` turns away everybody
// whose alliance hasn't been added.
void AddSide(Battle& battle, int64_t allianceId, const kxio::Text& leader) {
  battle.State<BattleSides>().leaders.Set(allianceId, leader);
}

// Moves no gold, for that was taken when the room opened or the duel began. As the line is written
// only when there is a battle, a room that closes earlier and gets its gold back leaves no trace
// in the log.
void WriteOpeningCost(const Battle& battle, Alliance& alliance, const kxio::Text& leader) {
  WriteLog(battle.world, alliance, kx::lobby::protocol::log::LobbyLogType::GangWarehouseOut, "GANG_LOG_OPENED",
           {leader.Stored(), std::to_string(OpeningCost(battle.world, battle.prototype)), battle.rules.name.Stored()});
}

// Asks for the side first, so `LeaderIn` is consulted only for alliances that fight here. What
// counts is the commander that it finds, not the name kept in `BattleSides`.
bool IsGangRewarded(Battle& battle, const Alliance& alliance) {
  const Commander* leader = LeaderOfSide(battle, alliance.id) ? LeaderIn(battle, alliance.id) : nullptr;
  return leader && !leader->hasGivenUp;
}

bool IsDuel(const Battle& battle) {
  const BattleSides* sides = battle.FindState<BattleSides>();
  return sides && sides->isDuel;
}

void CheckSide(const Battle& battle, const Role& role) {
  // Battles without sides are open to everybody as far as this check goes.
  if (!battle.FindState<BattleSides>()) return;
  const Alliance* side = SideOfRole(battle, role);
  if (!side) throw Refusal(RoomCode::OtherSide);
  if (IsFighting(battle.world, role, battle.rules.memberType)) throw Refusal(RoomCode::Busy);
  // The limit holds for each side, not for the battle as a whole. With room for 5, a side that has
  // 5 commanders refuses the sixth, however few the others have.
  if (HeadsOfSide(battle, *side) >= RoomSizeOf(battle.world, battle.prototype).most) throw Refusal(NotJoinable);
}

// A battlefield missing from the table costs nothing. Payment, refund and log line each ask here
// anew and don't store the sum, so they agree only while the table stays the same.
int32_t OpeningCost(const World& world, int32_t prototype) {
  const auto* setup = world.tables.GetConfig<kx::path::TBattlefield>().Get(prototype);
  return setup ? setup->openCostGangMoney : 0;
}

// Rooms and running battles count together: two battles and one room make three, and a fourth
// can't be opened. A room that goes into battle moves from one count to the other, so the total
// stays the same.
bool HasHandsFull(World& world, const Alliance& alliance) {
  return RunningBattlesOf(world, alliance).size() + RoomsOfAlliance(world, alliance.id).size() >= MOST_OPEN_BATTLES;
}

bool IsEngaged(World& world, const Alliance& alliance, int32_t prototype) {
  // Takes any pointer to something with a `prototype`, so the same test serves battles and rooms.
  const auto isThere = [&](const auto* each) { return each->prototype == prototype; };
  return std::ranges::any_of(RunningBattlesOf(world, alliance), isThere) ||
         std::ranges::any_of(RoomsOfAlliance(world, alliance.id), isThere);
}

// The order decides which reason the player hears when several apply. Having exactly the cost is
// enough: at a cost of 500, 500 gold passes and 499 doesn't. The gold is only looked at, so the
// caller has to take it himself before anything else can spend it.
void CheckMayOpen(World& world, const Alliance& alliance, const BattlefieldLegacy& battlefield) {
  if (alliance.disbandTime) throw Refusal(AllianceCode::Disbanding);
  if (alliance.level < battlefield.needGangLevel) throw Refusal(RoomCode::AllianceTooLow);
  if (const auto bar = CupBar(world, alliance, battlefield.id)) throw Refusal(bar->code);
  if (IsEngaged(world, alliance, battlefield.id)) throw Refusal(RoomCode::AlreadyOpen);
  if (HasHandsFull(world, alliance)) throw Refusal(RoomCode::TooManyBattles);
  if (alliance.gold < OpeningCost(world, battlefield.id)) throw Refusal(AllianceCode::NotEnoughGold);
}

}  // namespace server
