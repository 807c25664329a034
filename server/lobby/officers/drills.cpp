// Military training: officers are away for a while, and bring the role the more the stronger they are.

#include "config/client.hpp"
#include "config/kinds.hpp"
#include "config/officer_rules.hpp"
#include "protocol/lobby/drill.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/officers/officers.hpp"
#include "server/saved.hpp"

namespace server {

// Its state follows from `end` and the clock: not started at 0, then drilling, then done until
// CollectDrill sets `end` back to 0. The officers stay put down after that, so the same ones can
// be sent again.
struct Drill {
  kxio::List<int32_t> officers;
  int64_t end = 0;  ///< server time; 0 until it is started
};

struct Drills {
  kxio::Map<int32_t, Drill> byId;
};

namespace {

using namespace kx::lobby::protocol::drill;
using kx::path::MilitaryTraining;

// The ids come from requests. An unknown one is refused here, before the callers add a drill for
// it to the role's state.
const MilitaryTraining& TrainingRow(const World& world, int32_t id) {
  const MilitaryTraining* row = world.tables.GetConfig<kx::path::TMilitaryTraining>().Get(id);
  if (!row) throw Refusal(NoSuchThing);
  return *row;
}

int64_t TimeLeft(const World& world, const MilitaryTraining& row, const Drill& drill) {
  // `row.time` counts minutes.
  return world.clock.TimeLeft(drill.end, row.time * MINUTE);
}

int32_t StateOf(const World& world, const MilitaryTraining& row, const Drill& drill) {
  // 0 is a mark and not a time, so it is tested before the clock is asked.
  if (drill.end == 0) return DrillInfo::UnStarted;
  return TimeLeft(world, row, drill) > 0 ? DrillInfo::Drilling : DrillInfo::Done;
}

/// Until the reward is collected. One may be put down for several that haven't begun.
bool IsAwayDrilling(const Role& role, int32_t officer) {
  for (const auto& [id, drill] : role.State<Drills>().byId) {
    if (drill.end != 0 && drill.officers.Contains(officer)) return true;
  }
  return false;
}

/// Refuses one that has begun, or that the role's level is too low for.
Drill& DrillToPrepare(Session& session, const MilitaryTraining& row) {
  const auto& limits = session.world.tables.GetConfig<kx::path::TFunctionOpenLimit>();
  // The higher of two bars applies, the row's own and the one for training as a whole. With 5 and
  // 8, a role of level 6 is refused.
  if (session.role.level < std::max(row.minlevel, limits.LevelFor(limits.TRAINING))) throw Refusal(DrillIsLocked);
  // The reference leads into the role's state, so what the callers change in it is kept.
  Drill& drill = session.role.State<Drills>().byId.GetOrAdd(row.iD);
  if (drill.end != 0) throw Refusal(DrillHasBegun);
  return drill;
}

LobbyDrillInfoRes::Data ListDrills(Session& session, const LobbyDrillInfoReq::Data&) {
  auto& [world, role] = session;
  LobbyDrillInfoRes::Data reply;
  // Goes by the table and not by what the role has stored, so trainings it has never touched are
  // listed too, as not started.
  for (const MilitaryTraining& row : world.tables.GetConfig<kx::path::TMilitaryTraining>()) {
    const Drill& drill = role.State<Drills>().byId.GetOrAdd(row.iD);
    DrillInfo info{row.iD, TimeLeft(world, row, drill), StateOf(world, row, drill)};
    for (const int32_t id : drill.officers) info.drillOfficers.Add({id, id, DescribeOfficer(world, role, id).power});
    reply.drills.Add(info);
  }
  return reply;
}

LobbyDrillOfficerListRes::Data ListFreeOfficers(Session& session, const LobbyDrillOfficerListReq::Data&) {
  LobbyDrillOfficerListRes::Data reply;
  for (const LobbyOfficerDetail& officer : CorpsOf(session.world, session.role)) {
    if (!IsAwayDrilling(session.role, officer.officerId)) reply.officers.Add(officer);
  }
  return reply;
}

// All checks come before the assignment, so a refusal leaves the former choice as it was. An empty
// list is accepted and clears the choice; StartDrill refuses to begin with it.
LobbyDrillSetOfficerRes::Data SetDrillOfficers(Session& session, const LobbyDrillSetOfficerReq::Data& ask) {
  const MilitaryTraining& row = TrainingRow(session.world, ask.drillId);
  Drill& drill = DrillToPrepare(session, row);
  if (std::ssize(ask.officers) > row.maxofficernum) throw Refusal(DrillIsFull);
  const auto corps = CorpsOf(session.world, session.role);
  for (const int32_t id : ask.officers) {
    if (std::ranges::count(corps, id, &LobbyOfficerDetail::officerId) == 0) throw Refusal(NoSuchOfficer);
    // An officer named twice would otherwise have his power added twice when the reward is worked
    // out.
    if (IsAwayDrilling(session.role, id) || std::ranges::count(ask.officers, id) > 1) throw Refusal(OfficerIsDrilling);
  }
  drill.officers = ask.officers.Copy();
  return {};
}

LobbyDrillStartRes::Data StartDrill(Session& session, const LobbyDrillStartReq::Data& ask) {
  auto& [world, role] = session;
  const MilitaryTraining& row = TrainingRow(world, ask.drillId);
  Drill& drill = DrillToPrepare(session, row);
  if (drill.officers.IsEmpty()) throw Refusal(DrillLacksOfficers);
  // Checked again, because things may have changed since the officers were chosen. If officer 7 is
  // put down for drills 1 and 2 and drill 1 begins, drill 2 can't start with him until the first
  // reward is collected.
  for (const int32_t id : drill.officers) {
    if (IsAwayDrilling(role, id)) throw Refusal(OfficerIsDrilling);
  }
  drill.end = world.clock.Now() + row.time * MINUTE;
  Count(world, role, Deed::TrainTimes, {.subject = row.iD});
  return {};
}

LobbyDrillRewardRes::Data CollectDrill(Session& session, const LobbyDrillRewardReq::Data& ask) {
  auto& [world, role] = session;
  const MilitaryTraining& row = TrainingRow(world, ask.drillId);
  Drill& drill = role.State<Drills>().byId.GetOrAdd(row.iD);
  // Refuses a drill that hasn't begun as well as one under way. A second request after a
  // successful one finds `end` at 0 and gets nothing.
  if (StateOf(world, row, drill) != DrillInfo::Done) throw Refusal(DrillIsNotDone);
  int32_t strength = 0;
  // Power is taken as it is now, so a rank or a piece gained during the drill raises the reward.
  for (const int32_t id : drill.officers) strength += DescribeOfficer(world, role, id).power;
  // Draws anew at each call, within the range that TrainingBonus gives for this strength, so the
  // bonuses on experience, gold and goods differ from each other.
  const auto bonusOn = [&](float reward) {
    const auto [least, most] = TrainingBonus(row, reward, strength);
    return session.world.random.Whole(least, most);
  };
  // The goods come by a chance in percent, the row's rate plus a bonus on it: with a rate of 20
  // and a bonus of 5, a draw below 25 brings them.
  const LobbyDrillRewardRes::Data reply{.drillId = row.iD,
                                        .additiveExp = bonusOn(row.exp),
                                        .additiveGold = bonusOn(row.gold),
                                        .goods = world.random.Between(0, 100) < row.goodsrate + bonusOn(row.goodsrate)};
  // The reply names the bonuses alone, while the role gets base and bonus together: 100 gold with
  // a bonus of 15 makes 115.
  GoodsCounts gain = {{Good::EXPERIENCE, row.exp + reply.additiveExp}, {Good::GOLD, row.gold + reply.additiveGold}};
  if (reply.goods) AddGoods(gain, {{row.goodsid, 1}});
  Grant(world, role, gain);
  // Comes after the grant, so if that throws, the reward can still be collected. It also frees the
  // officers, as IsAwayDrilling goes by `end`.
  drill.end = 0;
  return reply;
}

bool HasDrillToCollect(Session& session) {
  for (const MilitaryTraining& row : session.world.tables.GetConfig<kx::path::TMilitaryTraining>()) {
    // `Find` adds nothing to the role's state, which matters in a check that runs with each poll.
    const Drill* drill = session.role.State<Drills>().byId.Find(row.iD);
    if (drill && StateOf(session.world, row, *drill) == DrillInfo::Done) return true;
  }
  return false;
}

const Feature drills = {
    Saved<Drills>("drills"),
    On<LobbyDrillInfoReq, LobbyDrillInfoRes>(ListDrills),
    On<LobbyDrillOfficerListReq, LobbyDrillOfficerListRes>(ListFreeOfficers),
    On<LobbyDrillSetOfficerReq, LobbyDrillSetOfficerRes>(SetDrillOfficers),
    On<LobbyDrillStartReq, LobbyDrillStartRes>(StartDrill),
    On<LobbyDrillRewardReq, LobbyDrillRewardRes>(CollectDrill),
    RedPoint(RemindKey::Officer, HasDrillToCollect),
};

}  // namespace
}  // namespace server
