// A commander's troops, in the groups that he has put them in.

#include "config/kinds.hpp"
#include "protocol/ls/globallist.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/production/bases.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a troop.
struct Grouping {
  // PutInGroup checks the range before it writes here; a troop that was never put anywhere keeps
  // 0.
  int32_t group = 0;
};

namespace {

using namespace kx::ls::protocol::globallist;

// ListTroops hands the client's id on unchanged, so a request with -1 lists the troops of all
// groups.
constexpr int32_t ALL_GROUPS = -1;

std::vector<const Unit*> TroopsIn(const Commander& commander, int32_t group) {
  std::vector<const Unit*> troops;
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    // Beaten troops drop out of the lists and the counts, though their grouping isn't touched.
    if (unit->IsBuilding() || unit->IsBeaten()) continue;
    if (group == ALL_GROUPS || unit->State<Grouping>().group == group) troops.push_back(unit);
  }
  return troops;
}

ArmyState ActivityOfTroop(const Unit& troop) {
  // For a troop aboard, what is done to it there counts, and the carrier's name is shown. It
  // returns before the troop's own movement and supplies are looked at.
  if (const Unit* carrier = troop.battle.Find(troop.carrier)) {
    const int32_t state = IsWorkedOn(troop, QuickFunction::ArmySupply)    ? ArmyState::Supplying
                          : IsWorkedOn(troop, QuickFunction::ArmyAugment) ? ArmyState::Augmenting
                                                                          : ArmyState::Loading;
    return {state, {ArmyShowInfo::BeLoading, carrier->seen.name}};
  }
  // Attack is tested before movement, so a troop that does both shows as fighting.
  ArmyState activity{troop.Is(MapObjState::ATTACK) ? ArmyState::Fighting
                     : troop.Is(MapObjState::MOVE) ? ArmyState::Move
                                                   : ArmyState::Waiting};
  if (!troop.cargo.IsEmpty()) activity.show = {ArmyShowInfo::LoadingNum, std::to_string(troop.cargo.Size())};
  // The warnings have to follow the line above, which replaces the whole of `show` and would wipe
  // them out.
  activity.show.foodLess = RationOf(troop, Good::FOOD).IsLow();
  activity.show.fuelLess = RationOf(troop, Good::FUEL).IsLow();
  activity.show.bulletLess = RationOf(troop, Good::AMMUNITION).IsLow();
  return activity;
}

// Climbs from carrier to carrier, so a troop inside a carrier that is itself aboard another gets
// the place of the outermost one.
Vector2D WhereaboutsOf(const Unit& troop) {
  const Unit* carrier = troop.battle.Find(troop.carrier);
  return carrier ? WhereaboutsOf(*carrier) : troop.Place();
}

ArmyListGroupListRes::Data ListGroups(Commander& commander, const ArmyListGroupListReq::Data&) {
  ArmyListGroupListRes::Data reply;
  // Empty groups are sent too, with a count of 0.
  for (int32_t group = ArmyGroup::NoGroup; group <= ArmyGroup::Group5; ++group) {
    reply.groups.Add({group, static_cast<int32_t>(TroopsIn(commander, group).size())});
  }
  return reply;
}

ArmyListGroupArmyListRes::Data ListTroops(Commander& commander, const ArmyListGroupArmyListReq::Data& ask) {
  ArmyListGroupArmyListRes::Data reply{.id = ask.id};
  // An id that no troop has as its group gives an empty list, not a refusal.
  for (const Unit* troop : TroopsIn(commander, ask.id)) {
    const EnterAttr& seen = troop->seen;
    reply.armies.Add({seen.id, troop->kind.id, seen.name, seen.level, WhereaboutsOf(*troop),
                      seen.objAttr.officerPrototypeId, seen.objAttr.curState.value, ActivityOfTroop(*troop),
                      troop->Count()});
  }
  return reply;
}

ArmyListArmyToGroupRes::Data PutInGroup(Commander& commander, const ArmyListArmyToGroupReq::Data& ask) {
  Unit& troop = commander.Own(ask.id);
  // Both ends are allowed; NoGroup is how a troop is taken out of its group.
  if (troop.IsBuilding() || ask.group < ArmyGroup::NoGroup || ask.group > ArmyGroup::Group5) throw Refusal(NotPossible);
  // The new number replaces the old one, so a troop is in one group at a time.
  troop.State<Grouping>().group = ask.group;
  return {Success, ask.id, ask.group};
}

const Feature troopLists = {
    Saved<Grouping>("grouping"),
    On<ArmyListGroupListReq, ArmyListGroupListRes>(ListGroups),
    On<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(ListTroops),
    On<ArmyListArmyToGroupReq, ArmyListArmyToGroupRes>(PutInGroup),
};

}  // namespace
}  // namespace server
