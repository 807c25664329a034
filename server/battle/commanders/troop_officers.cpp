// The officers who lead troops: which of a role's corps serve in a battle, whom they lead, and what that is worth. They
// are at home in all of a commander's cities, and free again when their troop is gone.

#include "config/battlefield.hpp"
#include "config/officer.hpp"
#include "protocol/ls/officer.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::officer;
using namespace kx::ls::protocol::role;

// 0 means that nobody leads the troop. The number is compared with `officerId` in the corps and is
// also the key into the officer table, so both must use the same numbering.
int32_t OfficerOf(const Unit& troop) { return troop.seen.objAttr.officerPrototypeId; }

void Appoint(Unit& troop, int32_t officer) {
  // `exchange` stores the new officer and returns the former one, so the unit is refreshed only
  // when its leader really changes.
  if (std::exchange(troop.seen.objAttr.officerPrototypeId, officer) != officer) troop.Refresh();
}

/// Null while he is free.
const Unit* TroopLedBy(const Commander& commander, int32_t officer) {
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    // A beaten troop may still carry his number, but he counts as free. Don't ask for officer 0:
    // that would find a troop without a leader.
    if (OfficerOf(*unit) == officer && !unit->IsBeaten()) return unit;
  }
  return nullptr;
}

// Who serves.

int32_t DetachmentLimit(const Battle& battle) {
  constexpr int32_t USUAL_LIMIT = 5;
  // A battlefield whose table gives no positive number falls back to five.
  return battle.rules.officerNum > 0 ? battle.rules.officerNum : USUAL_LIMIT;
}

// Until the commander has chosen, the first officers of his corps serve, up to the limit: with a
// limit of 5 and a corps of 8, those are the first 5 in the order of `CorpsOf`. Once `isChosen` is
// set, only the chosen ones serve, even if he chose nobody. As the loop runs over the corps, a
// chosen officer who is no longer in it drops out by himself.
std::vector<LobbyOfficerDetail> ServingOfficers(const Commander& commander) {
  const Detachment& detachment = commander.State<Detachment>();
  std::vector<LobbyOfficerDetail> serving;
  for (const LobbyOfficerDetail& officer : CorpsOf(commander.battle.world, commander.role)) {
    if (detachment.isChosen ? detachment.officers.Contains(officer.officerId)
                            : std::ssize(serving) < DetachmentLimit(commander.battle)) {
      serving.push_back(officer);
    }
  }
  return serving;
}

AdjustBattleInfoRep::Data DescribeDetachment(Commander& commander, const AdjustBattleInfoReq::Data&) {
  const Battle& battle = commander.battle;
  // The last value is the time left until he may adjust again. It is held at 0 once that moment
  // has passed, or if he never adjusted.
  return {battle.id, DetachmentLimit(battle), static_cast<int32_t>(ServingOfficers(commander).size()),
          std::max<int64_t>(0, commander.State<Detachment>().nextAdjustment - battle.Elapsed())};
}

// `adjust` holds the ids of those who serve now, `result` the whole corps to choose from.
AdjustBattleRep::Data OfferCorps(Commander& commander, const AdjustBattleReq::Data&) {
  const Battle& battle = commander.battle;
  AdjustBattleRep::Data reply{.sceneId = battle.id, .maxEnterCnt = DetachmentLimit(battle)};
  for (const LobbyOfficerDetail& officer : ServingOfficers(commander)) reply.adjust.Add(officer.officerId);
  for (const LobbyOfficerDetail& officer : CorpsOf(battle.world, commander.role)) {
    reply.result.Add({.officerId = officer.officerId,
                      .prototypeId = officer.prototypeId,
                      .rank = officer.rank,
                      .power = officer.power});
  }
  return reply;
}

// Checks the whole request before it stores anything, so a refusal leaves the detachment and the
// pause as they were.
SaveAdjustBattleRep::Data AdjustDetachment(Commander& commander, const SaveAdjustBattleReq::Data& ask) {
  constexpr int64_t PAUSE = 10 * MINUTE;  // between two adjustments
  Battle& battle = commander.battle;
  if (battle.Elapsed() < commander.State<Detachment>().nextAdjustment) throw Refusal(TooSoon);
  const auto corps = CorpsOf(battle.world, commander.role);
  // As a set it counts an id that was sent twice only once against the limit.
  kxio::Set<int32_t> chosen;
  for (const int32_t id : ask.ids) {
    if (std::ranges::count(corps, id, &LobbyOfficerDetail::officerId) == 0) throw Refusal(NoSuchOfficer);
    chosen.Add(id);
  }
  if (std::ssize(chosen) > DetachmentLimit(battle)) throw Refusal(TooManyOfficers);
  // The pause is counted in battle time: an adjustment 25 minutes into the battle allows the next
  // one at 35.
  commander.State<Detachment>() = {true, chosen, battle.Elapsed() + PAUSE};
  for (Unit* unit : battle.UnitsOf(commander.id)) {
    // Troops whose leader was dropped lose him at once. A troop without a leader comes through
    // here too, as 0 is not among the chosen, but `Appoint` then finds nothing to change.
    if (!chosen.Contains(OfficerOf(*unit))) Appoint(*unit, 0);
  }
  return {battle.id, Success};
}

// Whom they lead.

/// His own in a base, or in all bases of a city.
std::vector<Unit*> TroopsStationedIn(const Commander& commander, const MapObjId& id) {
  Unit& place = commander.Own(id);
  // Declares two vectors: `bases`, which starts with the annexes if the place is a centre, and the
  // empty `troops`.
  std::vector<Unit*> bases = place.IsCentre() ? AnnexesOf(place) : std::vector<Unit*>(), troops;
  bases.push_back(&place);
  for (const Unit* base : bases) {
    for (const MapObjId& troop : base->cargo) {
      // The cargo of a base can include units of other owners, and those are not his to list or to
      // appoint officers to.
      if (troop.owner == commander.id) troops.push_back(commander.battle.Find(troop));
    }
  }
  return troops;
}

/// Those who serve, and whoever else still leads a troop.
std::vector<LobbyOfficerDetail> OfficersPresent(const Commander& commander) {
  const auto serving = ServingOfficers(commander);
  auto present = CorpsOf(commander.battle.world, commander.role);
  // An officer stays if he serves or if he leads a troop that is not beaten. The second case
  // matters when the list of those who serve shifts while a troop keeps its leader: he must still
  // be shown and be open to a new appointment.
  std::erase_if(present, [&](const LobbyOfficerDetail& officer) {
    return std::ranges::count(serving, officer.officerId, &LobbyOfficerDetail::officerId) == 0 &&
           !TroopLedBy(commander, officer.officerId);
  });
  return present;
}

// Leading one of the troops in `here` is no obstacle, since the caller is dealing with those
// troops together.
bool LeadsElsewhere(const Commander& commander, int32_t officer, const std::vector<Unit*>& here) {
  const Unit* troop = TroopLedBy(commander, officer);
  return troop && std::ranges::count(here, troop) == 0;
}

OfficerDistributeInfoRep::Data ListAppointments(Commander& commander, const OfficerDistributeInfoReq::Data& ask) {
  const std::vector<Unit*> troops = TroopsStationedIn(commander, ask.id);
  OfficerDistributeInfoRep::Data reply{.cityId = ask.id};
  for (const Unit* troop : troops) {
    // A troop without a leader gets an empty id instead of one made of the commander and 0.
    reply.allTroops.Add({.objId = troop->Id(),
                         .name = troop->seen.name,
                         .officerId = OfficerOf(*troop) > 0 ? MapObjId{commander.id, OfficerOf(*troop)} : MapObjId(),
                         .beanId = troop->kind.id,
                         .currHp = troop->Strength(),
                         .maxHp = FullStrength(*troop),
                         .armyLevel = troop->seen.level});
  }
  for (const LobbyOfficerDetail& officer : OfficersPresent(commander)) {
    // Status 1 marks an officer who leads a troop outside this place. One who is free, or who
    // leads a troop listed above, gets 0.
    reply.allOfficers.Add({.officerId = {commander.id, officer.officerId},
                           .beanId = officer.prototypeId,
                           .rankId = officer.rank,
                           .power = officer.power,
                           .belong = ask.id.instance,
                           .status = LeadsElsewhere(commander, officer.officerId, troops) ? 1 : 0,
                           .directionLevel = officer.directionLevel});
  }
  return reply;
}

/// Troops that have left meanwhile stay as they are.
void AppointOfficers(Commander& commander, const OfficerDistributeReq::Data& ask) {
  std::vector<Unit*> troops = TroopsStationedIn(commander, ask.cityId);
  // Leaves only the troops that are both stationed here and named in the request. `officerFor`
  // depends on this, because it dereferences what `Find` returns for the troop's id.
  std::erase_if(troops, [&](const Unit* troop) { return !ask.disedMap.Contains(troop->Id()); });
  const auto officerFor = [&](const Unit* troop) { return ask.disedMap.Find(troop->Id())->instance; };
  const auto present = OfficersPresent(commander);
  for (const Unit* troop : troops) {
    const int32_t id = officerFor(troop);
    // 0 takes the leader away, and any number of troops may ask for that, so the checks for
    // duplicates don't apply.
    if (id == 0) continue;
    if (std::ranges::count(present, id, &LobbyOfficerDetail::officerId) == 0) throw Refusal(NoSuchOfficer);
    // Two named troops may exchange leaders: if A has 7 and B has 8, a request for A 8 and B 7
    // passes, because both leaders are within `troops` and each is asked for once. An officer who
    // leads a troop that the request doesn't name counts as leading elsewhere, even if that troop
    // stands in the same base.
    if (LeadsElsewhere(commander, id, troops) || std::ranges::count(troops, id, officerFor) > 1)
      throw Refusal(OfficerLeadsAnother);
  }
  // Runs only after every troop has passed the checks, so a refused request changes no leader at
  // all.
  for (Unit* troop : troops) Appoint(*troop, officerFor(troop));
}

OfficerDetailRes::Data DescribeLeader(Commander& commander, const OfficerDetailReq::Data& ask) {
  for (const LobbyOfficerDetail& officer : OfficersPresent(commander)) {
    // Compares the owner along with the number, so an id that names another commander matches
    // nobody and ends in the refusal below.
    if (ask.officerId != MapObjId{commander.id, officer.officerId}) continue;
    OfficerDetail detail{.officerId = ask.officerId,
                         .prototypeId = officer.prototypeId,
                         .rank = officer.rank,
                         .power = officer.power,
                         .army_addition_land = officer.army_addition_land,
                         .army_addition_sea = officer.army_addition_sea,
                         .army_addition_air = officer.army_addition_air,
                         .skills = officer.skills,
                         .directionLevel = officer.directionLevel};
    for (const auto& [position, slot] : officer.equips) {
      // Slots with status 0 are left out here, just as `LeadershipOver` gives them no bonus.
      if (slot.status != 0) detail.equips.Add(position, slot.equipId);
    }
    return {detail};
  }
  throw Refusal(NoSuchOfficer);
}

// What that is worth.

/// In percent.
struct Leadership {
  // Sums of percentages, all starting at 0, so a troop without an officer ends up with factors of
  // exactly 1.
  float attack = 0, defence = 0, speed = 0;
  std::array<float, 6> against = {};  ///< by defence type, from 1

  /// A rank or a piece of equipment.
  template <class Row>
  void Add(const Row& row) {
    // These rows are already in percent and are added unscaled. Bonuses to hit points count as
    // defence.
    defence += row.hpVal + static_cast<float>(row.defenceVal);
    AddAttacks({row.infantryVal, row.vehicleVal, row.armorVal, row.buildVal, row.airVal, row.shipVal}, 1);
  }
  void Add(const kx::path::OfficerSkill& skill) {
    // Skills are given as fractions, hence the factor 100: 0.05 for hit points and 0.1 for defence
    // add 15 percent.
    defence += 100 * (skill.max_hp + skill.defence);
    speed += 100 * skill.power;
    AddAttacks({skill.atk_infantry, skill.atk_vehicle, skill.atk_armor, skill.atk_build, skill.atk_air, skill.atk_ship},
               100);
  }
  // Callers must pass the six values in the order infantry, vehicle, armor, build, air, ship,
  // since the position alone decides which defence type a bonus counts against.
  void AddAttacks(const std::array<float, 6>& more, float scale) {
    for (size_t i = 0; i < against.size(); ++i) against[i] += scale * more[i];
  }
};

Leadership LeadershipOver(const Unit& troop) {
  // `Owner` is asked only if somebody leads the troop. With no leader, no owner or no row for the
  // officer, the result is a `Leadership` of zeros.
  const Commander* owner = OfficerOf(troop) > 0 ? troop.Owner() : nullptr;
  const auto& tables = troop.battle.world.tables;
  const auto* row = owner ? tables.GetConfig<kx::path::TOfficer>().officerMap.Find(OfficerOf(troop)) : nullptr;
  if (!row) return {};
  const LobbyOfficerDetail officer = DescribeOfficer(troop.battle.world, owner->role, row->id);
  // Just one of the three additions counts, by what the troop is: ship first, then aircraft, and
  // land for all the rest.
  Leadership sum{.attack = static_cast<float>(troop.IsShip()       ? officer.army_addition_sea
                                              : troop.IsAircraft() ? officer.army_addition_air
                                                                   : officer.army_addition_land)};
  // Takes the pointers that lookups in different tables return and picks the fitting `Add` by
  // their type. A missing row adds nothing.
  const auto add = [&](const auto* more) {
    if (more) sum.Add(*more);
  };
  // Rank bonuses depend on the officer's equipment group as well as on his rank, so the two
  // together form the key.
  add(tables.GetConfig<kx::path::TOfficerRank>().officerRankMap.Find({row->equip_group, officer.rank}));
  for (const auto& [place, skill] : officer.skills)
    add(tables.GetConfig<kx::path::TOfficerSkill>().officerSkillMap.Find(skill));
  for (const auto& [position, slot] : officer.equips) {
    if (slot.status != 0) add(tables.GetConfig<kx::path::TOfficerEquiment>().officerEquimentMap.Find(slot.equipId));
  }
  return sum;
}

// An attack bonus of 20 multiplies attack by 1.2. The bonuses against single defence types are
// left out, because they depend on the target: `OfficersEdge` supplies those.
void CountLeader(const Unit& unit, Figures& figures) {
  const Leadership bonus = LeadershipOver(unit);
  figures.attack *= 1 + bonus.attack / 100;
  figures.defence *= 1 + bonus.defence / 100;
  figures.speed *= 1 + bonus.speed / 100;
}

// A change of owner clears the leader, because his number refers to the corps of the former owner
// and would otherwise be looked up in that of the new one.
const Feature troopOfficers = {
    Saved<Detachment>("detachment"),
    When(FiguresCounted, CountLeader),
    When(OwnerChanged, [](Unit& unit, const MapObjId&) { Appoint(unit, 0); }),
    On<AdjustBattleInfoReq, AdjustBattleInfoRep>(DescribeDetachment),
    On<AdjustBattleReq, AdjustBattleRep>(OfferCorps),
    On<SaveAdjustBattleReq, SaveAdjustBattleRep>(AdjustDetachment),
    On<OfficerDistributeInfoReq, OfficerDistributeInfoRep>(ListAppointments),
    On<OfficerDistributeReq>(AppointOfficers),
    On<OfficerDetailReq, OfficerDetailRes>(DescribeLeader),
};

}  // namespace

// Only fills a vacancy: a troop that already has a leader keeps him, and the joiner's own entry is
// not touched.
void HandOnOfficer(const Unit& joiner, Unit& troop) {
  if (OfficerOf(troop) == 0) Appoint(troop, OfficerOf(joiner));
}

// The factor for an attack on one defence type, from the leader and the staff together. Against
// type 3, armor, 12 percent from the officer and 8 from the staff add up to 1.2. Buildings, and
// types outside 1 to 6, get 1.
float OfficersEdge(const Unit& troop, int32_t defenceType) {
  if (troop.IsBuilding()) return 1;
  const auto& staff = StaffBonus(troop);
  Leadership sum = LeadershipOver(troop);
  sum.AddAttacks({staff.infantryFactor, staff.vehicleFactor, staff.armorFactor, staff.buildFactor, staff.airFactor,
                  staff.shipFactor},
                 1);
  return defenceType >= 1 && defenceType <= std::ssize(sum.against) ? 1 + sum.against[defenceType - 1] / 100 : 1;
}

}  // namespace server
